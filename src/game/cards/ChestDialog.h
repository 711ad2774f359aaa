// Opens one chest: it drops in while the server draws what is in it, deals the cards, and turns over at last those that
// the player did not have. All of it is credited when the answer comes, whatever becomes of the screen.
//
//     ChestDialog::Show(*globalContext, {"gold"}, {.isRewardChest = true}, goOn);
#pragma once

#include <memory>
#include <optional>

#include "app/RichTextFormatter.h"
#include "engine/core/Callback.h"
#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "game/cards/ChestActions.h"
#include "net/BackEndServiceCommand.h"
#include "schema/land_requests.h"
#include "schema/request_types.h"
#include "ui/UIDialog.h"

class CardRevealAnimator;
class ChestOpeningView;
class UIPositionAnimator;

// A row of places for the cards.
class ChestCardSlotSelector final : public Component {
    UI_COMPONENT(ChestCardSlotSelector, Component)
public:
    const std::vector<Ref<Object>>& InstantiateCardRevealSlots(int count);  // hides the places that are not needed

private:
    std::vector<Ref<Object>> cardParents;
};

struct ChestOpening {
    bool isRewardChest = false;  // nothing is paid for it
    ChestLocation location = ChestLocation::Default;
    std::string spriteName = {};  // names its pictures; empty: the chest's id does
};
struct ChestCallbacks {
    Action onChestProcessFinished = {};  // always, however it ended
    Action onOpenChest = {};             // once the content is credited, even if the answer comes late
    Action onFinishedOpeningCards = {};
};

class ChestDialog final : public GameUIDialog {
    UI_COMPONENT(ChestDialog, GameUIDialog)
public:
    static constexpr const char* kTemplate = "UI/Chest/ChestDialog";

    // One after the other; the main screen's balances follow. The action runs once, however it ends.
    static void Show(GlobalContext& context, std::vector<std::string> chestIds, const ChestOpening& opening,
                     Action whenOver);
    static void ShowRewarded(GlobalContext& context, std::vector<std::string> chestIds, Action whenOver);

    void OnClosed() override;

    void Init(const std::string& chestId, ChestOpening opening, ChestCallbacks newCallbacks);
    void Init(const Position& itemPosition, Vec2 cellWorldPosition, ChestCallbacks newCallbacks);  // one of the board
    struct Answer {
        std::optional<ChestActions::Content> content;  // empty: the chest stays closed
        std::string chestId, problem;
        bool isHere = false, isLate = false;
    };
    void Init(std::shared_ptr<Answer> lateAnswer, Action whenOver);

    static constexpr int MaxNumOfColumns = 4;

private:
    std::shared_ptr<Answer> Ask(std::shared_ptr<OpenChestCommand> command, const char* channel);
    static void ShowLate(GlobalContext& context, std::shared_ptr<Answer> answer);
    static Routine OpenLate(Ref<GlobalContext> context, std::shared_ptr<Answer> answer, Action whenOver);

    void Begin(ChestCallbacks newCallbacks);
    Routine AwaitAnswer(std::shared_ptr<Answer> answer);
    Routine OpenBoughtChest(std::shared_ptr<Answer> answer);
    Routine OpenBoardChest(std::shared_ptr<Answer> answer, Vec2 cellWorldPosition);
    Routine ShowContent(std::shared_ptr<Answer> answer);
    Routine Deal(CurrencyList cards);
    void ShowNewGainedCards();
    void AllowToFinish();
    Routine WaitForFinishButton();
    Routine Celebrate(std::shared_ptr<Answer> answer);
    Routine BringCrates(protobuf::MessageList<MergeItemTO> crates);
    void OnOutOfSight();
    std::vector<Ref<Object>> CreateCardSlots(int count);
    void OnFinishClicked();
    void OnHurryClicked() { isInHurry = true; }
    double Pause() const { return isInHurry ? 0.125 : 0.5; }  // seconds

    Template<ChestCardSlotSelector> rowTemplate;
    Ref<Object> cardSlotRowParent, cardRevealAnimatorParent;
    Ref<CustomButton> finishButton, hurryButton;  // hurryButton covers the rest of the screen
    Ref<Text> numOfCards, bonusBannerText, ribbonText;
    RichTextFormatter textFormat;  // of the event's name on the ribbon
    Ref<Object> waitingIndicator;
    Ref<Animator> animator;
    Ref<ChestOpeningView> chestView;
    Ref<UIPositionAnimator> chestPositionAnimator;
    Sound activateAudio, cardAppearedAudio;

    ChestCallbacks callbacks;
    std::vector<Ref<ChestCardSlotSelector>> rows;
    std::vector<Ref<CardRevealAnimator>> newGainedCards;
    std::set<std::string, std::less<>> newGainedCardIds;
    int movingCards = 0;
    bool finishClicked = false, isInHurry = false;
};
