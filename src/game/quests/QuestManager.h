// The strip of quests above the merge board. Its cards follow the player's record, and what is ready on them follows
// the board: after each change all is counted anew.
//
//     questManager->Init(context, *mergeGrid);
#pragma once

#include <set>

#include "engine/core/Callback.h"
#include "engine/core/Fresh.h"
#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "game/board/ItemBubbleHandler.h"
#include "game/board/MergeItemTracker.h"
#include "schema/forward/model_types.h"
#include "schema/forward/quests.h"

class AutoScroller;
class MergeGrid;
class MergeGridItemViewBase;
class PassiveGuidePointer;
class QuestPetView;
class ScrollView;
class QuestView;
struct QuestDelivery;

class QuestManager final : public Component {
    UI_COMPONENT(QuestManager, Component)
public:
    Event<const QuestTemplate&> onQuestCompleted, onNewQuestAdded;

    void Init(GlobalContext& context, MergeGrid& board);
    void OnPageActive();
    void RefreshUsingPet();   // another one may help now, or it has mana again
    void ReloadState();       // after the player's record was replaced
    Object& Pointer() const;  // to a quest that is ready

    void TryCompleteQuestWithItem(MergeGridItemViewBase& item);  // the best paid one that can have it
    QuestView* GetQuestViewByID(std::string_view questId) const;
    QuestView* GetQuestViewAt(int place) const;  // in the strip, from 0 on; null: none stands there
    std::vector<Ref<MergeGridItemViewBase>> GetItemsViewsForQuest(const QuestView& view) const;
    std::set<std::string> GetAllTrackedItems() const;
    void PlaceQuestInFirstByID(std::string_view questId);  // and in view, until it is called again; empty: none
    bool questAnimationInProgress() const;                 // from a delivery until all new ones are there
    // One that a quest has brought, until it is open.
    bool IsFightComing() const { return goingToFight.Running(); }

protected:
    void OnLateFrame(float seconds) override;

private:
    struct Entry {
        Ref<QuestView> view;
        MergeItemTracker tracker;
    };

    void ShowQuestsOfRecord();
    void OnBoardChanged() { isOutdated = true; }
    void OnItemMoved(MergeGridItemViewBase& item);
    Routine CountLater();
    void CountItems();
    void UpdateQuestViewOrder();
    void GuideToDelivery();
    Routine SnapAfterDrag(Ref<ScrollView> strip);
    int64_t LargestReward(const QuestView& view) const;

    void CompleteQuest(QuestView& view) { Deliver(view, nullptr); }
    void Deliver(QuestView& view, MergeGridItemViewBase* chosen);
    void ShowDelivery(QuestView& view, const std::vector<Ref<MergeGridItemViewBase>>& items);
    void ShowRewards(const QuestDelivery& delivery, Object& source);
    void AskForQuests();
    Routine AskAgain();
    Routine ShowNewQuests();
    bool OnQuestsCame();  // false: no new ones
    Routine GoToFight(GameState next);
    Routine RefreshUsingPetNowAndThen();
    Routine PulsePetBadges();
    void ShowPet();

    Ref<Object> questViewParent;
    Template<QuestView> questViewTemplate;
    Ref<AutoScroller> autoScroller;
    Ref<PassiveGuidePointer> passiveGuidePointer;
    Ref<QuestPetView> questPetView;
    Sound mergeItemsCollectedAudio;
    float velocityThreshold = 2;  // canvas units a second: slower, the strip may snap

    Ref<GlobalContext> globalContext;
    Ref<MergeGrid> mergeGrid;
    struct Running {
        std::vector<Entry> quests;
        std::unique_ptr<ItemBubbleHandler> bubbles;
        std::vector<std::string> delivered;  // all of them, in their order
    };
    Fresh<Running> run;
    RoutineHandle askingAgain, newQuests, snapping, goingToFight;
    std::string firstQuestId;
    int32_t shownLand = 0;  // whose rewards the cards name
    bool isOutdated = false;
};
