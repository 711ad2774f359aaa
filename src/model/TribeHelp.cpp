#include "model/TribeHelp.h"

#include "config/ScheduleHelper.h"
#include "engine/core/Contains.h"
#include "schema/config.h"
#include "schema/currency.h"
#include "schema/event_games.h"
#include "schema/model_types.h"
#include "schema/tournaments.h"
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
                    rules.lottoRequestMessageLifetimeHours,
                    &rules.lottoRequestCurrencyTypes,
                    rules.maxLottoRarityCanRequest};
        case TribeChatType::ChristmasRequest:
            return {rewards.currencyGainOnHelpChristmas.get(),
                    rewards.tribeXpGainedOnHelpChristmas,
                    rules.christmasAmountPerHelp,
                    rules.christmasAmountPerRequest,
                    "HelpChristmas",
                    rules.maxChristmasRequestPerDay,
                    rules.christmasRequestMessageLifetimeHours,
                    &rules.christmasRequestCurrencyTypes,
                    rules.maxChristmasRarityCanRequest};
        case TribeChatType::JigsawRequest:
            return {rewards.currencyGainOnHelpJigsaw.get(),
                    rewards.tribeXpGainedOnHelpJigsaw,
                    rules.jigsawAmountPerHelp,
                    rules.jigsawAmountPerRequest,
                    "HelpJigsaw",
                    rules.maxJigsawRequestPerDay,
                    rules.jigsawRequestMessageLifetimeHours,
                    &rules.jigsawRequestCurrencyTypes,
                    rules.maxJigsawRarityCanRequest};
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
                    help.metaRequestMessageLifetimeHours,
                    &help.metaRequestCurrencyTypes,
                    help.maxMetaRarityCanRequest};
        }
        default:
            return {};
    }
}

std::vector<const CurrencyTemplate*> ItemsToAskFor(const TribeHelp& help, const GameConfig& config) {
    std::vector<const CurrencyTemplate*> items;
    for (const CurrencyTemplate& currency : config.currencies) {
        const bool isOfKind = help.kinds && Contains(*help.kinds, currency.currencyType);
        if (isOfKind && currency.rarity <= help.rarest) items.push_back(&currency);
    }
    return items;
}

bool IsRequestOver(const TribeChatTO& request, const GameConfig& config, int64_t nowMs) {
    if (request.expirationTime != 0 && request.expirationTime <= nowMs) return true;
    const TribeChatType type = request.tribeChatType;
    if (type == TribeChatType::CardRequest) return false;
    const protobuf::ClassInfo* kind = type == TribeChatType::LottoRequest ? &FruitLottoTournamentMetaGameTemplate::Info
                                      : type == TribeChatType::ChristmasRequest ? &PlatformMetaGameTemplate::Info
                                      : type == TribeChatType::JigsawRequest
                                          ? &JigsawLottoTournamentMetaGameTemplate::Info
                                          : nullptr;
    // Whoever asks plays it: whoever helps may have yet to reach its land.
    return std::ranges::none_of(config.metaGames, [&](const MetaGameTemplate& event) {
        const bool isMeant =
            kind ? &event.GetClass() == kind : type == TribeChatType::MetaRequest && event.id == request.helpMetaId;
        return isMeant && ScheduleHelper::IsInProgress(event.schedule, nowMs);
    });
}
