// Four lessons about quests. Each leads through one of the first quests, a little less every time: in the end the
// player knows the way, and a hand only points at what could be tapped next.
#include "analytics/AnalyticsHelper.h"
#include "config/GameConfig.h"
#include "engine/ui/Button.h"
#include "game/board/MergeItemInfoPopup.h"
#include "game/board/MergePage.h"
#include "game/board/SelectedItemBar.h"
#include "game/board/view/MergeGrid.h"
#include "game/board/view/MergeGridItemViewBase.h"
#include "game/quests/QuestManager.h"
#include "game/quests/QuestView.h"
#include "model/PlayerCurrencyService.h"
#include "schema/board.h"
#include "schema/config.h"
#include "tutorial/UITutorialStage.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/MainMenu.h"

namespace {

// None: the configuration has fewer. Then the lesson has nothing to teach.
Shared<QuestTemplate> FirstQuest(const GameConfig& config, size_t index) {
    const auto& ids = config.root->newPlayerConfig->initialQuestIds;
    return index < ids.size() ? config.quests.Get(ids[index]) : Shared<QuestTemplate>();
}

class QuestTutorialStage : public UITutorialStage {
public:
    QuestTutorialStage(GlobalContext& context, int32_t initialStage, size_t questIndex, const char* name)
        : UITutorialStage(context, initialStage), quest(FirstQuest(context.Config(), questIndex)), name(name) {
        speaker = quest->questGiverSpriteName;
    }
    Routine RunTutorial() final;

protected:
    virtual bool MayBegin() const { return true; }  // until then the player is left alone
    virtual Routine Teach() = 0;                    // how to get what is wanted, as far as the player is led
    virtual Routine HandOver() = 0;                 // once it is there
    QuestManager& Quests() const { return BoardPage().GetQuestManager(); }
    QuestView* Card() const {  // null: it is done, or gone. Later somebody may want the same again
        return delivery.isDone ? nullptr : Quests().GetQuestViewByID(quest->questId);
    }
    Ref<Object> CardObject() const { return Card() ? Card()->object : nullptr; }

    const Shared<QuestTemplate> quest;

private:
    struct Delivery : Tracked {
        explicit Delivery(std::string questId) : questId(std::move(questId)) {}
        void Note(const QuestTemplate& delivered) { isDone = isDone || delivered.questId == questId; }
        const std::string questId;
        bool isDone = false;
    };

    bool IsReady() const { return Card() && Card()->IsComplete(); }
    void PointAtWhatHelps();

    const char* const name;
    Delivery delivery{quest->questId.str()};
};

Routine QuestTutorialStage::RunTutorial() {
    constexpr double kSecondsBetween = 0.5;
    Quests().onQuestCompleted.Add<&Delivery::Note>(&delivery);
    while (Card() && !IsReady() && !MayBegin() && IsOnFirstLand()) co_await Wait{kSecondsBetween};
    const bool isTaught = Card() && IsOnFirstLand();
    if (isTaught) co_await TurnTo(MainDialogPageType::Merge);
    globalContext.analyticsHelper->LogTutorialStep(initialStage, name);
    co_await UntilBoardRests();
    Quests().PlaceQuestInFirstByID(quest->questId);
    if (isTaught && Card() && !IsReady()) co_await Teach();
    while (Card() && IsOnFirstLand()) {
        const bool isAtBoard = Main().CurrentPageType() == MainDialogPageType::Merge &&
                               (globalContext.rootUI->IsLessonShown() || MayLessonBegin(globalContext));
        if (isAtBoard && IsReady()) {
            PointAt({});
            co_await HandOver();
            co_await UntilBoardRests();
        } else {
            LetPlay();
            PointAtWhatHelps();
            co_await NextFrame{};
        }
    }
    Quests().PlaceQuestInFirstByID({});
}

// Points at a generator when nothing on the board leads further.
void QuestTutorialStage::PointAtWhatHelps() {
    const GameConfig& config = globalContext.Config();
    const MergeItemService& items = *globalContext.mergeItemService;
    const bool canGenerate =
        Main().CurrentPageType() == MainDialogPageType::Merge && !Main().isChangingPage() &&
        !Main().mainMenu().isOpen() && items.DoesGridHaveEmptySpaces() &&
        globalContext.playerCurrencyService->DoesPlayerHaveAnyEnergy(*globalContext.player->coreInfo);
    Ref<Object> helps;
    for (const protobuf::Str& itemId : quest->itemLevelsRequired) {
        const ItemLevelTemplate* wanted = config.GetMergeItemLevelById(itemId);
        if (!canGenerate || helps || FindItem(itemId)) continue;
        if (items.CanPlayerCreateByMerging(*wanted)) break;
        const Item generator = FindGenerator(wanted->GetID());
        if (const auto* view = generator ? Board().GetView(generator) : nullptr) helps = view->object;
    }
    PointAt(helps);
}

// ---- The first one: what is wanted is there since the lesson before

class FirstQuestTutorialStage final : public QuestTutorialStage {
public:
    FirstQuestTutorialStage(GlobalContext& context, int32_t initialStage)
        : QuestTutorialStage(context, initialStage, 0, "First Quest") {}
    Routine Teach() override { return Obtain(quest->itemLevelsRequired[0].str(), "Tutorial_Generator_1"); }
    Routine HandOver() override { return Press(&Card()->completeQuestButton(), "Tutorial_Quest_1", CardObject()); }
};

// ---- The second one: chains of items, and how what is locked is freed

class Quest2TutorialStage final : public QuestTutorialStage {
public:
    Quest2TutorialStage(GlobalContext& context, int32_t initialStage)
        : QuestTutorialStage(context, initialStage, 1, "Second Quest") {}
    Routine Teach() override;
    Routine HandOver() override {
        return DoubleTap(FindItem(quest->itemLevelsRequired[0]), "Tutorial_Quest2_Complete");
    }

private:
    Routine ShowChain(Item item);
};

Routine Quest2TutorialStage::Teach() {
    constexpr const char* LockedMergeItemId = "b-1";
    co_await SayAbout(CardObject(), "Tutorial_Quest2_Start");
    const Item locked = FindItem(LockedMergeItemId, MergeItemStatus::Locked);
    if (locked && !FindItem(LockedMergeItemId)) {
        const Item generator = FindGenerator(locked->groupId);
        if (generator) co_await Generate(generator, "Tutorial_Quest2_Generate", locked);
    }
    const Item twin = FindItem(LockedMergeItemId);
    if (locked && twin) {
        co_await ShowChain(twin);
        co_await Merge(twin, locked, "Tutorial_Quest2_MergeLocked");
    }
    co_await Obtain(quest->itemLevelsRequired[0].str(), "Tutorial_Quest2_Generate2");
}

Routine Quest2TutorialStage::ShowChain(Item item) {
    Board().SelectMergeItem(item);
    const SelectedItemBar& bar = BoardPage().GetSelectedItemBar();
    if (!co_await Press(&bar.InfoButton(), "Tutorial_Quest2_ViewMergeItem", bar.object)) co_return;
    const auto* frame = globalContext.rootUI->GetDialog<PopUpDialog>(PopUpDialog::PopupDialogID);
    const Ref popup = frame ? dynamic_cast<MergeItemInfoPopup*>(frame->currentPopup()) : nullptr;
    if (!popup) co_return;
    co_await SayAbout(&popup->progressionArea(), "Tutorial_Quest2_ViewMergeItem2", "Tutorial_Quest2_ViewMergeItem3");
    co_await UntilClosed(popup.get());
    while (globalContext.rootUI->IsPopupOpen()) co_await NextFrame{};
}

// ---- The others: the player is shown once where to begin

class Quest3TutorialStage : public QuestTutorialStage {
public:
    Quest3TutorialStage(GlobalContext& context, int32_t initialStage)
        : Quest3TutorialStage(context, initialStage, 2, "3rd Quest", "Tutorial_Quest3_Start",
                              "Tutorial_Quest3_Complete") {}
    Routine Teach() override;
    Routine HandOver() override { return Press(&Card()->completeQuestButton(), completeMessageKey, CardObject()); }
    bool MayBegin() const override { return FindGenerator(GroupId()) != Item(); }

protected:
    Quest3TutorialStage(GlobalContext& context, int32_t initialStage, size_t questIndex, const char* name,
                        const char* introMessageKey, const char* completeMessageKey)
        : QuestTutorialStage(context, initialStage, questIndex, name),
          introMessageKey(introMessageKey),
          completeMessageKey(completeMessageKey) {}

private:
    std::string GroupId() const {
        return std::string(globalContext.Config().GetMergeItemLevelById(quest->itemLevelsRequired[0])->GetID());
    }

    const char *const introMessageKey, *const completeMessageKey;
};

Routine Quest3TutorialStage::Teach() {
    co_await SayAbout(CardObject(), introMessageKey);
    const Item generator = HasAnyOf(GroupId()) ? Item() : FindGenerator(GroupId());
    if (generator) co_await Generate(generator);
}

class Quest4TutorialStage final : public Quest3TutorialStage {
public:
    Quest4TutorialStage(GlobalContext& context, int32_t initialStage)
        : Quest3TutorialStage(context, initialStage, 3, "4th Quest", "Tutorial_Quest4_Start",
                              "Tutorial_Quest4_Complete") {}
};

}  // namespace
MAIN_TUTORIAL(1, FirstQuestTutorialStage)
MAIN_TUTORIAL(3, Quest2TutorialStage)
MAIN_TUTORIAL(5, Quest3TutorialStage)
MAIN_TUTORIAL(6, Quest4TutorialStage)
