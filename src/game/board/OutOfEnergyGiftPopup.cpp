#include "game/board/OutOfEnergyGiftPopup.h"

#include "app/LocalisationRepository.h"
#include "engine/core/Assured.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "social/FacebookService.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/currency/CurrencyDisplay.h"

UI_TEMPLATE(OutOfEnergyGiftPopup, rewards, claimRewardButton, freeGiftText)

void OutOfEnergyGiftPopup::ShowWhenDue(GlobalContext& context) {
    if (!PlayerService::IsFirstTimeOutOfEnergyGiftDue(*context.player, context.Config())) return;
    context.facebookService->OpenFacebookLoginDialog({}, false, {&context, [&context] { Offer(context); }});
}
void OutOfEnergyGiftPopup::Offer(GlobalContext& context) {
    auto* popup = context.rootUI->OpenAbove<OutOfEnergyGiftPopup>();
    if (!popup) return;
    const Callback<const CurrencyList&> credited(&context, [&context](const CurrencyList& rewards) {
        MainDialog* mainDialog = context.rootUI->GetMainDialog();
        if (mainDialog) mainDialog->AddCurrencyWithRewardAnimation(rewards, {}, false);
    });
    popup->AddCloseAction(Assured(
        {&context, [&context, credited] { PlayerService::ClaimFirstTimeEmptyEnergyReward(context, credited); }}));
}

void OutOfEnergyGiftPopup::Init() {
    claimRewardButton->SetAction<&OutOfEnergyGiftPopup::Close>(this);
    const CurrencyList& gift = std::as_const(*globalContext).Config().root->firstTimeEmptyEnergyReward;
    rewardManager = ScrollItemManager<CurrencyDisplay>(rewards);
    rewardManager.GetScrollItems(static_cast<int>(gift.size()));
    int64_t energy = 0;
    for (size_t i = 0; i < gift.size(); ++i) {
        rewards[i]->InitDependencies(*globalContext);
        rewards[i]->ShowCurrency(gift[i], {.iconPrefix = {}, .showSingleAmount = true});
        if (gift[i].currencyTemplateId == std::string_view(CurrencyId(CurrencyType::Energy))) energy = gift[i].amount;
    }
    freeGiftText->SetText(globalContext->localisation->GetFormattedTranslation("OutOfEnergy_RewardTextFormat", energy));
}
