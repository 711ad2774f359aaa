#include "events/base/MetaGameProgressDisplayManager.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GameReloader.h"
#include "app/GlobalContext.h"
#include "app/LocalPlayerDataStore.h"
#include "app/LocalisationRepository.h"
#include "app/Pools.h"
#include "app/ServerTime.h"
#include "config/GameConfigConstants.h"
#include "engine/core/Assured.h"
#include "engine/core/Contains.h"
#include "engine/ui/Button.h"
#include "events/base/EventRun.h"
#include "events/base/MetaGameButtonUpdater.h"
#include "events/base/MetaGameProgressUpdater.h"
#include "events/base/MetaGameRewardMarkerProgressBar.h"
#include "events/base/NextLevelMetaGameButton.h"
#include "events/base/TokenDispenser.h"
#include "model/MetaGame.h"
#include "model/MetaGameService.h"
#include "net/AskServer.h"
#include "schema/board.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/rewards/UnseenRewards.h"
#include "ui/widgets/lists/ExpandableUIIconList.h"

UI_TEMPLATE(MetaGameProgressDisplayManager, m_LeftIconList, m_RightIconList, leftNotificationsObject,
            rightNotificationsObject, nextLevelMetaGameButton, nextLevelWheelButton, tokenDispenserParent,
            metaGameProgressUpdater)

void MetaGameProgressDisplayManager::Init(GlobalContext& context, MetaGameRewardMarkerProgressBar* barOfMergePage) {
    globalContext = &context;
    mainMetaGameProgressBar = barOfMergePage;
    for (ExpandableUIIconList* list : {m_LeftIconList.get(), m_RightIconList.get()}) {
        list->onToggled.Set(Action::To<&MetaGameProgressDisplayManager::UpdateNotificationIndicators>(this));
    }
    leftNotificationsObject->SetParent(m_LeftIconList->ButtonParent());  // they move with the button
    rightNotificationsObject->SetParent(m_RightIconList->ButtonParent());
    if (mainMetaGameProgressBar) {
        mainMetaGameProgressBar->InitDependencies(context);
        mainMetaGameProgressBar->object->Get<CustomButton>()
            ->SetAction<&MetaGameProgressDisplayManager::OpenEventOfBar>(this);
    }
    InitMetaGames();
}

// ---- Which

// Those whose leaderboard is still kept stay, and show that they are over.
std::vector<const MetaGameTemplate*> MetaGameProgressDisplayManager::EventsWithButton() const {
    std::vector<const MetaGameTemplate*> events;
    const GameConfig& config = globalContext->Config();
    const int64_t nowMs = globalContext->serverTime->NowMs();
    for (const MetaGameTemplate& event : config.metaGames) {
        if (MetaGameService::IsInProgress(*globalContext->player, config, event, nowMs, {.timeAfterEnd = true})) {
            events.push_back(&event);
        }
    }
    return events;
}

void MetaGameProgressDisplayManager::InitMetaGames() {
    if (!globalContext || globalContext->gameReloader->IsAsking()) return;  // the next login pays, and is seen to do so
    beforePaying();
    const PlayerTO& player = *globalContext->player;
    const GameConfig& config = globalContext->Config();
    const int64_t nowMs = globalContext->serverTime->NowMs();
    // An answer may be to a game's last move: then nothing of the game is left to pay. A spin or a fight from before
    // the end may still bring what the event counts. All others go on.
    const auto isAnswerDue = [&](const MetaGameTemplate& event) {
        const MetaGameProgress* run = player.coreInfo->metaGameProgress.Find(event.id);
        const int64_t endMs = run ? MetaGameService::GetEndTime(player, config, event, run->startTime) : nowMs;
        return IsAnswerDueIn(event.id) || (endMs < nowMs && IsAnswerDueSince(endMs));
    };
    std::vector<const MetaGameTemplate*> settled, putOff;
    for (const MetaGameTemplate& event : config.metaGames) {
        (!buttons.empty() && isAnswerDue(event) ? putOff : settled).push_back(&event);
    }
    isPutOff = !putOff.empty();
    for (const MetaGameTemplate* event : settled) {  // all, before one that counts the same begins anew
        MetaGameService::Guard(*event, [&] { PayWhatIsLeft(*event); });
    }
    for (const MetaGameTemplate* event : settled) {
        MetaGameService::Guard(*event, [&] { PrepareProgress(*event); });
    }
    const auto events = EventsWithButton();
    const auto isOver = [&](const Ref<MetaGameButtonUpdater>& button) {
        const MetaGameTemplate* event = button->EventTemplate();
        if (Contains(putOff, event)) return false;
        return !Contains(events, event) ||
               MetaGameService::GetStartTime(player, config, *event, nowMs) != button->StartTimeMs();
    };
    std::vector<std::string> ended;
    for (const auto& button : buttons) {
        if (isOver(button)) ended.push_back(button->EventId());
    }
    for (const std::string& id : ended) {
        GetMetaGameButton(id)->object->Destroy();
        std::erase_if(buttons, [](const auto& button) { return !button; });
        havingOpened.erase(id);
    }

    metaGameProgressUpdater->Init(*globalContext, *this);
    std::vector<const MetaGameTemplate*> begun;
    for (const MetaGameTemplate* event : events) {
        MetaGameService::Guard(*event, [&] {
            if (!GetMetaGameButton(event->id)) AddButton(*event);
            if (!MetaGameService::IsInProgress(player, config, *event, nowMs)) return;
            const bool isDue = MetaGameService::ShouldAutomaticallyShowMetaPopup(*event, *globalContext);
            if (isDue && havingOpened.insert(event->id.str()).second) begun.push_back(event);
        });
    }
    Announce(begun);
    for (const auto& [currency, balance] : EventBalances()) countedBalances.emplace(currency, balance);
    ShowNextLevelMetaGames();
    ArrangeButtons();
    RefreshMetaGameProgressUI();
    onEventsChanged();
}

// Once the merge board is shown the newest one opens. The buttons of the others only pulse; they open at a later start.
void MetaGameProgressDisplayManager::Announce(const std::vector<const MetaGameTemplate*>& events) {
    if (events.empty()) return;
    for (const MetaGameTemplate* event : events) unannounced.emplace_back(event->id);
    const auto open = [this](const Action& whenClosed) {
        const GameConfig& config = globalContext->Config();
        const std::vector<std::string> ids = std::exchange(unannounced, {});
        const MetaGameTemplate* newest = nullptr;
        const auto beginning = [&](const MetaGameTemplate& event) {
            return MetaGameService::GetStartTime(*globalContext->player, config, event,
                                                 globalContext->serverTime->NowMs());
        };
        for (const std::string& id : ids) {
            const MetaGameTemplate* event = config.GetMetaGameById(id);
            if (!event || IsOver(*globalContext, *event)) continue;  // by then it may have ended, or be unknown
            if (MetaGame::Of(*event)->IsComplete(*globalContext->player)) continue;
            if (MetaGameService::HasShownPopupThisWeek(*event, *globalContext)) continue;  // by a tap on its button
            if (!newest || beginning(*event) > beginning(*newest)) newest = event;
        }
        if (!newest) return;
        const Action closed(this, [this, ids, shown = newest->id.str(), whenClosed] {
            RememberAnnouncement(shown);
            StartLastingRoutine(ShowWhereTheyOpen(ids, Assured(whenClosed)));
        });
        MetaGame::Of(*newest)->ShowMetaGameDialog(*globalContext,
                                                  {.onClosed = Assured(closed), .openingOnLaunch = true});
    };
    globalContext->dialogQueue->Invite(Invitation::Event, {this, open});
}

// From now on. The next popup waits: it would darken them.
Routine MetaGameProgressDisplayManager::ShowWhereTheyOpen(std::vector<std::string> events, Action whenSeen) {
    for (const std::string& id : events) {
        if (const Ref<MetaGameButtonUpdater> button = ButtonInSight(id)) co_await Uncover(button);
    }
    double seconds = 0;
    for (const std::string& id : events) {
        MetaGameButtonUpdater* button = GetMetaGameButton(id);
        if (!button) continue;
        button->UpdateProgressBar();
        seconds = std::max(seconds, button->PlayInitialPulseAnimation());
    }
    co_await Wait{seconds};
    if (tokenDispensersAnimating == 0) FoldAgain();
    whenSeen();
}

// At once: a game that is killed must not announce it again.
void MetaGameProgressDisplayManager::RememberAnnouncement(const std::string& eventId) {
    auto& shown = globalContext->localPlayerDataStore->localData->metaGamePopupCooldownData;
    if (!shown.Contains(eventId)) shown.Put(eventId, protobuf::Make<LocalMetaGamePopupCooldownData>());
    shown.Find(eventId)->metaGameId = eventId;
    shown.Find(eventId)->lastTimeShownMs = globalContext->serverTime->NowMs();
    globalContext->localPlayerDataStore->SaveFile();
}

// Also when the player was away over the end.
void MetaGameProgressDisplayManager::PayWhatIsLeft(const MetaGameTemplate& event) {
    const EventPrizes prizes = MetaGameService::PayWhatIsLeft(*globalContext->player, event, globalContext->Config(),
                                                              globalContext->serverTime->NowMs());
    if (prizes.IsEmpty()) return;
    globalContext->analyticsHelper->LogGainCurrency("MetaGame", prizes.currencies, event.id);
    Rewards rewards{.currencies = prizes.currencies,
                    .heldBack = HeldBack(*globalContext->playerCurrencyService, prizes.currencies)};
    for (const protobuf::Str& chest : prizes.chestIds) rewards.gachaIds.emplace_back(chest);
    const auto isTicket = [ticket = MetaGame::Of(event)->GetAssociatedCurrencyID()](const CurrencyAmount& prize) {
        return prize.currencyTemplateId == ticket;
    };
    const bool hasNoPrize = prizes.chestIds.empty() && std::ranges::all_of(prizes.currencies, isTicket);
    const bool isOnAgain = !IsOver(*globalContext, event);
    const std::string what = globalContext->localisation->GetFormattedTranslation(
        hasNoPrize  ? isOnAgain ? "MetaGame_TicketOfLastTimeFormat" : "MetaGame_TicketBackFormat"
        : isOnAgain ? "MetaGame_PrizesOfLastTimeFormat"
                    : "MetaGame_PrizesLeftFormat",
        globalContext->localisation->GetMetaGameName(event.nameTextId));
    ShowWhenFree(*globalContext, rewards, what);
}

// What merges bring besides is drawn in advance. An event that begins while somebody plays has no items among that yet:
// the next merge asks for more, then with its items.
static void AskForItemsOf(const MetaGameTemplate& event, PlayerGameDataTO& gameData, const GameConfig& config) {
    const auto isDrawn = [&](const ItemWeight& weight) {
        const ItemLevelTemplate* item = config.GetMergeItemLevelById(weight.groupIdAndLevel);
        return item && Contains(std::as_const(gameData).mergeGeneratesItemIds, item->id);
    };
    if (!event.itemWeights.empty() && std::ranges::none_of(event.itemWeights, isDrawn)) {
        gameData.mergeGeneratesItemIds.clear();
    }
}

// A run begins with a record of its own. What some events need in it, only the server can draw.
void MetaGameProgressDisplayManager::PrepareProgress(const MetaGameTemplate& event) {
    const GameConfig& config = globalContext->Config();
    PlayerTO& player = *globalContext->player;
    if (!MetaGameService::BeginRunWhenDue(player, event, config, globalContext->serverTime->NowMs())) return;
    if (!buttons.empty()) AskForItemsOf(event, *player.gameData, config);  // at a login the server has drawn for it
    if (event.requireNewMetaGameProgressFromServer) AskForDraw(*globalContext, event);
}

void MetaGameProgressDisplayManager::OnFrame(float seconds) {
    constexpr float kMetaGameCheckInterval = 1;
    if (!globalContext || (sinceCheck += seconds) < kMetaGameCheckInterval) return;
    sinceCheck = 0;
    const auto events = EventsWithButton();
    const auto isShown = [](const Ref<NextLevelMetaGameButton>& button, const std::string& what) {
        return button->What() == what;
    };
    const bool isSame = !isPutOff && events.size() == buttons.size() &&
                        std::ranges::equal(nextLevelMetaGameButtons, WhatNextLandBrings(), isShown) &&
                        std::all_of(events.begin(), events.end(),
                                    [this](const MetaGameTemplate* event) { return GetMetaGameButton(event->id); });
    isSame ? UpdateNotificationIndicators() : InitMetaGames();
}

// ---- Buttons

void MetaGameProgressDisplayManager::AddButton(const MetaGameTemplate& event) {
    using namespace GameConfigConstants;
    const auto find = [this](const std::string& name) {
        return name.empty() ? nullptr : globalContext->prefabPool->LoadPrefab(MetaGameButtonPrefabPath + name);
    };
    const Object* prefab = find(event.buttonPrefabName.str());
    if (!prefab) prefab = find(DefaultMetaGameButtonPrefabName);
    if (!prefab) return;
    const bool isRight = MetaGame::Of(event)->IsButtonPlacedOnTheRightSide();
    auto* button =
        Instantiate<MetaGameButtonUpdater>(*prefab, &(isRight ? *m_RightIconList : *m_LeftIconList).iconParent());
    button->object->name = event.id + "_MetaGameButton";
    try {
        button->Init(*globalContext, event);
    } catch (...) {
        button->object->Destroy();
        throw;
    }
    button->onTimeEnded.Add<&MetaGameProgressDisplayManager::InitMetaGames>(this);
    button->onOpened.Add({this, [this, id = event.id.str()] {
                              if (globalContext->rootUI->IsPopupOpen()) RememberAnnouncement(id);  // it explains itself
                          }});
    buttons.emplace_back(button);
}

// ---- What the next land brings stands there already, locked

std::vector<std::string> MetaGameProgressDisplayManager::WhatNextLandBrings() const {
    const PlayerTO& player = *globalContext->player;
    const GameConfig& config = globalContext->Config();
    const int32_t nextLand = player.coreInfo->landProgress->landNumber + 1;
    std::vector<std::string> ids;
    for (const MetaGameTemplate& event : config.metaGames) {
        if (event.previewBeforeUnlock && event.requiredLand == nextLand &&
            MetaGameService::IsInProgress(player, config, event, globalContext->serverTime->NowMs(),
                                          {.landRequirement = false})) {
            ids.emplace_back(event.id);
        }
    }
    if (config.root->newPlayerConfig->levelThatWheelUnlocks == nextLand) ids.emplace_back();
    return ids;
}

void MetaGameProgressDisplayManager::ShowNextLevelMetaGames() {
    for (const auto& old : std::exchange(nextLevelMetaGameButtons, {})) old->object->Destroy();
    for (const std::string& id : WhatNextLandBrings()) {
        const MetaGameTemplate* event = globalContext->Config().GetMetaGameById(id);
        const bool isRight = !event || MetaGame::Of(*event)->IsButtonPlacedOnTheRightSide();
        auto* button = (event ? nextLevelMetaGameButton : nextLevelWheelButton)
                           .Instantiate(&(isRight ? *m_RightIconList : *m_LeftIconList).iconParent());
        event ? button->Init(*globalContext, *event) : button->InitForWheel(*globalContext);
        nextLevelMetaGameButtons.emplace_back(button);
    }
}

MetaGameButtonUpdater* MetaGameProgressDisplayManager::GetMetaGameButton(std::string_view eventId) const {
    const auto found =
        std::ranges::find_if(buttons, [&](const auto& button) { return button && button->EventId() == eventId; });
    return found == buttons.end() ? nullptr : found->get();
}
// Where there is no room for them they stand beyond the screen's edge.
MetaGameButtonUpdater* MetaGameProgressDisplayManager::ButtonInSight(std::string_view eventId) const {
    MetaGameButtonUpdater* button = GetMetaGameButton(eventId);
    const bool isInSight = button && button->object->IsActiveInTree() &&
                           globalContext->rootUI->DialogLayer().WorldRect().Contains(button->GetButtonPosition());
    return isInSight ? button : nullptr;
}
ExpandableUIIconList& MetaGameProgressDisplayManager::ListOf(const MetaGameButtonUpdater& button) const {
    return button.object->Parent() == &m_LeftIconList->iconParent() ? *m_LeftIconList : *m_RightIconList;
}

void MetaGameProgressDisplayManager::SetMainDialogPage(MainDialogPageType page, int iconsInClosedList) {
    currentPage = page;
    for (ExpandableUIIconList* list : {m_LeftIconList.get(), m_RightIconList.get()}) {
        list->ShowAtMost(iconsInClosedList);
    }
    ArrangeButtons();
}

// By their order, those that are over at the end. The offers' button stands before or behind them all.
void MetaGameProgressDisplayManager::ArrangeButtons() {
    if (!globalContext) return;
    const PlayerTO& player = *globalContext->player;
    const GameConfig& config = globalContext->Config();
    const int64_t nowMs = globalContext->serverTime->NowMs();
    const auto rank = [&](const Ref<MetaGameButtonUpdater>& button) {
        const MetaGameTemplate* event = button->EventTemplate();
        return std::pair(!event || !MetaGameService::IsInProgress(player, config, *event, nowMs),
                         event ? event->displayOrder : 0);
    };
    std::ranges::stable_sort(buttons, {}, rank);
    for (ExpandableUIIconList* list : {m_LeftIconList.get(), m_RightIconList.get()}) {
        const auto children = list->iconParent().Children();
        const bool isOfferFirst = !children.empty() && !children.front()->Get<MetaGameButtonUpdater>() &&
                                  !children.front()->Get<NextLevelMetaGameButton>();
        int place = isOfferFirst ? 1 : 0;
        for (const auto& button : buttons) {
            if (&ListOf(*button) == list) button->object->SetSiblingIndex(place++);
        }
    }
    for (const auto& button : buttons) {
        const MetaGameTemplate* event = button->EventTemplate();  // another configuration may lack it
        const bool isEverywhere = event && event->pagesIconVisible.empty();
        button->object->SetActive(isEverywhere || (event && Contains(event->pagesIconVisible, currentPage)));
    }
    m_RightIconList->RefreshSize();
    m_LeftIconList->RefreshSize();
    UpdateNotificationIndicators();
    onListsChanged();
}

void MetaGameProgressDisplayManager::CollapseAllMetaGameLists() {
    for (ExpandableUIIconList* list : {m_LeftIconList.get(), m_RightIconList.get()}) {
        if (list->IsActiveAndEnabled() && list->expanded()) list->AddPendingClose();
    }
}

// ---- What they show

void MetaGameProgressDisplayManager::UpdateNotificationIndicators() {
    const auto waitsHidden = [this](const ExpandableUIIconList& list) {
        return std::ranges::any_of(buttons,
                                   [&](const auto& button) {
                                       return &ListOf(*button) == &list && button->HasNotifications() &&
                                              list.IsIconIndexHidden(button->object->SiblingIndex());
                                   }) &&
               !list.expanded();
    };
    leftNotificationsObject->SetActive(waitsHidden(*m_LeftIconList));
    rightNotificationsObject->SetActive(waitsHidden(*m_RightIconList));
}

void MetaGameProgressDisplayManager::LevelIncreased() {
    for (const auto& button : buttons) button->LevelIncreased();
}

void MetaGameProgressDisplayManager::ShowProgress(MetaGameButtonUpdater& button) const {
    const MetaGameTemplate* event = button.EventTemplate();
    if (event && !IsGainHidden(*event)) MetaGameService::Guard(*event, [&] { button.UpdateProgressBar(); });
}
// The bars of those to which tokens fly fill as they land.
void MetaGameProgressDisplayManager::RefreshMetaGameProgressUI() {
    if (!globalContext) return;
    for (const auto& button : buttons) {
        if (!awaitingTokens.contains(button->EventId())) ShowProgress(*button);
    }
    UpdateNotificationIndicators();
    if (!isDispensingTokens()) UpdateMainMetaGameProgressBar();
}

// On the merge page: of those that run, the one that counts most there. One with prizes ahead before those without.
void MetaGameProgressDisplayManager::UpdateMainMetaGameProgressBar() {
    if (!mainMetaGameProgressBar) return;
    const PlayerTO& player = *globalContext->player;
    const GameConfig& config = globalContext->Config();
    const int64_t nowMs = globalContext->serverTime->NowMs();
    const auto weightOf = [&player](const MetaGameTemplate& event) {
        const int32_t next = MetaGameService::GetProgressLevel(*player.coreInfo, event.id);
        return std::pair(MetaGame::Of(event)->GetAllRewards().Contains(next),
                         int32_t{event.mergeScreenBarDisplayWeight});
    };
    const MetaGameTemplate* shown = nullptr;
    for (const MetaGameTemplate* event : MetaGameService::GetAllInProgressMetaGames(player, config, nowMs)) {
        if (event->mergeScreenBarDisplayWeight < 1 || !MetaGameService::HasBegun(player, *event, config, nowMs))
            continue;
        if (!shown || weightOf(*event) > weightOf(*shown)) shown = event;
    }
    eventOfBar = shown ? shown->id : std::string();
    const bool isShown = shown && MetaGameService::Guard(*shown, [&] {
                             const auto behaviour = MetaGame::Of(*shown);
                             mainMetaGameProgressBar->Init(*shown, behaviour->GetAssociatedCurrencyID(),
                                                           behaviour->GetAllRewards(), shown->progressBarMode);
                         });
    mainMetaGameProgressBar->object->SetActive(isShown);
}
void MetaGameProgressDisplayManager::OpenEventOfBar() {
    if (const MetaGameTemplate* event = globalContext->Config().GetMetaGameById(eventOfBar)) {
        MetaGame::Of(*event)->ShowMetaGameDialog(*globalContext, {});
    }
}
