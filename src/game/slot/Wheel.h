// The lucky wheel: free with a ticket, or gold. The server draws the prize; the wheel turns until it knows, then runs
// out onto it.
#pragma once

#include <memory>

#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "net/BackEndServiceCommand.h"
#include "schema/spin.h"
#include "schema/wheel.h"
#include "ui/RootUI.h"
#include "ui/currency/HeldBack.h"

class CurrencyDisplay;
class SpriteOverrider;

class WheelSegment : public Component {
    UI_COMPONENT(WheelSegment, Component)
public:
    Ref<Text> coinAmountText;
    Ref<Object> pile;  // the more there is to win, the larger
};

class Wheel : public GameUIDialog, public ICurrencyChangeListener {
    UI_COMPONENT(Wheel, GameUIDialog)
public:
    static constexpr const char* kTemplate = "UI/Wheel/WheelDialog";

    enum class SpinnerState { Normal, Gold };

    void InitDependencies(GlobalContext& context) override;
    void Close() override;  // behind a wave
    void Init();
    void PlayerCurrencyChanged(CurrencyType type) override;

    static int64_t Tickets(GlobalContext& context, SpinnerState kind);  // each is good for a turn
    static int64_t Tickets(GlobalContext& context);                     // of both kinds

    void SetToGoldSpinner() { ShowSpinner(SpinnerState::Gold); }
    void SetToNormalSpinner() { ShowSpinner(SpinnerState::Normal); }
    void SetSpinnerAfterGainingCoin();
    void ShineAnimation(int times);  // once or twice

    // The largest prize, the smallest, the next largest and so on: big ones lie between small ones.
    static std::vector<const WheelReward*> SortWheelRewardsWithBigAndSmallRepeatition(
        std::vector<const WheelReward*> prizes);

protected:
    void OnFrame(float seconds) override;
    void OnDisabled() override { turningSound.Stop(); }

private:
    std::vector<const WheelReward*> GetUnsortedWheelRewardList() const;  // in the order that the server counts in
    int64_t Tickets(SpinnerState kind) const { return Tickets(*globalContext, kind); }
    void ShowSpinner(SpinnerState newState);
    void SwapTo(SpinnerState newState);
    void RefreshSpinner();
    void RefreshButtons();

    void Spin();
    Routine SpinAndWait(std::shared_ptr<SpinnerCommand> command);
    Callback<const RespSpinWheel&> CreditPrize(const SpinnerCommand& asked);
    static size_t PrizeOf(const RespSpinWheel& response, size_t prizes);
    int SegmentOf(const RespSpinWheel& response);
    void GiveUp();
    void Turn(float degrees, float speed);
    void Collect();
    void DispenseCoins(bool all);
    void BuyGoldSpin();

    Ref<Animator> animator, shineAnimator;
    Ref<Object> spinnerParentRectTr, spinnerRectTr, piledCoins;
    std::vector<Ref<WheelSegment>> segments;
    std::vector<Ref<SpriteOverrider>> spinnerSpriteOverriders;
    Ref<CustomButton> spinButton, collectButton, buyGoldSpinButton, backButton;
    Ref<Text> freeSpinTimeRemaining, dailyBonusLevelText, wonText;
    Ref<CurrencyDisplay> currencyDisplayer, gemDisplay;
    Ref<Particles> currencyShower, currencyDispenser;
    Sound spinWheelAudio, spinWheelAudioGold, wheelStopAudio, currencyWonAudio, currencyWonAudioGold;

    SpinnerState spinnerState = SpinnerState::Normal, comingState = SpinnerState::Normal;
    std::vector<const WheelReward*> sortedWheelRewards;
    std::shared_ptr<SpinnerCommand> spun;  // until its prize is collected
    VoiceHandle turningSound;
    HeldBack prize;
    int64_t resultCoinAmount = 0;
    float angle = 0;
    bool turning = false, isCollectingCoin = false;
};
