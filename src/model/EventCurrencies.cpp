// The currencies of events, and what else they give.
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "schema/config.h"
#include "schema/currency.h"

static bool Uses(const MetaGameTemplate& event, const CurrencyList& currencies) {
    const auto behaviour = MetaGame::Of(event);
    const ITournamentMetaGame* tournament = behaviour->AsTournament();
    const std::string_view own = behaviour->GetAssociatedCurrencyID();
    const std::string_view points = tournament ? tournament->GetTournamentCurrencyID() : std::string_view();
    return std::ranges::any_of(currencies, [&](const CurrencyAmount& currency) {
        const std::string_view id = currency.currencyTemplateId;
        return !id.empty() && (id == own || id == points);
    });
}
bool MetaGameService::AnyInProgressMetaGamesWithCurrencyIds(const CurrencyList& currencies, const PlayerTO& player,
                                                            const GameConfig& config, int64_t nowMs) {
    if (player.coreInfo->timeStartMetaGames < 1) return false;
    return std::ranges::any_of(config.metaGames, [&](const MetaGameTemplate& event) {
        return Uses(event, currencies) && IsInProgress(player, config, event, nowMs);
    });
}
bool MetaGameService::IsCurrencyMetaGameCurrency(const CurrencyList& currencies, const GameConfig& config) {
    return std::ranges::any_of(config.metaGames,
                               [&](const MetaGameTemplate& event) { return Uses(event, currencies); });
}
bool MetaGameService::IsPlayerInLeaderboard(const PlayerCoreTO& core, const ITournamentMetaGame& tournament) {
    return AmountOf(core, tournament.GetTournamentCurrencyID()) >=
           std::max(tournament.GetMinCurrencyToJoinLeaderboard(), 1);
}

void MetaGameService::UpdateMergeItemRewardsForUpgradingLand(const MoveLandIdleMetaGameTemplate& event,
                                                             PlayerTO& player, bool forFinishingLand) {
    auto& rewarded = player.gameData->rewardedItems;
    for (const MergeItemAmount& reward :
         forFinishingLand ? event.itemRewardsForFinishingLand : event.itemRewardsForUpgradingBuilding) {
        rewarded.Ensure(reward.groupIdAndLevel, &MergeItemAmount::groupIdAndLevel).amount += reward.amount;
    }
}
const SpecialLandMetaGameTemplate* MetaGameService::GetSpecialLandMetaGameTemplateWithId(const GameConfig& config,
                                                                                         std::string_view eventId) {
    return dynamic_cast<const SpecialLandMetaGameTemplate*>(config.GetMetaGameById(eventId));
}
