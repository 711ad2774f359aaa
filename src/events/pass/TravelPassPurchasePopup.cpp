#include "events/pass/TravelPassPurchasePopup.h"

#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "config/Products.h"
#include "engine/core/After.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/EventRun.h"
#include "events/screens/PrizeRow.h"
#include "model/CurrencyHelper.h"
#include "model/events/TravelPassRules.h"
#include "schema/land_progress.h"
#include "schema/shop.h"
#include "shop/Purchaser.h"
#include "shop/ShopHelper.h"
#include "ui/rewards/ShowRewards.h"
#include "ui/widgets/displays/TimeDisplays.h"

UI_TEMPLATE(TravelPassPurchasePopup, endTimeDisplay, descriptionText, rewards, purchaseButton)

void TravelPassPurchasePopup::Init(const TravelPassMetaGameTemplate& event, Action whenPurchased) {
    travelPass = event.Clone();
    title = globalContext->localisation->GetMetaGameName(event.nameTextId);
    onPurchased = std::move(whenPurchased);
    endTimeDisplay->Init(EndOfRun(*globalContext, event), *globalContext);
    ShowRewards();
    const CurrencyTemplate* points = globalContext->Config().GetCurrencyById(event.associatedCurrency);
    const std::string icon = points ? "<sprite name=" + points->iconName + ">" : "";
    descriptionText->SetText(Translate("TravelPassPurchasePopup_Description", Markup{icon}));
    purchaseButton->SetAction<&TravelPassPurchasePopup::OnPurchasePressed>(this);
    UpdatePrice();
    StartLastingRoutine(After(Purchaser::WaitForPurchasingInit(globalContext),
                              Action::To<&TravelPassPurchasePopup::UpdatePrice>(this)));
}

CurrencyList TravelPassPurchasePopup::GivenAtOnce() const {
    const GameConfig& config = globalContext->Config();
    const IAPProduct* product = config.GetIAPProductById(travelPass->productId);
    const int64_t amount = product ? product->GetRewardAmount(globalContext->LandNumber(), config) : 0;
    CurrencyList given;
    if (amount > 0) given.Add(protobuf::Make<CurrencyAmount>(CurrencyHelper::CurrencyOf(*product), amount));
    return given;
}

// All that the season holds; most of it comes with the pass.
void TravelPassPurchasePopup::ShowRewards() {
    const TravelPassRules pass(*travelPass);
    EventPrizes all = {.currencies = GivenAtOnce()};
    for (const int32_t below : {pass.PassRewardKey(0), 0}) {
        for (int32_t tier = 1; tier <= pass.NumTiers(); ++tier) {
            all.Add(pass.RewardOf(below + tier, globalContext->Config(), *globalContext->player->coreInfo));
        }
    }
    rewards->Show(*globalContext, all);
}

// Nobody pays for a season that is over.
void TravelPassPurchasePopup::OnFrame(float) {
    if (travelPass && IsOver(*globalContext, *travelPass) && !ShopHelper::IsPaying(*globalContext)) Close();
}

// ---- The price

void TravelPassPurchasePopup::UpdatePrice() {
    purchaseButton->SetLabelText(ShopHelper::PriceOf(*globalContext, travelPass->productId.str()));
}

void TravelPassPurchasePopup::OnPurchasePressed() {
    const Action bought(globalContext.get(), [context = globalContext, given = GivenAtOnce(), tell = onPurchased] {
        ::ShowRewards(*context, {.currencies = given}, tell);
    });
    ShopHelper::BuyForMoney(*globalContext, travelPass->productId.str(), travelPass->id.str(), bought,
                            Action::To<&TravelPassPurchasePopup::Close>(this));
}
