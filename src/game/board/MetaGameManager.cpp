#include "game/board/MetaGameManager.h"

#include "app/GlobalContext.h"
#include "config/GameConfigConstants.h"
#include "engine/core/Assured.h"
#include "engine/core/Contains.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Widgets.h"
#include "events/base/EventPopups.h"
#include "events/base/EventRun.h"
#include "events/base/MetaGameProgressDisplayManager.h"
#include "events/base/MetaGameRewardMarkerProgressBar.h"
#include "events/base/MetaGameUI.h"
#include "game/board/MergePage.h"
#include "game/board/items/MergeItemService.h"
#include "game/board/view/MergeGrid.h"
#include "game/board/view/MergeGridItemViewBase.h"
#include "model/MetaGameService.h"
#include "schema/board.h"
#include "schema/config.h"
#include "shop/MiniGameShop.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/widgets/lists/ExpandableUIIconList.h"

UI_TEMPLATE(MetaGameManager, animator, metaGameDisplayManager)
UI_TRIGGERS(MetaGameManager, animator, {"visible", {}}, {"!visible", {}})

MetaGameManager* MetaGameManager::Of(const GlobalContext& context) {
    const MainDialog* main = context.rootUI ? context.rootUI->GetMainDialog() : nullptr;
    return main ? dynamic_cast<MetaGameManager*>(&main->metaGameManager()) : nullptr;
}

Routine MetaGameManager::UntilBoardMayOpen(Ref<GlobalContext> context, std::string boardId) {
    const auto isBusy = [&] {
        const bool isOnBoard = context->rootUI->IsTopDialog(boardId) && context->rootUI->IsPlayerFree();
        return !isOnBoard && !context->dialogQueue->MayCoverPage();
    };
    do {
        while (isBusy()) co_await NextFrame{};
        co_await NextFrame{};  // tokens take off at the end of the frame in which they are won
    } while (isBusy());
}

void MetaGameManager::Init(GlobalContext& context) {
    globalContext = &context;
    MainDialog* main = context.rootUI->GetMainDialog();
    mergePage = main ? main->GetPage<MergePage>() : nullptr;
    spinShop = main ? main->object->GetInChildren<MiniGameShop>(true) : nullptr;
    metaGameDisplayManager->onListsChanged.Set(Action::To<&MetaGameManager::MakeRoomOnMergePage>(this));
    auto* bar = mergePage ? mergePage->object->GetInChildren<MetaGameRewardMarkerProgressBar>(true) : nullptr;
    metaGameDisplayManager->Init(context, bar);
    if (mergePage) {
        MergeGrid& board = mergePage->GetMergeGrid();
        context.mergeItemService->onMergeCounted.Add(
            {this, [this](const Shared<MergeItemTO>& merged, const auto& points) {
                 const MergeGridItemViewBase* view = mergePage->GetMergeGrid().GetView(merged);
                 if (view) metaGameDisplayManager->ShowSavings(points, *view->object);
             }});
        board.onItemGainedCurrency.Add({this, [this](const MergeGridItemViewBase& item, CurrencyType) {
                                            const Sprite look = item.Icon().Get<Image>()->GetSprite();
                                            metaGameDisplayManager->TokensComeFromItem(*item.object, look);
                                        }});
        board.onMergeItemMoved.Add<&MetaGameManager::OnBoardTouched>(this);
        board.onSelectedMergeItemChanged.Add<&MetaGameManager::OnBoardTouched>(this);
    }
    SetMainDialogPage(currentPageType);
    context.eventKeeper->onChanged.Add<&MetaGameManager::Announce>(this);
    Announce();
}

// A player who touches the board wants to see all of it again.
void MetaGameManager::OnBoardTouched() {
    if (!metaGameDisplayManager->isDispensingTokens()) metaGameDisplayManager->CollapseAllMetaGameLists();
}

void MetaGameManager::ClaimReachedLevels() const {
    if (globalContext) globalContext->eventKeeper->ClaimReachedLevels();
}
void MetaGameManager::ShowGains(bool hasBalanceChanged) const {
    metaGameDisplayManager->ShowGains(hasBalanceChanged);
}
void MetaGameManager::TokensComeFrom(const Object& source) const {
    metaGameDisplayManager->TokensComeFrom(source);
}
bool MetaGameManager::AreTokensFlying() const {
    return metaGameDisplayManager->isDispensingTokens();
}
void MetaGameManager::RefreshButtons() const {
    metaGameDisplayManager->ArrangeButtons();
}

// ---- Those that have begun

// Once the merge board is shown one of them opens. The buttons of the others only pulse; they open at a later start.
void MetaGameManager::Announce() {
    const size_t before = unannounced.size();
    for (const EventKeeper::Run& run : globalContext->eventKeeper->Runs()) {
        const MetaGameTemplate* event = globalContext->Config().GetMetaGameById(run.eventId);
        if (!event || run.isOver || Contains(announced, run)) continue;
        if (!EventPopups::ShouldAutomaticallyShowMetaPopup(*event, *globalContext)) continue;
        announced.push_back(run);
        unannounced.push_back(run.eventId);
    }
    if (unannounced.size() == before) return;
    const OpenPopupAction open(this, [this](const Action& whenSeen) {
        StartLastingRoutine(OpenLongestUnseen(std::exchange(unannounced, {}), whenSeen));
    });
    globalContext->dialogQueue->Invite(Invitation::Event, open);
}

// Opens the one whose popup was seen longest ago; of those never seen, the newest. Some open nothing now, like a pass
// with nothing to claim: then the next one has its turn.
Routine MetaGameManager::OpenLongestUnseen(std::vector<std::string> ids, Action whenSeen) {
    const auto eventOf = [this](const EventKeeper::Run& run) {
        return globalContext->Config().GetMetaGameById(run.eventId);
    };
    std::vector<EventKeeper::Run> unseen = globalContext->eventKeeper->Runs();
    std::erase_if(unseen, [&](const EventKeeper::Run& run) {
        const MetaGameTemplate* event = eventOf(run);
        return !event || run.isOver || !Contains(ids, run.eventId) ||
               MetaGame::Of(*event)->IsComplete(*globalContext->player) ||
               EventPopups::HasShownPopupThisWeek(*event, *globalContext);  // the player opened it by its button
    });
    if (unseen.empty()) co_return;
    std::ranges::stable_sort(unseen, {}, [&](const EventKeeper::Run& run) {
        return std::pair(EventPopups::LastPopupTime(*eventOf(run), *globalContext), -run.startMs);
    });
    for (const EventKeeper::Run& run : unseen) {
        Answer<bool> closed;
        OpenEvent(*globalContext, *eventOf(run), {.onClosed = AssuredAnswer(closed), .openingOnLaunch = true});
        if (!globalContext->rootUI->IsPopupOpen() && globalContext->rootUI->IsMainDialogTop()) continue;
        co_await closed;
        break;
    }
    co_await metaGameDisplayManager->ShowWhereTheyOpen(ids, whenSeen);
}

// ---- Pages

void MetaGameManager::SetMainDialogPage(MainDialogPageType page) {
    currentPageType = page;
    UpdateMetaGameIconsToShow();
    OnFrame(0);
}

// The map of the world lies over the land, and has events of its own. The shop for spins reaches up to where they are.
void MetaGameManager::OnFrame(float) {
    const bool hasRoom = currentPageType == MainDialogPageType::Merge || currentPageType == MainDialogPageType::Land ||
                         currentPageType == MainDialogPageType::SlotMachine;
    const bool isOnMap = globalContext && currentPageType == MainDialogPageType::Land &&
                         globalContext->rootUI->IsDialogOpen(GameConfigConstants::WorldMapDialogID);
    animator->SetBool("visible", hasRoom && !isOnMap && !(spinShop && spinShop->IsOpen()));
}

// Closed lists are short where they would cover the board.
void MetaGameManager::UpdateMetaGameIconsToShow() {
    if (!globalContext || !mergePage) return;
    const MergeBoardConfig& rules = *globalContext->Config().root->mergeBoardConfig;
    const float listWidth = metaGameDisplayManager->rightIconList().object->Width().value;
    const float side = (object->Size().x - mergePage->GetMergeGrid().object->Size().x) / 2;
    const bool isBesideBoard = currentPageType != MainDialogPageType::Merge || side >= listWidth;
    const auto orElse = [](int32_t configured, int32_t usual) { return configured > 0 ? configured : usual; };
    metaGameDisplayManager->SetMainDialogPage(currentPageType, isBesideBoard
                                                                   ? orElse(rules.widescreenMaxNumIconsMetaGameList, 8)
                                                                   : orElse(rules.normalMaxNumIconsMetaGameList, 3));
}

void MetaGameManager::MakeRoomOnMergePage() {
    if (!mergePage) return;
    const auto widthOf = [](const ExpandableUIIconList& list) {
        return list.object->IsActive()
                   ? list.object->Width().value + 2 * std::abs(list.object->GetPlacement().position.x)
                   : 0;
    };
    mergePage->MakeRoomBesideQuests(widthOf(metaGameDisplayManager->leftIconList()),
                                    widthOf(metaGameDisplayManager->rightIconList()));
}
