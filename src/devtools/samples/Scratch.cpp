#include "devtools/LookSamples.h"
#include "events/minigames/ScratchCardGameDialog.h"
#include "events/minigames/ScratchcardMetaGamePopup.h"
#include "events/minigames/ScratchcardRewardDialog.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "schema/currency_types.h"
#include "schema/event_games.h"

static const ScratchCardMetaGameTemplate& ScratchEvent(const GlobalContext& context) {
    return Known(MetaGameService::GetFirstMetaGameTemplateOfType<ScratchCardMetaGameTemplate>(context.Config()));
}

LOOK_SAMPLE(ScratchPopup, "UI/MetaGame/ScratchcardMetaGamePopup", [](GlobalContext& context, const std::string&) {
    context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, CurrencyType::ScratchCard, 3);
    ShowEventPopup<ScratchcardMetaGamePopup>(context, ScratchEvent(context), {});
})
LOOK_SAMPLE(ScratchLevels, "UI/MetaGame/ScratchcardProgressiveMetaGamePopup",
            [](GlobalContext& context, const std::string&) {
                Shared<ScratchCardMetaGameTemplate> event = ScratchEvent(context).Clone();
                event->dialogPrefabName = "ScratchcardProgressiveMetaGamePopup";
                for (const int level : {1, 2, 3}) {
                    auto reward = protobuf::Make<MetaGameReward>();
                    reward->level = level;
                    reward->progressAmountCost = 5 * level;
                    reward->rewardkeys.push_back("spins15");
                    event->rewards.Put(level, reward);
                }
                ShowEventPopup<ScratchcardMetaGamePopup>(context, *event, {});
            })
LOOK_SAMPLE(ScratchCard, "UI/MetaGame/ScratchCardGameDialog", [](GlobalContext& context, const std::string&) {
    RespPlayScratchCard card;
    for (const int number : {7, 12, 25}) card.matchingNumbers.push_back(number);
    const struct {
        int number;
        const char* currency;
        int64_t amount;
    } kFields[] = {{4, "Standard", 20000}, {7, "Standard", 500000}, {31, "Premium", 5},
                   {25, "Energy", 10},     {18, "Spins", 15},       {66, "Standard", 80000}};
    for (const auto& [number, currency, amount] : kFields) {
        ScratchCardReward& field = card.potentialRewards.Add();
        field.matchingNumber = number;
        field.rewardAmount = protobuf::Make<CurrencyAmount>(currency, amount);
        if (number == 7 || number == 25) card.rewards.Add(protobuf::Make<CurrencyAmount>(currency, amount));
    }
    const PlayerCurrencyService& balances = *context.playerCurrencyService;
    balances.TopUpCurrency(*context.player->coreInfo, card.rewards);
    context.rootUI->Open<ScratchCardGameDialog>(ScratchEvent(context), card, HeldBack(balances, card.rewards));
})
LOOK_SAMPLE(ScratchReward, "UI/MetaGame/ScratchcardRewardDialog", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<ScratchcardRewardDialog>(3, 5, Action());
})
