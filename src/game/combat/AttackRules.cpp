#include "game/combat/AttackRules.h"

#include "analytics/AnalyticsHelper.h"
#include "analytics/PushNotificationService.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "model/MetaGameService.h"
#include "model/PetService.h"
#include "model/PlayerCache.h"
#include "model/PlayerCurrencyService.h"
#include "model/Turns.h"
#include "model/board/MergeItemService.h"
#include "schema/friends.h"
#include "schema/items.h"
#include "schema/land_progress.h"
#include "schema/lands.h"
#include "schema/pets.h"
#include "schema/progress.h"

int64_t AttackRules::AmountWon(const RespAttackPlayer& response) {
    return response.currenciesWon.empty() ? 0 : response.currenciesWon[0].amount;
}

int64_t AttackRules::CoinsWonByPets(const RespAttackPlayer& response, int64_t amount, const PlayerTO& player,
                                    const GameConfig& config) {
    int64_t byPets = 0;
    for (const PetTO& used : response.usedPets) {
        const auto* attacker = dynamic_cast<const AttackPetTemplate*>(config.GetPetById(used.petId));
        const Shared<PetTO> own = PetService::GetPlayerPet(used.petId, player);
        const PetLevelMatrix* level = own ? config.GetPetLevelMatrix(used.petId, own->level) : nullptr;
        if (!attacker || !level) continue;
        const int64_t percent = PetService::GetCurrentLevelStat(attacker->percentageIncreaseToAttackRewards, *level);
        byPets += amount - amount * 100 / (percent + 100);
    }
    return byPets;
}

bool AttackRules::WasBlockedByPet(const RespAttackPlayer& response, const GameConfig& config) {
    if (!response.attackBlockedByShield) return false;
    return std::any_of(response.targetsSuccessfulPets.begin(), response.targetsSuccessfulPets.end(),
                       [&](std::string_view petId) {
                           return dynamic_cast<const BlockAttackPetTemplate*>(config.GetPetById(petId)) != nullptr;
                       });
}

namespace {

// The screen goes on showing that land.
void MarkDestroyed(AttackRules::Attack attack, const GameConfig& config) {
    LandProgressTO& progress = *attack.target->landProgress;
    const LandTemplate* land = config.GetLandById(progress.landNumber);
    if (!land) return;
    for (const LandFeatureTemplate& feature : land->landFeatures) {
        if (feature.id != attack.landFeatureId) continue;
        progress.GetOrCreateLandFeatureProgress(feature.featureOrder).destroyed = true;
    }
}

ReportedFight::Target KindOfTarget(const AttackRules::Attack& attack, const PlayerCache& players, bool wasRevenge) {
    if (attack.isRevengeDirectly) return ReportedFight::Revenge;
    if (players.IsFacebookFriend(attack.target->playerInfo->playerId.str())) return ReportedFight::Friend;
    return wasRevenge ? ReportedFight::Revenge : ReportedFight::Random;
}

}  // namespace

void AttackRules::Credit(GlobalContext& context, const RespAttackPlayer& response, const Attack& attack) {
    PlayerTO& player = *context.player;
    PlayerSocialDataTO& social = *player.social;
    NoteAttack(player);
    for (const TournamentInfo& tournament : response.newTournamentInfo)
        social.tournamentInfo.Put(tournament.id, tournament.Clone());
    context.mergeItemService->CreateMergeItemCrates(response.rewardCrates);
    context.playerCurrencyService->TopUpCurrency(*player.coreInfo, response.currenciesWon);
    context.playerCurrencyService->ConsumeCurrencies(*player.coreInfo, response.currenciesLost);
    MetaGameService::UpdateMetaGameProgressives(response.progressiveMetaGameRewards, player, context.Config(),
                                                context.serverTime->NowMs());
    context.petService->UpdatePets(player, response.usedPets);
    if (response.nextRandomPlayer) {
        social.targetPlayer = response.nextRandomPlayer->Clone();
        context.playerCache->CachePlayerData(social.targetPlayer);
    }
    if (!response.attackBlockedByShield) MarkDestroyed(attack, context.Config());
    if (response.sendPushNotification && attack.isLast) {
        context.pushNotificationService->SendAttackNotification(*attack.target->playerInfo);
    }
    const bool wasRevenge = SettleScore(player, attack.target->playerInfo->playerId);

    const AnalyticsHelper& analytics = *context.analyticsHelper;
    analytics.LogGainCurrency("Attack", response.currenciesWon);
    const ReportedFight fight{.target = KindOfTarget(attack, *context.playerCache, wasRevenge),
                              .isAttack = true,
                              .isBlocked = response.attackBlockedByShield};
    analytics.LogAttackOrRaid(fight, response.currenciesWon);
}
