// The slot machine page. The server alone decides a spin: the page takes the bet off the balance, keeps the reels
// turning while it waits, stops them where the response says, credits what it lists and shows it.
#pragma once

#include <memory>

#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "game/slot/SlotReel.h"
#include "ui/MainDialogPage.h"
#include "ui/RootUI.h"

class CustomButton;
class Slider;

class SlotMachineMiniGameDialog : public MainDialogPage, public ICurrencyChangeListener {
    UI_COMPONENT(SlotMachineMiniGameDialog, MainDialogPage)
public:
    void InitPage() override;
    bool CanChangePage() const override { return !isSpinning; }
    void PlayerCurrencyChanged(CurrencyType currencyType) override;

    void Play();
    bool IsSpinning() const { return isSpinning; }

protected:
    void OnPageActive() override { PlayerCurrencyChanged(CurrencyType::Spins); }

private:
    static constexpr float spinTimeout = 5;  // seconds, after the first half

    std::vector<Ref<SlotReel>> slotReels;
    Ref<CustomButton> playButton, tipsButton;
    Ref<Text> playerSpinsText;
    Ref<Slider> playerSpinsDisplay;  // full when no more come by themselves
    Ref<Object> spinParticleSource;
    Sound reelSpinAudio;

    struct Spin;  // shared by the routine and the callbacks of one spin
    void OpenTipsPopup();
    void RefreshPlayerSpinDisplay();
    Routine SpinAndWaitForReponse(int numOfSpins);
    void StopReels(const RespSpin& response);
    void StopReelsOnLosingPattern();
    void OnReelStopped(const std::shared_ptr<Spin>& spin);
    void HandleSpinResponse(const Spin& spin);

    std::vector<SlotSymbolViewInfo> reelStrip;
    VoiceHandle spinSound;
    bool isSpinning = false;
};
