#include "game/quests/QuestManager.h"

#include <cmath>

#include "app/AudioService.h"
#include "app/GlobalContext.h"
#include "engine/core/Contains.h"
#include "engine/device/Time.h"
#include "engine/motion/Calm.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "game/board/view/MergeGrid.h"
#include "game/board/view/MergeGridItemViewBase.h"
#include "game/combat/AttackRaidService.h"
#include "game/pets/PetProfilePopup.h"
#include "game/pets/PetService.h"
#include "game/pets/PetView.h"
#include "game/quests/QuestActions.h"
#include "game/quests/QuestView.h"
#include "model/PlayerService.h"
#include "net/AskServer.h"
#include "schema/board.h"
#include "schema/board_requests.h"
#include "schema/config.h"
#include "schema/config_types.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "schema/pets.h"
#include "schema/quests.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/rewards/RewardDialog.h"
#include "ui/widgets/guides/TutorialPointer.h"
#include "ui/widgets/lists/AutoScroller.h"

UI_TEMPLATE(QuestManager, questViewParent, questViewTemplate, autoScroller, passiveGuidePointer, questPetView,
            mergeItemsCollectedAudio, velocityThreshold)

void QuestManager::Init(GlobalContext& context, MergeGrid& board) {
    globalContext = &context;
    mergeGrid = &board;
    for (auto* event : {&board.onNewMergeItem, &board.onItemLevelUp, &board.onItemStatusChanged, &board.onItemDestroyed,
                        &board.onItemMergedAway, &board.onItemMovedToInventory}) {
        event->Add<&QuestManager::OnBoardChanged>(this);
    }
    board.onMergeItemMoved.Add<&QuestManager::OnItemMoved>(this);
    board.onItemDoubleClicked.Add<&QuestManager::TryCompleteQuestWithItem>(this);
    run.bubbles = std::make_unique<ItemBubbleHandler>(context, [this] { return GetAllTrackedItems(); });
    ReloadState();
    // The game may have ended before the answer to the last delivery came.
    const auto wanted = static_cast<size_t>(context.Config().root->mergeBoardConfig->expectedNumberOfQuests);
    if (context.Player().gameData->activeQuests.size() < wanted) AskForQuests();
    questPetView->ProfileButton().SetAction<&QuestManager::ShowPet>(this);
    StartLastingRoutine(RefreshUsingPetNowAndThen());
    StartLastingRoutine(PulsePetBadges());
}

Object& QuestManager::Pointer() const {
    return *passiveGuidePointer->object;
}

void QuestManager::ReloadState() {
    shownLand = globalContext->LandNumber();
    for (const Entry& quest : std::exchange(run.quests, {})) quest.view->object->Destroy();
    ShowQuestsOfRecord();
    CountItems();
    RefreshUsingPet();
    run.bubbles->RefreshQuests();
}

void QuestManager::OnPageActive() {
    if (shownLand != globalContext->LandNumber()) ReloadState();  // each land pays more
}

// Counts after all that happens on the board in this frame.
void QuestManager::OnLateFrame(float) {
    if (std::exchange(isOutdated, false)) CountItems();
    GuideToDelivery();
    const Ref<ScrollView> strip = autoScroller->object->Get<ScrollView>();
    if (strip->IsDragged() && !snapping.Running()) snapping = StartRoutine(SnapAfterDrag(strip));
}

Routine QuestManager::SnapAfterDrag(Ref<ScrollView> strip) {
    constexpr float kHalfCard = 166;  // with the gap beside it
    while (strip->IsDragged() || std::abs(strip->Velocity().x) > velocityThreshold) co_await NextFrame{};
    const float place = strip->NormalizedPosition().x;
    if (place > 0 && place < 1) autoScroller->SnapToStep(kHalfCard);
}

// On the first land a hand shows what to do with a quest that is ready.
void QuestManager::GuideToDelivery() {
    const PlayerTO& player = *globalContext->player;
    const bool isNew = player.coreInfo->landProgress->landNumber == 1 && !globalContext->rootUI->IsLessonShown() &&
                       PlayerService::HasCompletedInitialTutorial(player, globalContext->Config());
    Object* last = nullptr;  // in view
    for (const Entry& quest : run.quests) {
        if (!isNew || !quest.view->IsComplete()) continue;
        Object* button = quest.view->completeQuestButton().object;
        if (object->WorldRect().Contains(button->WorldRect().Center())) last = button;
    }
    if (last) passiveGuidePointer->SetTarget(last);
    const bool hasAny = last != nullptr;
    if (hasAny != passiveGuidePointer->TimerActive()) passiveGuidePointer->SetTimerActive(hasAny);
}

// ---- Which quests there are

QuestView* QuestManager::GetQuestViewByID(std::string_view questId) const {
    for (const Entry& quest : run.quests) {
        if (quest.view->Quest().questId == questId) return quest.view.get();
    }
    return nullptr;
}

QuestView* QuestManager::GetQuestViewAt(int place) const {
    const auto& shown = questViewParent->Children();
    return place < static_cast<int>(shown.size()) ? shown[place]->Get<QuestView>() : nullptr;
}

// A quest that is listed twice has two cards.
void QuestManager::ShowQuestsOfRecord() {
    std::map<std::string, int> shown;
    for (const Entry& entry : run.quests) ++shown[entry.view->Quest().questId.str()];
    for (const protobuf::Str& questId : globalContext->Player().gameData->activeQuests) {
        const Shared<QuestTemplate> quest = globalContext->Config().quests.Get(questId);
        if (!quest || --shown[questId.str()] >= 0) continue;
        QuestView& view = *questViewTemplate.Instantiate(questViewParent.get());
        view.Init(*globalContext, quest);
        view.onCompleteQuestButtonClicked.Add<&QuestManager::CompleteQuest>(this);
        run.quests.push_back({&view, MergeItemTracker(quest->itemLevelsRequired)});
    }
}

// ---- What is ready for them

void QuestManager::CountItems() {
    std::set<const MergeGridItemViewBase*> wanted;  // by those that can be delivered
    for (Entry& quest : run.quests) {
        const auto& itemIds = quest.view->Quest().itemLevelsRequired;
        quest.tracker = MergeItemTracker(itemIds);
        for (const auto& view : mergeGrid->allMergeItemViews()) {
            const MergeItemTO& item = *view->mergeItemTO();
            const bool isFree = item.mergeItemStatus == MergeItemStatus::Open && item.bubbleStartTime == 0;
            if (isFree && view->object->IsActive()) quest.tracker.AddItem(*view);  // one that is for sale is hidden
        }
        for (const protobuf::Str& itemId : itemIds) {
            quest.view->SetMergeItemPresent(itemId, quest.tracker.GetTrackingAmountForItem(itemId));
        }
        const bool wasComplete = quest.view->IsComplete(), isComplete = quest.tracker.IsTrackingEnoughForAllItems();
        quest.view->SetComplete(isComplete);
        if (isComplete) quest.tracker.ForEach([&](MergeGridItemViewBase& view) { wanted.insert(&view); });
        if (isComplete && !wasComplete) autoScroller->ScrollToTop();
    }
    for (const auto& view : mergeGrid->allMergeItemViews()) {
        if (wanted.contains(view.get())) {
            view->PlayScaleUpDownAnim();
        } else {
            view->StopScaleUpDownAnim();
        }
    }
    UpdateQuestViewOrder();
}

// An item that was moved rests for a moment before it offers itself again.
void QuestManager::OnItemMoved(MergeGridItemViewBase& item) {
    if (item.IsDestroyed()) return;
    item.StopScaleUpDownAnim();
    StartRoutine(CountLater());
}
Routine QuestManager::CountLater() {
    constexpr double kRestSeconds = 1;
    co_await Wait{kRestSeconds};
    OnBoardChanged();
}

std::set<std::string> QuestManager::GetAllTrackedItems() const {
    std::set<std::string> itemIds;
    for (const Entry& quest : run.quests) {
        for (std::string& itemId : quest.tracker.allTrackedItemIds()) itemIds.insert(std::move(itemId));
    }
    return itemIds;
}
std::vector<Ref<MergeGridItemViewBase>> QuestManager::GetItemsViewsForQuest(const QuestView& view) const {
    for (const Entry& quest : run.quests) {
        if (quest.view.get() == &view) return quest.tracker.GetItemsToUse();
    }
    return {};
}

// ---- Their order: what can be delivered comes first, then what is nearest to it

int64_t QuestManager::LargestReward(const QuestView& view) const {
    int64_t largest = 0;
    for (const CurrencyAmount& reward : GetQuestRewards(*globalContext, view.Quest())) {
        largest = std::max(largest, reward.amount);
    }
    return largest;
}
void QuestManager::UpdateQuestViewOrder() {
    using Rank = std::tuple<bool, bool, int, bool, int64_t>;
    std::vector<std::pair<Rank, Ref<QuestView>>> ranked;
    for (const Entry& quest : run.quests) {
        const bool isComplete = quest.view->IsComplete();
        const bool isSpecial = quest.view->Quest().backgroundType == QuestBackgroundType::SpecialQuest;
        const bool isFirst = quest.view->Quest().questId == firstQuestId;
        const Rank rank{isFirst, isComplete, isComplete ? 0 : quest.tracker.uniqueItemCount(), !isComplete && isSpecial,
                        LargestReward(*quest.view)};
        ranked.emplace_back(rank, quest.view);
    }
    std::stable_sort(ranked.begin(), ranked.end(), [](const auto& a, const auto& b) { return a.first > b.first; });
    if (ranked.empty()) return;
    // The card of a delivered quest stays where it is until it has gone: its giver is glad there.
    std::vector<Ref<Object>> order;
    auto next = ranked.begin();
    const auto cards = ranked.front().second->object->Parent()->Children();
    for (const Ref<Object>& card : cards) {
        const auto isIt = [&](const auto& one) { return one.second->object == card.get(); };
        order.push_back(std::ranges::any_of(ranked, isIt) ? Ref<Object>((next++)->second->object) : card);
    }
    if (std::equal(order.begin(), order.end(), cards.begin())) return;
    std::vector<float> places;
    for (const auto& [rank, view] : ranked) places.push_back(view->object->WorldPosition().x);
    for (size_t i = 0; i < order.size(); ++i) order[i]->SetSiblingIndex(static_cast<int>(i));
    for (size_t i = 0; i < ranked.size(); ++i) ranked[i].second->SlideFrom(places[i]);
}
void QuestManager::PlaceQuestInFirstByID(std::string_view questId) {
    firstQuestId = questId;
    UpdateQuestViewOrder();
    if (GetQuestViewByID(questId)) autoScroller->ScrollToTop();
}

// ---- Delivery

void QuestManager::TryCompleteQuestWithItem(MergeGridItemViewBase& item) {
    QuestView* best = nullptr;
    for (const Entry& quest : run.quests) {
        if (!quest.view->IsComplete() || !quest.tracker.HasItem(item)) continue;
        if (!best || LargestReward(*quest.view) > LargestReward(*best)) best = quest.view.get();
    }
    if (best) Deliver(*best, &item);
}

void QuestManager::Deliver(QuestView& view, MergeGridItemViewBase* chosen) {
    if (isOutdated) CountItems();
    auto items = GetItemsViewsForQuest(view);
    if (chosen && !Contains(items, Ref(chosen))) {
        const auto isTwin = [chosen](const auto& one) {
            return one->mergeItemTO()->groupIdAndLevel() == chosen->mergeItemTO()->groupIdAndLevel();
        };
        const auto twin = std::find_if(items.begin(), items.end(), isTwin);
        if (twin != items.end()) *twin = chosen;
    }
    std::vector<Shared<MergeItemTO>> given;
    for (const auto& item : items) given.push_back(item->mergeItemTO());
    const GameState next = view.Quest().gameStateAfterClaiming;
    if (next != GameState::Base && globalContext->attackRaidService->ResumeWaiting()) return;
    const auto delivery = DeliverQuest(*globalContext, view.Quest(), given);
    if (!delivery) return;
    if (next != GameState::Base) AttackRaidService::NoteBet(1);

    run.delivered.emplace_back(view.Quest().questId);
    ShowDelivery(view, items);
    std::erase_if(run.quests, [&](const Entry& quest) { return quest.view.get() == &view; });
    ShowRewards(*delivery, *view.object);
    RefreshUsingPet();
    AskForQuests();
    run.bubbles->OnRemoveQuest(view.Quest().questId);
    onQuestCompleted(view.Quest());
    if (next != GameState::Base) goingToFight = StartLastingRoutine(GoToFight(next));
}
// The rewards are seen first. Until the fight has begun the player can do nothing else: a second fight would take its
// place.
Routine QuestManager::GoToFight(GameState next) {
    constexpr double kPatienceSeconds = 8, kOpeningSeconds = 0.3;
    MainDialog& main = *globalContext->rootUI->GetMainDialog();
    const auto isSeen = [&main, rootUI = globalContext->rootUI.get()] {
        main.SetUserInteractionEnabled(false);  // each time: a popup that is queued meanwhile switches it on
        return !rootUI->IsDialogOpen("RewardDialog");
    };
    co_await Until(isSeen, 0, kPatienceSeconds);
    globalContext->attackRaidService->ChangeGameState(next);
    co_await Wait{kOpeningSeconds};
    main.SetUserInteractionEnabled(!globalContext->dialogQueue->isShowingPopups());
}

// Each item flies to its place on the card, which is scrolled into view first. Afterwards the strip returns to its
// beginning, where quests stand that are ready.
void QuestManager::ShowDelivery(QuestView& view, const std::vector<Ref<MergeGridItemViewBase>>& items) {
    autoScroller->SnapToElement(*view.object, true);
    std::map<std::string, int> taken;
    for (const auto& item : items) {
        const std::string itemId = item->mergeItemTO()->groupIdAndLevel();
        AudioService::Instance().PlaySoundEffect(mergeItemsCollectedAudio);
        item->CreateAndAnimateIconToUIPosition(view.GetItemViewPosition(itemId, taken[itemId]++), *object, {});
        mergeGrid->DestroyItem(*item);
    }
    view.PlayHideAnimation(Action::To<&AutoScroller::ScrollToTop>(autoScroller.get()));
}
void QuestManager::ShowRewards(const QuestDelivery& delivery, Object& source) {
    MainDialog& main = *globalContext->rootUI->GetMainDialog();
    const CurrencyAmount* ofPet = delivery.coinsOfPet.get();
    for (const CurrencyAmount& reward : delivery.rewards) {  // the pet's coins join the quest's own before all eyes
        if (!ofPet || &reward == ofPet || reward.currencyTemplateId != ofPet->currencyTemplateId) continue;
        globalContext->rootUI->Open<RewardDialog>(AmountAlone{.currency = reward, .bonusCurrency = ofPet});
    }
    for (const CurrencyAmount& reward : delivery.rewards) {
        if (delivery.energyForShields && &reward == delivery.energyForShields.get()) {
            main.ShowConvertedShields(reward, {});
        } else if (reward.currencyTemplateId == std::string_view(CurrencyId(CurrencyType::Shields))) {
            main.PlayShieldAppearanceAnimation(reward, {});
        } else {
            main.AddCurrencyShowParticles(reward, &source);
        }
    }
}
static bool AreQuestsComing(const GlobalContext& context) {
    return FindAsked(context, GameRequestType::GetQuests) != nullptr;
}
bool QuestManager::questAnimationInProgress() const {
    if (AreQuestsComing(*globalContext) || newQuests.Running()) return true;
    const auto cards = questViewParent->Children();
    return std::any_of(cards.begin(), cards.end(),
                       [](const Ref<Object>& card) { return card->Get<QuestView>()->IsComingOrGoing(); });
}

static void EraseOne(protobuf::List<protobuf::Str>& questIds, std::string_view questId) {
    const auto found = std::find(questIds.begin(), questIds.end(), questId);
    if (found != questIds.end()) questIds.erase(found);
}

// Only one request at a time. Quests that were delivered after it was sent are taken out of its answer.
void QuestManager::AskForQuests() {
    if (AreQuestsComing(*globalContext)) return;
    const auto command = std::make_shared<GetQuestsCommand>();
    const auto apply = [self = Ref(this), context = globalContext,
                        asked = run.delivered.size()](const RespGetQuests& response) {
        auto& active = context->player->gameData->activeQuests;
        active = response.activeQuests;
        if (!self) return;
        for (size_t i = asked; i < self->run.delivered.size(); ++i) EraseOne(active, self->run.delivered[i]);
        self->newQuests = self->StartLastingRoutine(self->ShowNewQuests());
        if (asked < self->run.delivered.size()) self->AskForQuests();
    };
    const Action unanswered(this, [this] {
        if (!askingAgain.Running()) askingAgain = StartLastingRoutine(AskAgain());
    });
    AskServer(*globalContext, command, {globalContext.get(), apply}, unanswered);
}
Routine QuestManager::AskAgain() {
    do {
        co_await Wait{10};
    } while (AreQuestsComing(*globalContext));
    AskForQuests();
}
// Delivered cards leave first: beside them the new ones would push the row out to the right and back.
Routine QuestManager::ShowNewQuests() {
    const auto isGoing = [](const Ref<Object>& card) { return card->Get<QuestView>()->IsHiding(); };
    while (std::ranges::any_of(questViewParent->Children(), isGoing)) co_await NextFrame{};
    const bool hasNew = OnQuestsCame();
    if (!hasNew || std::ranges::any_of(run.quests, [](const Entry& quest) { return quest.view->IsComplete(); })) {
        co_return;  // what can be delivered stays in view
    }
    constexpr double kToBeSeen = 1.4;
    const Ref<ScrollView> strip = autoScroller->object->Get<ScrollView>();
    autoScroller->SnapToElement(*run.quests.back().view->object, false);
    for (double seen = 0; seen < kToBeSeen; seen += Time::FrameSeconds()) {
        co_await NextFrame{};
        if (strip->IsDragged()) co_return;  // the player looks where they want
    }
    autoScroller->ScrollToTop();
}
bool QuestManager::OnQuestsCame() {
    const auto& active = globalContext->Player().gameData->activeQuests;
    std::map<std::string, int> listed;
    for (const protobuf::Str& questId : active) ++listed[questId.str()];
    std::erase_if(run.quests, [&listed](const Entry& quest) {  // their time may be over
        const bool isGone = --listed[quest.view->Quest().questId.str()] < 0;
        if (isGone) quest.view->object->Destroy();
        return isGone;
    });
    const size_t known = run.quests.size();
    ShowQuestsOfRecord();
    CountItems();
    const std::vector<Entry> quests = run.quests;
    for (size_t i = known; i < quests.size(); ++i) {
        quests[i].view->PlayAppearAnimation();
        onNewQuestAdded(quests[i].view->Quest());
    }
    RefreshUsingPet();
    run.bubbles->RefreshQuests();
    mergeGrid->RefreshQuestIndicators();
    return quests.size() > known;
}

// ---- The pet that brings more coins. It regains mana by the hour.

Routine QuestManager::RefreshUsingPetNowAndThen() {
    while (true) {
        RefreshUsingPet();
        co_await Wait{60};
    }
}
void QuestManager::RefreshUsingPet() {
    const PetService& pets = *globalContext->petService;
    const bool helps = pets.IsPetActiveAndUsable<QuestPetTemplate>(*globalContext->player);
    questPetView->SetVisibility(pets.IsPetActive<QuestPetTemplate>(*globalContext->player));
    questPetView->SetOutOfMana(!helps);
    for (const Entry& quest : run.quests) {
        const CurrencyList rewards = GetQuestRewards(*globalContext, quest.view->Quest());
        quest.view->SetBonusCoins(helps ? pets.GetQuestBonusCoins(rewards, pets.GetPetId<QuestPetTemplate>()) : 0);
    }
}
Routine QuestManager::PulsePetBadges() {  // one after the other
    for (size_t next = 0;; ++next) {
        co_await Wait{1};
        if (run.quests.empty() || Calm::Pace() == 0) continue;
        run.quests[next % run.quests.size()].view->PulseQuestPetIcon();
    }
}
void QuestManager::ShowPet() {
    PetProfilePopup::Show(*globalContext, std::string(globalContext->petService->GetPetId<QuestPetTemplate>()),
                          Action::To<&QuestManager::RefreshUsingPet>(this), {});
}
