// The loft of the game of eggs. A round begins with a tap: the eggs turn while the server draws, then one is picked.
#pragma once

#include "events/base/EventDialog.h"
#include "model/HeldBack.h"
#include "schema/event_games.h"
#include "ui/RootUI.h"

class CurrencyDisplay;
class PrizeRow;
class SliderController;

class PickingLotElement final : public Component {
    UI_COMPONENT(PickingLotElement, Component)
public:
    Event<> onPicked;

    void Reset(bool isGolden);  // whole again
    void SetSelectable(bool on);
    void SetTurning(bool on);
    void Break(GlobalContext& context, const CurrencyList& reward);  // none: it is empty

protected:
    void OnCreated() override;

private:
    Ref<Animator> animator;
    Ref<CustomButton> eggButton;
    Ref<Object> eggObject, goldenObject, brokenObject, emptyObject, pointer;
    Ref<PrizeRow> prize;
};

class PickOrBankMetaGameDialog final : public EventDialog, public ICurrencyChangeListener {
    UI_COMPONENT(PickOrBankMetaGameDialog, EventDialog)
public:
    static constexpr const char* kTemplate = "UI/MetaGame/PickOrBankMetaGameDialog";

    std::string GetDialogID() const override { return "PickOrBankMetaGameDialog"; }
    void Init(const PickOrBankMetaGameTemplate& event, Action whenClosed);
    void PlayerCurrencyChanged(CurrencyType) override;

private:
    void ShowGame();
    void RefreshCurrencies();
    void OnPlayButtonClicked();
    void OnSpinButtonClicked();
    void OnSpecialTokenButtonPressed();
    void OnLampOffered(bool hasTried);
    void OnUseEggReveal();
    void OnExitWithRewardsClicked();
    Routine ShowBanked(protobuf::MessageList<CurrencyAmount> banked, HeldBack held, int32_t rounds);
    void ShowInfo();
    Routine PlayRound(bool usingSpecialToken);
    void ShowRefusal(PlayPickMetaStatus status);
    void ShowLoseDialog();

    MetaGameProgress& Progress() const;

    std::vector<Ref<PickingLotElement>> eggElements;
    Ref<CurrencyDisplay> premiumDisplay, ticketDisplay;
    Ref<SliderController> goldenRoundSlider;
    Ref<Text> goldenRoundText, currentRoundText, instructionText;
    Ref<Object> rewardsArea, goldenMessage;
    Ref<PrizeRow> rewards;
    Ref<Image> playButtonImage;
    Ref<CustomButton> playButton, spinButton, exitWithRewardsButton, specialTokenButton, infoButton;
    Ref<Text> specialTokenText;

    Shared<PickOrBankMetaGameTemplate> pickOrBank;
    bool isGameRoundInProgress = false;
};

// An empty egg: go on for a price or a video, begin anew, or leave the prizes behind.
class PickOrBankLoseDialog final : public GameUIDialog {
    UI_COMPONENT(PickOrBankLoseDialog, GameUIDialog)
public:
    static constexpr const char* kTemplate = "UI/MetaGame/PickOrBankLoseDialog";

    struct Choices {
        Action onGameContinued, onNewGameStarted, onGameClosed;
    };
    std::string GetDialogID() const override { return "PickOrBankLoseDialog"; }
    void InitDependencies(GlobalContext& context) override { globalContext = &context; }
    void Init(const PickOrBankMetaGameTemplate& event, Choices choices);
    void Close() override;
    void OnClosed() override;

private:
    void ShowPriceToContinue();
    void OnKeepRewardsButtonPressed();
    void OnVideoClosed(bool isRewardDue);
    void ContinueGame(bool byWatchingAd);
    void AskBeforeLeaving(bool startNewGame);
    void OnNewGamePressed() { AskBeforeLeaving(true); }
    void OnGiveUpPressed() { AskBeforeLeaving(false); }
    void Choose(Action choice);
    void SetButtonsInteractable(bool on);

    Ref<Animator> animator;
    Ref<Text> titleText, additionalTitleText, encourageText;
    Ref<Object> rewardsArea;
    Ref<PrizeRow> rewards;
    Ref<CustomButton> continueButton, newGameButton, giveUpButton;
    Ref<Image> costImage, newGameImage;

    Ref<GlobalContext> globalContext;
    Shared<PickOrBankMetaGameTemplate> pickOrBank;
    Choices choices;
    Action chosen;
    bool hasWatchedAd = false;
};
