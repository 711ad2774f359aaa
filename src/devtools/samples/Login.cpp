#include "devtools/LookSamples.h"
#include "game/board/CratesRemovedPopup.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "schema/currency_types.h"
#include "social/base/FacebookPopups.h"
#include "social/base/FacebookService.h"
#include "start/GuestLoginConfirmationPopup.h"
#include "ui/CompensationRewardsPopup.h"
#include "ui/LanguageSelectionPopup.h"

namespace {
CurrencyList SampleRewards() {
    CurrencyList rewards;
    for (const auto& [type, amount] : {std::pair(CurrencyType::Premium, 25), std::pair(CurrencyType::Energy, 50)}) {
        CurrencyAmount& reward = rewards.Add();
        reward.currencyTemplateId = CurrencyHelper::CurrencyTemplateId(type);
        reward.amount = amount;
    }
    return rewards;
}
}  // namespace

LOOK_SAMPLE(GuestLogin, "UI/Login/GuestLoginConfirmationPopup", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<GuestLoginConfirmationPopup>(Action(), Action());
})
LOOK_SAMPLE(FacebookLogin, "UI/Login/FacebookLoginPopup", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<FacebookLoginPopup>(Action(), true, Action());
})
LOOK_SAMPLE(FacebookConfirmation, "UI/FacebookConfirmationPopup", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<FacebookConfirmationPopup>(FacebookService::LoginReward(context.Config()), Action(), Action());
})
LOOK_SAMPLE(FacebookReward, "UI/Facebook/FacebookLoginRewardPopup", [](GlobalContext& context, const std::string&) {
    context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, SampleRewards());
    context.rootUI->Open<FacebookLoginRewardPopup>(SampleRewards(), Action());
})
LOOK_SAMPLE(Compensation, "UI/CompensationRewardsPopup", [](GlobalContext& context, const std::string&) {
    PlayerService::AddChests(*context.player->gameData, "gold", 2);
    context.rootUI->Open<CompensationRewardsPopup>(SampleRewards(), "", "");
})
LOOK_SAMPLE(CratesRemoved, "UI/CrateRemovedPopup/CratesRemovedPopup", [](GlobalContext& context, const std::string&) {
    CrateCleanResult result;
    result.removedCrateAmount = 12;
    for (const char* event : {"Candy", "Raid"}) result.affectedInactiveMetaGameIds.push_back(event);
    context.rootUI->Open<CratesRemovedPopup>(result);
})
LOOK_SAMPLE(Languages, "UI/Settings/LanguageSelectionPopup", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<LanguageSelectionPopup>(LanguageSelectionPopup::Offered(context));
})
