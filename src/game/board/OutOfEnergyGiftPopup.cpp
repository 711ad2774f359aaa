#include "game/board/OutOfEnergyGiftPopup.h"

#include "app/LocalisationRepository.h"
#include "engine/core/Assured.h"
#include "engine/ui/Widgets.h"
#include "model/PlayerService.h"
#include "net/AskServer.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/shop_requests.h"
#include "social/base/FacebookService.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/currency/CurrencyDisplay.h"

UI_TEMPLATE(OutOfEnergyGiftPopup, rewards, freeGiftText)

void OutOfEnergyGiftPopup::ShowWhenDue(GlobalContext& context) {
    if (!PlayerService::IsFirstTimeOutOfEnergyGiftDue(*context.player, context.Config())) return;
    if (!context.facebookService->MayInvite()) return Offer(context);
    context.facebookService->OpenFacebookLoginDialog({}, false, {&context, [&context] { Offer(context); }});
}
void OutOfEnergyGiftPopup::Offer(GlobalContext& context) {
    auto* popup = context.rootUI->OpenAbove<OutOfEnergyGiftPopup>();
    if (!popup) return;
    popup->AddCloseAction(Assured({&context, [&context] { Claim(context); }}));
}

void ClaimFirstTimeEmptyEnergyReward(GlobalContext& context, Callback<const CurrencyList&> credited) {
    const auto answered = [&context, credited](const RespClaimFirstTimeEmptyEnergyReward& response) {
        if (!response.success) return credited({});
        context.player->stats.Ensure().firstTimeEmptyEnergyRewardClaimed = true;
        context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, response.rewards);
        credited(response.rewards);
    };
    const auto failed = [credited] { credited({}); };
    AskServer(context, std::make_shared<ClaimFirstTimeEmptyEnergyCommand>(), {&context, answered}, {&context, failed});
}
// The loading screen keeps the player from the board: until the answer has come, the gift would be offered again.
void OutOfEnergyGiftPopup::Claim(GlobalContext& context) {
    const auto loading = context.rootUI ? context.rootUI->ShowLoadingScreen() : nullptr;
    const auto credited = [&context, loading](const CurrencyList& rewards) {
        if (!context.rootUI) return;
        loading->Close();
        if (rewards.empty()) {
            return context.rootUI->ShowTopNotification(context.localisation->GetTranslation("Disconnected_Message"));
        }
        MainDialog* mainDialog = context.rootUI->GetMainDialog();
        if (mainDialog) mainDialog->AddCurrencyWithRewardAnimation(rewards, {}, false);
    };
    ClaimFirstTimeEmptyEnergyReward(context, {&context, credited});
}

void OutOfEnergyGiftPopup::Init() {
    const CurrencyList& gift = std::as_const(*globalContext).Config().root->firstTimeEmptyEnergyReward;
    ShowCurrencies(*globalContext, rewards, gift, {.showSingleAmount = true});
    freeGiftText->SetText(Translate("OutOfEnergy_RewardTextFormat", AmountOf(gift, CurrencyType::Energy)));
}
