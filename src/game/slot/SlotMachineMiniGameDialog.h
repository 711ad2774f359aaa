// The slot machine page. The server alone decides a spin, and what it wins is the player's as soon as the answer is
// here: the page keeps the reels turning while it waits, stops them where the answer says, shows what it has brought,
// and hands an attack or a raid over.
//
// SlotMachineMiniGameDialog.cpp has the road of a spin, SlotPageDisplays.cpp what the page shows around the reels and
// SlotAutoSpin.cpp the button that can be held, with what the player unlocks.
#pragma once

#include <memory>

#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "game/slot/SlotReel.h"
#include "model/PlayerCurrencyService.h"
#include "schema/forward/spin.h"
#include "ui/MainDialogPage.h"
#include "ui/RootUI.h"

class BackEndServiceCommand;
class CurrencyDisplay;
class EndTimeDisplay;
class GraphicChanger;
class LightSequenceAnimator;
class LockedGraphicChanger;
class PassiveGuidePointer;
class PointerEventCustomButton;
class MiniGameShop;
class SlotMachineBetControls;
class SliderController;
class TargetPlayerDisplay;

class SlotMachineMiniGameDialog : public MainDialogPage, public ICurrencyChangeListener {
    UI_COMPONENT(SlotMachineMiniGameDialog, MainDialogPage)
public:
    void InitPage() override;
    bool CanChangePage() const override { return !isSpinning && !isFightComing; }
    bool IsWatched() const override { return !CanChangePage(); }
    void PlayerCurrencyChanged(CurrencyType currencyType) override;

    void Play();
    bool IsSpinning() const { return isSpinning; }
    bool IsAutoSpinActive() const { return autoSpinning.Running(); }
    void StopAutoSpin();
    CustomButton& SpinButton() const;
    CustomButton& TipsButton() const { return *tipsButton; }
    Object& Reels() const;
    TargetPlayerDisplay& TargetPlayer() const { return *targetPlayerDisplay; }

protected:
    void OnPageActive() override;
    void OnPageInactive() override;
    void OnDisabled() override;
    void OnFrame(float seconds) override;

private:
    static constexpr float spinTimeout = 5;  // seconds, after the first half second

    std::vector<Ref<SlotReel>> slotReels;
    Ref<SlotMachineBetControls> betControls;
    Ref<PointerEventCustomButton> playButton;
    Ref<CustomButton> miniShopButton, tipsButton;
    Ref<TargetPlayerDisplay> targetPlayerDisplay;
    Ref<Object> targetPlayerBetParent;
    Ref<Text> targetPlayerBetText, gameStateText;
    Ref<Text> autoSpinText, holdText;
    Ref<Image> autoSpinChargeBar;
    Ref<Object> autoSpinCharge;  // the bar with what is around it
    Ref<GraphicChanger> autoSpinChanger, megaBetBannerChanger, shopButtonVisibilityGraphicChanger;
    Ref<LockedGraphicChanger> lockedGraphicChanger;
    Ref<Animator> animator;
    Ref<LightSequenceAnimator> lightAnimator;
    Ref<SliderController> playerSpinsDisplay;  // full when no more come by themselves
    Ref<CurrencyDisplay> extraSpinsCurrencyDisplay;
    Ref<EndTimeDisplay> freeSpinTimeDisplay;
    Ref<MiniGameShop> spinShop;
    Ref<Object> adWatchNotificationObject, spinParticleSource;
    Ref<PassiveGuidePointer> passiveGuidePointer;
    Ref<Particles> currencyParticleSystem;  // the more coins, the larger the win
    Sound reelSpinAudio, autoSpinAudio;

    // ---- A spin
    struct Spin;  // shared by the routine and the callbacks of one spin
    void BuildReelStrip();
    Routine SpinAndWaitForReponse(std::shared_ptr<Spin> spin, std::shared_ptr<BackEndServiceCommand> command);
    void StopReels(const Spin& spin);
    void StopReelsOnLosingPattern();
    Routine ExplainFight(std::shared_ptr<Spin> spin);
    Routine HandleSpinResponse(std::shared_ptr<Spin> spin);
    void ShowerCoins(const RespSpin& response);
    bool ShowsOnlyShields(const RespSpin& response) const;
    Routine ShowReward(std::shared_ptr<Spin> spin);
    Routine ChangeGameState(std::shared_ptr<Spin> spin);
    void OnStateComplete();
    void SetControlsInteractable(bool interactable);
    void OnSpinCompleted();

    // ---- What is around the reels
    void InitDisplays();
    int64_t Spins() const;
    int ShownSpins() const;
    int MaxSpins() const;
    void RefreshPlayerSpinDisplay();
    void ShowExtraSpins();
    void RefreshFreeSpinDisplay();
    void RefreshShopButtonVisibility();
    void RefreshAdWatchNotification();
    void RefreshLockedState();
    bool ShouldPointAtSpin() const;
    void ShowBet();
    void OpenTipsPopup();
    void OpenShop();
    Routine OpenShopAfterTurn();

    // ---- Holding the button, and what the player unlocks
    void InitAutoSpin();
    void PlayPointerDown();
    void PlayPointerUp();
    Routine WaitToStartAutoSpin();
    Routine AutoSpin();
    bool IsCovered() const;
    bool IsPrizeNext() const;
    void RefreshUnlocks();
    void ShowUnlocks();
    void Unlock(const char* flag, int level, const char* popupPath);

    std::weak_ptr<Spin> paidLast;
    std::vector<SlotSymbolViewInfo> reelStrip;
    VoiceHandle spinSound;
    RoutineHandle holding, autoSpinning, openingShop;
    bool isSpinning = false, isFightComing = false, attackOrRaidInProgress = false;
    bool isLineSlow = false;  // and the player knows
};
