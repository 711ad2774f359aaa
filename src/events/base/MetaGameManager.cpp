#include "events/base/MetaGameManager.h"

#include "app/GlobalContext.h"
#include "config/GameConfigConstants.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Widgets.h"
#include "events/base/MetaGameProgressDisplayManager.h"
#include "events/base/MetaGameRewardMarkerProgressBar.h"
#include "game/board/MergePage.h"
#include "game/board/view/MergeGrid.h"
#include "game/board/view/MergeGridItemViewBase.h"
#include "schema/board.h"
#include "schema/config.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/widgets/lists/ExpandableUIIconList.h"

UI_TEMPLATE(MetaGameManager, animator, metaGameDisplayManager)
UI_TRIGGERS(MetaGameManager, animator, {"visible", {}}, {"!visible", {}})

MetaGameManager* MetaGameManager::Of(const GlobalContext& context) {
    const MainDialog* main = context.rootUI ? context.rootUI->GetMainDialog() : nullptr;
    return main ? dynamic_cast<MetaGameManager*>(&main->metaGameManager()) : nullptr;
}

void MetaGameManager::Init(GlobalContext& context) {
    globalContext = &context;
    MainDialog* main = context.rootUI->GetMainDialog();
    mergePage = main ? main->GetPage<MergePage>() : nullptr;
    metaGameDisplayManager->onListsChanged.Set(Action::To<&MetaGameManager::MakeRoomOnMergePage>(this));
    metaGameDisplayManager->onEventsChanged.Set({this, [this] { onEventsChanged(); }});
    auto* bar = mergePage ? mergePage->object->GetInChildren<MetaGameRewardMarkerProgressBar>(true) : nullptr;
    metaGameDisplayManager->Init(context, bar);
    if (mergePage) {
        MergeGrid& board = mergePage->GetMergeGrid();
        MetaGameProgressDisplayManager* const events = metaGameDisplayManager.get();
        board.onItemLevelUp.RemoveAllOf(events);
        board.onItemGainedCurrency.RemoveAllOf(events);
        board.onMergeItemMoved.RemoveAllOf(this);
        board.onSelectedMergeItemChanged.RemoveAllOf(this);
        const Callback<MergeGridItemViewBase&> levelUp =
            Callback<MergeGridItemViewBase&>::To<&MetaGameProgressDisplayManager::GetMetaGameProgressivesOnMerge>(
                events);
        const Callback<MergeGridItemViewBase&, CurrencyType> gained(
            events, [events](const MergeGridItemViewBase& item, CurrencyType) {
                events->TokensComeFrom(*item.object, item.Icon().Get<Image>()->GetSprite());  // they look like it
            });
        board.onItemLevelUp.Add(levelUp);
        board.onItemGainedCurrency.Add(gained);
        board.onMergeItemMoved.Add<&MetaGameManager::OnBoardTouched>(this);
        board.onSelectedMergeItemChanged.Add<&MetaGameManager::OnBoardTouched>(this);
    }
    SetMainDialogPage(currentPageType);
}

// Whoever goes on playing wants to see the board again.
void MetaGameManager::OnBoardTouched() {
    if (!metaGameDisplayManager->isDispensingTokens()) metaGameDisplayManager->CollapseAllMetaGameLists();
}

void MetaGameManager::NewLandReceived() const {
    metaGameDisplayManager->InitMetaGames();
}
void MetaGameManager::ClaimReachedLevels() const {
    metaGameDisplayManager->ClaimReachedLevels();
}
void MetaGameManager::ShowGains(bool hasBalanceChanged) const {
    metaGameDisplayManager->ShowGains(hasBalanceChanged);
}
void MetaGameManager::TokensComeFrom(const Object& source) const {
    metaGameDisplayManager->TokensComeFrom(source);
}
void MetaGameManager::RefreshButtons() const {
    metaGameDisplayManager->ArrangeButtons();
}

// ---- Pages

void MetaGameManager::SetMainDialogPage(MainDialogPageType page) {
    currentPageType = page;
    UpdateMetaGameIconsToShow();
    OnFrame(0);
}

// The map of the world lies over the land, and has events of its own.
void MetaGameManager::OnFrame(float) {
    const bool hasRoom = currentPageType == MainDialogPageType::Merge || currentPageType == MainDialogPageType::Land ||
                         currentPageType == MainDialogPageType::SlotMachine;
    const bool isOnMap = globalContext && currentPageType == MainDialogPageType::Land &&
                         globalContext->rootUI->IsDialogOpen(GameConfigConstants::WorldMapDialogID);
    animator->SetBool("visible", hasRoom && !isOnMap);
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
