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
            return {.reward = rewards.currencyGainOnSendCard.get(),
                    .xp = rewards.tribeXpGainedOnSendCard,
                    .atOnce = 1,
                    .wanted = 1,
                    .channel = "DonateCard",
                    .perDay = rules.maxCardRequestPerDay,
                    .lifetimeHours = rules.cardRequestMessageLifetimeHours};
        case TribeChatType::LottoRequest:
            return {.reward = rewards.currencyGainOnHelpLotto.get(),
                    .xp = rewards.tribeXpGainedOnHelpLotto,
                    .atOnce = rules.lottoAmountPerHelp,
                    .wanted = rules.lottoAmountPerRequest,
                    .channel = "HelpLotto",
                    .perDay = rules.maxLottoRequestPerDay,
                    .lifetimeHours = rules.lottoRequestMessageLifetimeHours,
                    .kinds = &rules.lottoRequestCurrencyTypes,
                    .rarest = rules.maxLottoRarityCanRequest};
        case TribeChatType::ChristmasRequest:
            return {.reward = rewards.currencyGainOnHelpChristmas.get(),
                    .xp = rewards.tribeXpGainedOnHelpChristmas,
                    .atOnce = rules.christmasAmountPerHelp,
                    .wanted = rules.christmasAmountPerRequest,
                    .channel = "HelpChristmas",
                    .perDay = rules.maxChristmasRequestPerDay,
                    .lifetimeHours = rules.christmasRequestMessageLifetimeHours,
                    .kinds = &rules.christmasRequestCurrencyTypes,
                    .rarest = rules.maxChristmasRarityCanRequest};
        case TribeChatType::JigsawRequest:
            return {.reward = rewards.currencyGainOnHelpJigsaw.get(),
                    .xp = rewards.tribeXpGainedOnHelpJigsaw,
                    .atOnce = rules.jigsawAmountPerHelp,
                    .wanted = rules.jigsawAmountPerRequest,
                    .channel = "HelpJigsaw",
                    .perDay = rules.maxJigsawRequestPerDay,
                    .lifetimeHours = rules.jigsawRequestMessageLifetimeHours,
                    .kinds = &rules.jigsawRequestCurrencyTypes,
                    .rarest = rules.maxJigsawRarityCanRequest};
        case TribeChatType::MetaRequest: {
            const MetaGameTemplate* event = config.GetMetaGameById(request.helpMetaId);
            if (!event) return {};
            const TribeHelpForMetaGameConfig& help = *event->tribeHelpForMetaGameConfig;
            return {.reward = help.currencyGainOnHelpMeta.get(),
                    .xp = help.tribeXpGainedOnHelpMeta,
                    .atOnce = help.metaAmountPerHelp,
                    .wanted = help.metaAmountPerRequest,
                    .channel = "HelpMetaGame",
                    .perDay = help.maxMetaRequestPerDay,
                    .lifetimeHours = help.metaRequestMessageLifetimeHours,
                    .kinds = &help.metaRequestCurrencyTypes,
                    .rarest = help.maxMetaRarityCanRequest};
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
    // By the schedule only: whoever helps may not have reached the event's land yet.
    return std::ranges::none_of(config.metaGames, [&](const MetaGameTemplate& event) {
        const bool isMeant =
            kind ? &event.GetClass() == kind : type == TribeChatType::MetaRequest && event.id == request.helpMetaId;
        return isMeant && ScheduleHelper::IsInProgress(event.schedule, nowMs);
    });
}
