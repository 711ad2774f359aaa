#include "game/combat/FightActions.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/PlayerCache.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "engine/core/Milliseconds.h"
#include "engine/device/Random.h"
#include "game/board/items/MergeItemService.h"
#include "game/pets/PetService.h"
#include "model/MetaGameService.h"
#include "model/PlayerService.h"
#include "model/Turns.h"
#include "net/AuditChange.h"
#include "net/AuditedCurrencies.h"
#include "net/Enact.h"
#include "schema/board_audits.h"
#include "schema/combat.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/items.h"
#include "schema/land_progress.h"
#include "schema/lands.h"
#include "schema/model_types.h"
#include "schema/pets.h"
#include "schema/profiles.h"
#include "schema/progress.h"
#include "social/base/PushNotificationService.h"

namespace {

// The part of `amount` that pets of that kind have added by their skill.
template <class Kind>
int64_t AddedByPets(const protobuf::MessageList<PetTO>& usedPets, int32_t Kind::*percentage, int64_t amount,
                    const GameConfig& config) {
    int64_t added = 0;
    for (const PetTO& used : usedPets) {
        const auto* pet = dynamic_cast<const Kind*>(config.GetPetById(used.petId));
        const PetLevelMatrix* level = config.GetPetLevelMatrix(used.petId, used.level);
        if (!pet || !level) continue;
        added += amount - amount * 100 / (PetService::GetCurrentLevelStat(pet->*percentage, *level) + 100);
    }
    return added;
}

// Credits what either kind of fight brings besides coins, and notes whom the next one meets.
template <class Answer>
void CreditOthers(GlobalContext& context, const Answer& answer, Shared<PlayerLandInfoTO>& nextTarget) {
    context.mergeItemService->CreateMergeItemCrates(answer.rewardCrates);
    MetaGameService::UpdateMetaGameProgressives(answer.progressiveMetaGameRewards, *context.player, context.Config(),
                                                context.serverTime->NowMs());
    context.petService->UpdatePets(*context.player, answer.usedPets);
    if (!answer.nextRandomPlayer) return;
    nextTarget = answer.nextRandomPlayer->Clone();
    context.playerCache->CachePlayerData(nextTarget);
}

// The target's land is changed here, too: the screen goes on showing it.
void MarkDestroyed(AttackActions::Attack attack, const GameConfig& config) {
    LandProgressTO& progress = *attack.target->landProgress;
    const LandTemplate* land = config.GetLandById(progress.landNumber);
    if (!land) return;
    for (const LandFeatureTemplate& feature : land->landFeatures) {
        if (feature.id != attack.landFeatureId) continue;
        progress.GetOrCreateLandFeatureProgress(feature.featureOrder).destroyed = true;
    }
}

ReportedFight::Target KindOfTarget(const AttackActions::Attack& attack, const PlayerCache& players, bool wasRevenge) {
    if (attack.isRevengeDirectly) return ReportedFight::Revenge;
    if (players.IsFacebookFriend(attack.target->playerInfo->playerId)) return ReportedFight::Friend;
    return wasRevenge ? ReportedFight::Revenge : ReportedFight::Random;
}

}  // namespace

// ---- Attacks

int64_t AttackActions::AmountWon(const RespAttackPlayer& response) {
    return response.currenciesWon.empty() ? 0 : response.currenciesWon[0].amount;
}

int64_t AttackActions::CoinsWonByPets(const RespAttackPlayer& response, int64_t amount, const GameConfig& config) {
    return AddedByPets(response.usedPets, &AttackPetTemplate::percentageIncreaseToAttackRewards, amount, config);
}

void AttackActions::Credit(GlobalContext& context, const RespAttackPlayer& response, const Attack& attack) {
    PlayerTO& player = *context.player;
    PlayerSocialDataTO& social = *player.social;
    NoteAttack(player);
    for (const TournamentInfo& tournament : response.newTournamentInfo)
        social.tournamentInfo.Put(tournament.id, tournament.Clone());
    context.playerCurrencyService->TopUpCurrency(*player.coreInfo, response.currenciesWon);
    context.playerCurrencyService->ConsumeCurrencies(*player.coreInfo, response.currenciesLost);
    CreditOthers(context, response, social.targetPlayer);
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

// ---- Raids

std::vector<int> RaidActions::DrawLosingPicks(int picks, int finds, bool lastOneWins) {
    std::vector<int> losing(static_cast<size_t>(std::max(lastOneWins ? picks - 1 : picks, 0)));
    for (size_t i = 0; i < losing.size(); ++i) losing[i] = static_cast<int>(i);
    const size_t misses = static_cast<size_t>(std::max(picks - finds, 0));
    while (losing.size() > misses) losing.erase(losing.begin() + Random::Below(static_cast<int>(losing.size())));
    return losing;
}

int64_t RaidActions::CoinsWon(const RespRaidPlayer& raid) {
    int64_t total = 0;
    for (const CurrencyAmount& won : raid.currenciesWon) total += won.amount;
    return total;
}

int64_t RaidActions::CoinsWonByPets(const RespRaidPlayer& raid, const GameConfig& config) {
    return AddedByPets(raid.usedPets, &RaidPetTemplate::percentageIncreaseToRaidRewards, CoinsWon(raid), config);
}

static CurrencyList BonusOf(const RespRaidPlayer& raid) {
    return raid.bonusReward ? ListOf(*raid.bonusReward) : CurrencyList();
}

CurrencyList RaidActions::Winnings(const RespRaidPlayer& raid) {
    return PlayerCurrencyService::CombineCurrencyLists(raid.currenciesWon, BonusOf(raid));
}

void RaidActions::Credit(GlobalContext& context, const RespRaidPlayer& raid, const PlayerLandInfoTO* target) {
    PlayerTO& player = *context.player;
    NoteRaid(player);
    context.playerCurrencyService->TopUpCurrency(*player.coreInfo, Winnings(raid));
    CreditOthers(context, raid, player.social->targetPlayerForRaid);
    context.analyticsHelper->LogGainCurrency("Steal", raid.currenciesWon);
    if (raid.bonusReward) context.analyticsHelper->LogGainCurrency("Steal", BonusOf(raid));
    if (!raid.chestWon.empty()) PlayerService::AddChests(*player.gameData, raid.chestWon);
    if (raid.sendPushNotification && target && target->playerInfo) {
        context.pushNotificationService->SendStealNotification(*target->playerInfo);
    }
}

// ---- Revenge

bool RevengeActions::CanBeRevenged(const EventInfo& news, const GlobalContext& context) {
    const bool isFight = news.eventType == EventType::Attack || news.eventType == EventType::Raid;
    const int64_t end = news.time + context.Config().root->attackConfig->revengeEventLifetimeHours * HourMS;
    return isFight && news.playerInfo && !news.isRevenged && !news.notificationId.empty() &&
           context.serverTime->NowMs() < end;
}

int64_t RevengeActions::OwnedWarrants(GlobalContext& context) {
    return context.playerCurrencyService->GetTotalAvailableCurrencyAmount(*context.player->coreInfo,
                                                                          CurrencyType::RevengeWarrant);
}

bool RevengeActions::UseWarrant(GlobalContext& context, const EventInfo& news) {
    PlayerCoreTO& core = *context.player->coreInfo;
    const AuditedCurrencies currencies(core.currencies);
    const auto paid = context.playerCurrencyService->ConsumeCurrency(core, CurrencyType::RevengeWarrant, 1);
    if (paid.status != ConsumeCurrencyStatus::Success) return false;
    const auto change = std::make_shared<UseRevengeWarrantAuditChange>();
    change->audit.revengePlayerId = news.playerInfo->playerId;
    change->audit.eventNotificationId = news.notificationId;
    change->audit.eventTime = news.time;
    Enact(context, change, currencies);
    return true;
}
