#include "events/base/MetaGameProgressDisplayManager.h"

#include "app/GlobalContext.h"
#include "app/Pools.h"
#include "app/ServerTime.h"
#include "config/GameConfigConstants.h"
#include "engine/core/Contains.h"
#include "engine/ui/Button.h"
#include "events/base/EventKeeper.h"
#include "events/base/EventRun.h"
#include "events/base/MetaGameButtonUpdater.h"
#include "events/base/MetaGameProgressUpdater.h"
#include "events/base/MetaGameRewardMarkerProgressBar.h"
#include "events/base/MetaGameUI.h"
#include "events/base/NextLevelMetaGameButton.h"
#include "events/base/TokenDispenser.h"
#include "model/MetaGameService.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "ui/RootUI.h"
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
    metaGameProgressUpdater->Init(context, *this);
    context.eventKeeper->onChanged.Add<&MetaGameProgressDisplayManager::ShowRuns>(this);
    context.eventKeeper->onGained.Add<&MetaGameProgressDisplayManager::TakeClaims>(this);
    ShowRuns();
}

// ---- Which events have a button

void MetaGameProgressDisplayManager::ShowRuns() {
    const std::vector<EventKeeper::Run>& runs = globalContext->eventKeeper->Runs();
    const auto isOver = [&runs](const Ref<MetaGameButtonUpdater>& button) {
        return std::ranges::none_of(runs, [&](const EventKeeper::Run& run) {
            return run.eventId == button->EventId() && run.startMs == button->StartTimeMs();
        });
    };
    for (const auto& button : buttons) {
        if (isOver(button)) button->object->Destroy();
    }
    std::erase_if(buttons, [](const auto& button) { return !button; });
    for (const EventKeeper::Run& run : runs) {
        const MetaGameTemplate* event = globalContext->Config().GetMetaGameById(run.eventId);
        if (event && !GetMetaGameButton(run.eventId)) MetaGameService::Guard(*event, [&] { AddButton(*event); });
    }
    for (const auto& [currency, balance] : EventBalances()) countedBalances.emplace(currency, balance);
    ShowNextLevelMetaGames();
    ArrangeButtons();
    RefreshMetaGameProgressUI();
}

void MetaGameProgressDisplayManager::OnFrame(float seconds) {
    constexpr float kInterval = 1;
    if (!globalContext || (sinceCheck += seconds) < kInterval) return;
    sinceCheck = 0;
    ShowNextLevelMetaGames();
    UpdateNotificationIndicators();
}

// Shows the buttons that open these events from now on. The next popup waits, as it would darken them.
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
    if (awaitingTokens.empty()) FoldAgain();
    whenSeen();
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
    const bool isRight = MetaGameUI::Of(event)->IsButtonPlacedOnTheRightSide();
    auto* button =
        Instantiate<MetaGameButtonUpdater>(*prefab, &(isRight ? *m_RightIconList : *m_LeftIconList).iconParent());
    button->object->name = event.id + "_MetaGameButton";
    try {
        button->Init(*globalContext, event);
    } catch (...) {
        button->object->Destroy();
        throw;
    }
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
    const std::vector<std::string> ids = WhatNextLandBrings();
    const auto isShown = [](const auto& button, const std::string& id) { return button->What() == id; };
    if (std::ranges::equal(nextLevelMetaGameButtons, ids, isShown)) return;
    for (const auto& old : std::exchange(nextLevelMetaGameButtons, {})) old->object->Destroy();
    for (const std::string& id : ids) {
        const MetaGameTemplate* event = globalContext->Config().GetMetaGameById(id);
        const bool isRight = !event || MetaGameUI::Of(*event)->IsButtonPlacedOnTheRightSide();
        auto* button = (event ? nextLevelMetaGameButton : nextLevelWheelButton)
                           .Instantiate(&(isRight ? *m_RightIconList : *m_LeftIconList).iconParent());
        if (event) {
            button->Init(*globalContext, *event);
        } else {
            button->InitForWheel(*globalContext);
        }
        nextLevelMetaGameButtons.emplace_back(button);
    }
    ArrangeButtons();
}

MetaGameButtonUpdater* MetaGameProgressDisplayManager::GetMetaGameButton(std::string_view eventId) const {
    const auto found =
        std::ranges::find_if(buttons, [&](const auto& button) { return button && button->EventId() == eventId; });
    return found == buttons.end() ? nullptr : found->get();
}
// On a page that has no room for the buttons they stand beyond the screen's edge.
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

// By their order; then those whose event is over; then those that this page does not show, since the lists count
// places. The offers' button stands before or behind them all.
void MetaGameProgressDisplayManager::ArrangeButtons() {
    if (!globalContext) return;
    const PlayerTO& player = *globalContext->player;
    const GameConfig& config = globalContext->Config();
    const int64_t nowMs = globalContext->serverTime->NowMs();
    const auto isOnPage = [this](const MetaGameTemplate* event) {  // another configuration may lack it
        return event && (event->pagesIconVisible.empty() || Contains(event->pagesIconVisible, currentPage));
    };
    const auto rank = [&](const Ref<MetaGameButtonUpdater>& button) {
        const MetaGameTemplate* event = button->EventTemplate();
        return std::tuple(!isOnPage(event), !event || !MetaGameService::IsInProgress(player, config, *event, nowMs),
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
    for (const auto& button : buttons) button->object->SetActive(isOnPage(button->EventTemplate()));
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
                                       return &ListOf(*button) == &list && button->object->IsActive() &&
                                              button->HasNotifications() &&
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
// Leaves out the bars to which tokens fly: these fill as the tokens land.
void MetaGameProgressDisplayManager::RefreshMetaGameProgressUI() {
    if (!globalContext) return;
    for (const auto& button : buttons) {
        if (!awaitingTokens.contains(button->EventId())) ShowProgress(*button);
    }
    UpdateNotificationIndicators();
    if (!isDispensingTokens()) UpdateMainMetaGameProgressBar();
}

// The bar on the merge page shows the running event that counts most there, but one with prizes ahead before those
// without.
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
        OpenEvent(*globalContext, *event, {});
    }
}
