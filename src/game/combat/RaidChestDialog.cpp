#include "game/combat/RaidChestDialog.h"

#include "app/GlobalContext.h"
#include "app/LocalPlayerDataStore.h"
#include "config/GameConfig.h"
#include "engine/core/Assured.h"
#include "model/PlayerService.h"
#include "schema/combat.h"
#include "schema/config.h"
#include "services/OutsideServices.h"
#include "shop/AdChestScreen.h"
#include "shop/VideoRewardsService.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/Greetings.h"
#include "ui/rewards/ShowRewards.h"

UI_TEMPLATE(RaidChestDialog, adChestScreen)

static std::string ProductOf(const GlobalContext& context) {
    return context.Config().root->raidConfig->adWatchProductId.str();
}

std::string RaidChestDialog::ChestForVideo(const GlobalContext& context) {
    const GameConfig& config = context.Config();
    const std::string product = ProductOf(context);
    const bool isOffered = !PlayerService::IsPayUser(*context.player, config, true) &&
                           context.videoRewardsService->IsAdRewardAvailable(product) &&
                           context.outsideServices->adverts->IsLoaded(Advert::Rewarded);
    return isOffered ? AdChestScreen::ChestOf(context, product) : "";
}

void RaidChestDialog::NoteFound(const GlobalContext& context, bool isWaiting) {
    context.localPlayerDataStore->localData->raidChestWaits = isWaiting;
    context.localPlayerDataStore->SaveFile();
}

static void OfferChestOfLastRaid(GlobalContext& context) {
    if (!context.localPlayerDataStore->localData->raidChestWaits) return;
    const auto open = [&context](const Action& whenClosed) {
        const bool isOffered = !RaidChestDialog::ChestForVideo(context).empty();  // else after a later login
        if (isOffered) context.rootUI->Open<RaidChestDialog>(whenClosed);
    };
    context.dialogQueue->AddPopupToQueueForPage({context.rootUI->GetMainDialog(), open}, MainDialogPageType::Merge);
}
GREETING(45, OfferChestOfLastRaid)

void RaidChestDialog::Init(Action whenOver) {
    onOver = Assured(std::move(whenOver));
    adChestScreen->Init(*globalContext, ProductOf(*globalContext),
                        Callback<bool>::To<&RaidChestDialog::OnChestClosed>(this));
    adChestScreen->Open();
}

void RaidChestDialog::OnChestClosed(bool watched) {
    NoteFound(*globalContext, false);
    Rewards won;
    if (watched) won.gachaIds.push_back(AdChestScreen::ChestOf(*globalContext, ProductOf(*globalContext)));
    ShowRewards(*globalContext, won, onOver);
    Close();
}
