#include "shop/bundles/BundlePopup.h"

#include "app/ExitFiles.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "config/Products.h"
#include "engine/core/Assured.h"
#include "engine/core/Milliseconds.h"
#include "model/BundleInfoTO.h"
#include "model/PlayerService.h"
#include "schema/player.h"
#include "schema/progress.h"
#include "shop/Purchaser.h"
#include "shop/bundles/AvailableBundles.h"
#include "shop/bundles/SpecialOfferShopElement.h"
#include "ui/DialogQueue.h"
#include "ui/RootUI.h"
#include "ui/main/Greetings.h"

UI_TEMPLATE(BundlePopup, specialOfferShopElement)

void BundlePopup::Show(GlobalContext& context, const BundleProduct& bundle, Action whenOver, bool openingOnLaunch) {
    context.rootUI->StartRoutine(Open(&context, bundle.Clone(), Assured(std::move(whenOver)), openingOnLaunch));
}

Routine BundlePopup::Open(Ref<GlobalContext> context, Shared<BundleProduct> bundle, Action whenOver,
                          bool openingOnLaunch) {
    co_await Purchaser::WaitForPurchasingInit(context);
    const bool canBeBought = context->purchaser().IsInitialized() && ShopHelper::IsBundleAvailable(*context, *bundle);
    if (!canBeBought) co_return;
    context->rootUI->OpenAboveFrom<BundlePopup>("UI/Shop/" + bundle->GetPopupPrefabName(), *bundle, whenOver,
                                                openingOnLaunch);
}

void BundlePopup::Init(const BundleProduct& offered, Action whenOver, bool openingOnLaunch) {
    bundle = offered.Clone();
    openedOnLaunch = openingOnLaunch;
    const Action closed = Assured(std::move(whenOver));
    AddCloseAction(closed);
    // The frame goes first: what was bought flies to the balances behind it.
    const Action bought(this, [this, closed] {
        RemoveCloseAction(closed);
        const Ref<GlobalContext> context = globalContext;
        const Shared<BundleProduct> held = bundle;
        Close();
        SpecialOfferShopElement::ShowWhatItHeld(*context, *held, closed);
    });
    specialOfferShopElement->Init(*globalContext, *bundle, bought, Action::To<&BundlePopup::Close>(this));
}

std::string BundlePopup::GetTitleText() const {
    return bundle ? globalContext->localisation->GetBundleName(bundle->name) : "";
}
void BundlePopup::OnBehindPopupClicked() {
    if (!openedOnLaunch) UIPopup::OnBehindPopupClicked();
}

// ---- At the start

namespace {

// A bundle with a time limit shows up at each start; others do so after a pause.
bool ShouldShowUp(GlobalContext& context, const BundleProduct& bundle) {
    if (!bundle.showOnStartup) return false;
    if (bundle.bundleTimeLimitMins > 0) return true;
    const int64_t last = BundleInfoOf(*context.player->gameData, bundle.iapId).lastShowUpTime;
    const int64_t pauseMs = bundle.unlimitedBundleShowUpCooldownMins * MinuteMS;
    return last == 0 || std::abs(context.serverTime->NowMs() - last) > pauseMs;
}

}  // namespace

// Invites to one offer that shows itself, and whose pause is over. The invitation opens on the merge board.
static void ShowStartOffers(GlobalContext& context) {
    context.purchaser().InitializePurchasing();  // also for newcomers: a purchase may have got stuck
    if (!PlayerService::HasCompletedInitialTutorial(*context.player, context.Config())) return;
    for (const BundleProduct* offered : ShopHelper::GetAllAvailableShopBundles(context)) {
        if (!ShouldShowUp(context, *offered)) continue;
        const auto open = [&context, bundle = offered->Clone()](const Action& whenClosed) {
            BundleInfoOf(*context.player->gameData, bundle->iapId).lastShowUpTime = context.serverTime->NowMs();
            ExitFiles::SaveLocalBundleInfoFile(*context.player);
            BundlePopup::Show(context, *bundle, whenClosed, true);
        };
        return context.dialogQueue->Invite(Invitation::Offer, {&context, open});
    }
}
GREETING(60, ShowStartOffers)
