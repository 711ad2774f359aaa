#include "game/adpool/AdPoolPopupOpener.h"

#include "app/GlobalContext.h"
#include "config/GameConfig.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Animator.h"
#include "events/base/TokenDispenser.h"
#include "game/adpool/AdPoolPopup.h"
#include "game/board/MergePage.h"
#include "game/board/MetaGameManager.h"
#include "game/board/view/MergeGrid.h"
#include "game/board/view/MergeGridItemViewBase.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "shop/VideoRewardsService.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/widgets/displays/CountBadge.h"

UI_TEMPLATE(AdPoolPopupOpener, animator, tokenReceivedAnimation, notificationDot)
UI_TRIGGERS(AdPoolPopupOpener, animator, {"adsReady", {}}, {"!adsReady", {}})

int64_t AdPoolPopupOpener::PointsToday() const {
    return globalContext->Player().gameData->dailyData->standardCurrencyEarnedToday;
}

void AdPoolPopupOpener::InitDialogOpener() {
    DialogOpener::InitDialogOpener({this, [this] { globalContext->rootUI->Open<AdPoolPopup>(); }});
    globalContext->videoRewardsService->onAdPoolChanged.Add<&AdPoolPopupOpener::Refresh>(this);
    const MainDialog* main = globalContext->rootUI->GetMainDialog();
    if (const auto* page = main ? main->object->GetInChildren<MergePage>(true) : nullptr) {  // it is set up later
        page->GetMergeGrid().onItemLevelUp.Add<&AdPoolPopupOpener::OnItemLevelUp>(this);
        page->GetMergeGrid().onMergeItemMoved.Add<&AdPoolPopupOpener::OnItemMoved>(this);
    }
    adCurrencyAmount = PointsToday();
    Refresh();
}

void AdPoolPopupOpener::Refresh() {
    const PlayerTO& player = *globalContext->player;
    const GameConfig& config = globalContext->Config();
    const bool isShown = !announcement && PlayerHelper::IsAdPoolUnlocked(*player.coreInfo, config) &&
                         PlayerService::ShouldShowAdPool(player, config);
    const bool wasShown = object->IsActive();
    object->SetActive(isShown);
    // First in the column, or at its end, in nobody's way.
    if (isShown) {
        object->MoveToBack();
    } else {
        object->MoveToFront();
    }
    const int ready = static_cast<int>(player.gameData->adsInfo->adsInPool.size());
    animator->SetBool("adsReady", ready > 0);
    notificationDot->SetCount(ready);
    adCurrencyAmount = std::min(adCurrencyAmount, PointsToday());  // a new day begins at 0
    const MetaGameManager* events = MetaGameManager::Of(*globalContext);
    if (events && isShown != wasShown) events->RefreshButtons();
}

void AdPoolPopupOpener::HideFor(const Object* newAnnouncement) {
    announcement = newAnnouncement;
    Refresh();
}

// ---- Tokens

void AdPoolPopupOpener::OnItemLevelUp(MergeGridItemViewBase& merged) {
    placeOfMerge = merged.object->WorldRect().Center();
}
// By now the merge has brought what it earns.
void AdPoolPopupOpener::OnItemMoved(MergeGridItemViewBase&) {
    const bool hasGained = PointsToday() > adCurrencyAmount;
    adCurrencyAmount = PointsToday();
    const bool hasRoom = notificationDot->Count() < globalContext->Config().root->maxAdsInPool;
    if (!object->IsActiveInTree() || !hasGained) return;
    if (hasRoom) {
        SendToken();
    } else {
        Refresh();
    }
}

void AdPoolPopupOpener::SendToken() {
    if (!tokenDispenser) {
        tokenDispenser = TokenDispenser::Create(*globalContext, globalContext->rootUI->GetMainDialog()->object);
        if (!tokenDispenser) return Refresh();
    }
    tokenDispenser->Init(object->WorldRect().Center(),
                         globalContext->uiService->LoadSpriteFromSheet("CommonUI", "lucky_coin"));
    tokenDispenser->PlayDispenseAnimation(placeOfMerge, 1, Action::To<&AdPoolPopupOpener::ReceiveToken>(this), {});
}
void AdPoolPopupOpener::ReceiveToken() {
    tokenReceivedAnimation->Play();
    Refresh();
}
