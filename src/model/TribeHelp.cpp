#include "model/TribeHelp.h"

#include "config/ScheduleHelper.h"
#include "model/MetaGameService.h"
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

// Whoever asks plays it: whoever helps may have yet to reach its land.
template <class Event>
static bool IsOver(const GameConfig& config, int64_t nowMs) {
    return std::ranges::none_of(MetaGameService::GetAllMetaGamesOfType<Event>(config), [nowMs](const Event* event) {
        return ScheduleHelper::IsInProgress(event->schedule, nowMs);
    });
}
bool IsRequestOver(const TribeChatTO& request, const GameConfig& config, int64_t nowMs) {
    if (request.expirationTime != 0 && request.expirationTime <= nowMs) return true;
    switch (request.tribeChatType) {
        case TribeChatType::CardRequest:
            return false;
        case TribeChatType::LottoRequest:
            return IsOver<FruitLottoTournamentMetaGameTemplate>(config, nowMs);
        case TribeChatType::ChristmasRequest:
            return IsOver<PlatformMetaGameTemplate>(config, nowMs);
        case TribeChatType::JigsawRequest:
            return IsOver<JigsawLottoTournamentMetaGameTemplate>(config, nowMs);
        case TribeChatType::MetaRequest: {
            const MetaGameTemplate* event = config.GetMetaGameById(request.helpMetaId);
            return !event || !ScheduleHelper::IsInProgress(event->schedule, nowMs);
        }
        default:
            return true;
    }
}
