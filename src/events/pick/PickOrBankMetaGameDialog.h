// The loft of the game of eggs. A round begins with a tap: the eggs turn while the server draws, then one is picked.
#pragma once

#include "events/screens/EventDialog.h"
#include "schema/event_games.h"
#include "schema/forward/event_requests.h"
#include "ui/RootUI.h"

class CurrencyDisplay;
class LoseDialog;
class PrizeRow;
class SliderController;
class TextBubble;

class PickingLotElement final : public Component {
    UI_COMPONENT(PickingLotElement, Component)
public:
    Event<> onPicked;

    void Reset(bool isGolden);  // whole again
    void SetSelectable(bool on);
    float Move(const std::string& clip, float pace = 1);             // the seconds that this takes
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

    void Init(const PickOrBankMetaGameTemplate& event, Action whenClosed);
    void PlayerCurrencyChanged(CurrencyType) override;

protected:
    void OnEventOver() override;

private:
    void ShowGame();
    void RefreshCurrencies();
    void Invite(bool canPlay);  // to a new game
    void OnPlayButtonClicked();
    void OnSpinButtonClicked();
    void GoToGems();
    void OnSpecialTokenButtonPressed();
    bool HasLamp() const;
    void OnUseEggReveal();
    Routine UseBoughtLamp();
    void OnExitWithRewardsClicked();
    // Whether an earlier round still waits for its answer, even if the player has given up waiting. The game goes on by
    // itself once that has come.
    bool IsDrawing();
    void ShowDrawing();
    Routine TurnEggs();
    float MoveEggs(const std::string& clip, float pace = 1);
    Routine PlayRound(bool usingSpecialToken);
    Routine OpenEgg(Shared<RespPlayPickMeta> drawn, bool usingSpecialToken);
    void OnRefused(const Shared<RespPlayPickMeta>& response);
    void ShowLoseDialog();
    void GiveUp();

    std::vector<Ref<PickingLotElement>> eggElements;
    Ref<CurrencyDisplay> premiumDisplay, ticketDisplay;
    Ref<SliderController> goldenRoundSlider;
    Ref<Text> goldenRoundText, currentRoundText, instructionText, noTicketText;
    Ref<Object> rewardsArea, goldenHint, goldenMessage;
    Ref<PrizeRow> rewards;
    Ref<Image> playButtonImage;
    Ref<CustomButton> playButton, spinButton, exitWithRewardsButton, specialTokenButton;
    Ref<Text> specialTokenText;
    Ref<TextBubble> specialTokenBubble;

    Shared<PickOrBankMetaGameTemplate> pickOrBank;
    bool isGameRoundInProgress = false;
    std::optional<size_t> shownRounds;
    RoutineHandle turning;
    bool isDrawn = false;   // and the eggs may stop
    Answer<size_t> choice;  // of an egg
    Ref<LoseDialog> question;
};
