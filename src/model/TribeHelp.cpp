#include "model/TribeHelp.h"

#include "schema/config.h"
#include "schema/currency.h"
#include "schema/event_games.h"
#include "schema/model_types.h"
#include "schema/tribe.h"
#include "schema/tribes.h"

TribeHelp TribeHelpFor(const TribeChatTO& request, const GameConfig& config) {
    const TribeConfig& tribes = *config.root->tribeConfig;
    const TribeXpAndCurrencyRewards& rewards = *tribes.tribeXpAndCurrencyRewards;
    const TribeChatConfig& rules = *tribes.tribeChatConfig;
    switch (request.tribeChatType) {
        case TribeChatType::CardRequest:
            return {rewards.currencyGainOnSendCard.get(), rewards.tribeXpGainedOnSendCard,      1, 1, "DonateCard",
                    rules.maxCardRequestPerDay,           rules.cardRequestMessageLifetimeHours};
        case TribeChatType::LottoRequest:
            return {rewards.currencyGainOnHelpLotto.get(),
                    rewards.tribeXpGainedOnHelpLotto,
                    rules.lottoAmountPerHelp,
                    rules.lottoAmountPerRequest,
                    "HelpLotto",
                    rules.maxLottoRequestPerDay,
                    rules.lottoRequestMessageLifetimeHours};
        case TribeChatType::ChristmasRequest:
            return {rewards.currencyGainOnHelpChristmas.get(),
                    rewards.tribeXpGainedOnHelpChristmas,
                    rules.christmasAmountPerHelp,
                    rules.christmasAmountPerRequest,
                    "HelpChristmas",
                    rules.maxChristmasRequestPerDay,
                    rules.christmasRequestMessageLifetimeHours};
        case TribeChatType::JigsawRequest:
            return {rewards.currencyGainOnHelpJigsaw.get(),
                    rewards.tribeXpGainedOnHelpJigsaw,
                    rules.jigsawAmountPerHelp,
                    rules.jigsawAmountPerRequest,
                    "HelpJigsaw",
                    rules.maxJigsawRequestPerDay,
                    rules.jigsawRequestMessageLifetimeHours};
        case TribeChatType::MetaRequest: {
            const MetaGameTemplate* event = config.GetMetaGameById(request.helpMetaId);
            if (!event) return {};
            const TribeHelpForMetaGameConfig& help = *event->tribeHelpForMetaGameConfig;
            return {help.currencyGainOnHelpMeta.get(),
                    help.tribeXpGainedOnHelpMeta,
                    help.metaAmountPerHelp,
                    help.metaAmountPerRequest,
                    "HelpMetaGame",
                    help.maxMetaRequestPerDay,
                    help.metaRequestMessageLifetimeHours};
        }
        default:
            return {};
    }
}
