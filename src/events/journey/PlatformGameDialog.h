// The screen of the platform game: the way with the hero on it, the wheel that sends him on, and what he has found.
//
// PlatformGameDialog.cpp has what is around the way, PlatformTurn.cpp what happens between two spins.
#pragma once

#include <deque>
#include <optional>

#include "engine/motion/SpriteList.h"
#include "events/journey/PlatformActions.h"
#include "events/screens/EventDialog.h"
#include "ui/RootUI.h"
#include "ui/currency/CurrencyDisplayDictionary.h"

class MetaGameMarkerProgressBar;
class MiniGameShop;
class PassingBalance;
class PlatformGameView;
class PrizeRow;
class PrizeWheel;
class SimpleDialog;
class SliderController;
class TextBubble;

// Behind a wave. Without the event's screen or board nothing opens, and the action runs at once.
void LaunchPlatformGame(GlobalContext& context, const PlatformMetaGameTemplate& event, Action whenClosed);
void EndPlatformGame(GlobalContext& context);  // the one that is open

class PlatformGameDialog final : public EventDialog, public ICurrencyChangeListener {
    UI_COMPONENT(PlatformGameDialog, EventDialog)
public:
    static constexpr const char* kDialogId = "PlatformGameDialog";
    std::string GetDialogID() const override { return kDialogId; }
    void InitDependencies(GlobalContext& context) override;
    void Init(const PlatformMetaGameTemplate& game, const Object& board, Action whenClosed);
    void Close() override;
    void OnClosed() override;
    void PlayerCurrencyChanged(CurrencyType type) override;

    // Called by the clips of `stage`.
    void InitBossMode();      // the screen has darkened
    void InitEndOfLevelUI();  // the boss has fallen

protected:
    void OnEventOver() override;

private:
    // ---- Around the way
    void ShowPosition();
    void RefreshButtons();
    void OpenShop();
    void UpdateProgress(int32_t platform);
    void RewardSpriteClicked(int marker, Vec2 position);
    void ShowFinalReward();

    // ---- A turn
    void OnSpinClicked();
    void OnAnswered(const PlatformActions::Turn& turn);
    void OnRefused(PlatformActions::Refusal reason);
    void StartTurn();
    Routine PlayTurns();
    Routine PlayAnswer();
    Routine StopWheel(int place);
    Routine Move(PlatformActions::Turn turn);
    Routine Collect(int32_t platform, HeldBack waiting);
    Routine Fight(PlatformActions::Turn turn);
    Routine ShowEndOfLevel(PlatformActions::Turn turn);
    Routine ShowWinnings(CurrencyList won, HeldBack waiting);
    void FlyTo(const CurrencyAmount& won, Object& source);
    std::vector<int32_t> AmountsOnWheel() const;
    int PlaceOf(const PlatformActions::Turn& turn) const;

    Ref<Object> viewParent;
    Ref<Animator> stage;  // which bars and buttons belong to the way, to the fight and to its end
    Ref<CustomButton> spinWheelButton, shopButton, closeButton;
    Ref<Text> spinPriceText;
    Ref<PrizeWheel> prizeWheel;
    Ref<MetaGameMarkerProgressBar> platformProgressBar;
    Ref<CustomButton> bossModeFinalBossRewardButton;
    Ref<PrizeRow> progressBarRewards, finalRewards;
    Ref<TextBubble> finalRewardTextBubble;
    Ref<SliderController> bossHealthSlider;
    std::vector<Ref<CurrencyDisplayType>> currencyDisplayList;
    std::vector<Ref<PassingBalance>> visitors;
    float updateDelayAfterBossAttack = 0;  // seconds until its strength falls
    SpriteList bossWheelSprites;           // by the number of hits
    Sprite finalSpinSprite;
    Ref<MiniGameShop> spinShop;
    Ref<SimpleDialog> completeDialog;

    Shared<PlatformMetaGameTemplate> event;
    Ref<PlatformGameView> view;
    CurrencyDisplayDictionary currencyDisplays;
    std::vector<int> chestPlatformNumbers;
    std::deque<PlatformActions::Turn> answers;  // paid for, and not shown yet
    std::optional<PlatformActions::Refusal> refusal;
    RoutineHandle turning;
    bool isAwaiting = false;  // for a turn that an earlier screen has asked for
    bool isAtBoss = false, wasQueueEnabled = false;
};
