#include "game/combat/RaidRules.h"

#include "analytics/AnalyticsHelper.h"
#include "analytics/PushNotificationService.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "engine/device/Random.h"
#include "model/MetaGameService.h"
#include "model/PetService.h"
#include "model/PlayerCache.h"
#include "model/PlayerService.h"
#include "model/Turns.h"
#include "model/board/MergeItemService.h"
#include "schema/friends.h"
#include "schema/items.h"
#include "schema/pets.h"
#include "schema/progress.h"

std::vector<int> RaidRules::DrawLosingPicks(int picks, int finds, bool lastOneWins) {
    std::vector<int> losing(static_cast<size_t>(std::max(lastOneWins ? picks - 1 : picks, 0)));
    for (size_t i = 0; i < losing.size(); ++i) losing[i] = static_cast<int>(i);
    const size_t misses = static_cast<size_t>(std::max(picks - finds, 0));
    while (losing.size() > misses) losing.erase(losing.begin() + Random::Below(static_cast<int>(losing.size())));
    return losing;
}

int64_t RaidRules::CoinsWonByPets(const RespRaidPlayer& raid, const GameConfig& config) {
    int64_t total = 0, byPets = 0;
    for (const CurrencyAmount& won : raid.currenciesWon) total += won.amount;
    for (const PetTO& pet : raid.usedPets) {
        const auto* raider = dynamic_cast<const RaidPetTemplate*>(config.GetPetById(pet.petId));
        const PetLevelMatrix* level = config.GetPetLevelMatrix(pet.petId, pet.level);
        if (!raider || !level) continue;
        const int64_t percent = PetService::GetCurrentLevelStat(raider->percentageIncreaseToRaidRewards, *level);
        byPets += total - total * 100 / (percent + 100);
    }
    return byPets;
}

CurrencyList RaidRules::Winnings(const RespRaidPlayer& raid) {
    CurrencyList bonus;
    if (raid.bonusReward) bonus.Add(raid.bonusReward->Clone());
    return PlayerCurrencyService::CombineCurrencyLists(raid.currenciesWon, bonus);
}

void RaidRules::Credit(GlobalContext& context, const RespRaidPlayer& raid, const PlayerLandInfoTO* target) {
    constexpr const char* kChannel = "Steal";
    PlayerTO& player = *context.player;
    const AnalyticsHelper* analytics = context.analyticsHelper.get();
    NoteRaid(player);
    context.mergeItemService->CreateMergeItemCrates(raid.rewardCrates);
    MetaGameService::UpdateMetaGameProgressives(raid.progressiveMetaGameRewards, player, context.Config(),
                                                context.serverTime->NowMs());
    context.playerCurrencyService->TopUpCurrency(*player.coreInfo, Winnings(raid));
    if (analytics) analytics->LogGainCurrency(kChannel, raid.currenciesWon);
    if (raid.bonusReward) {
        CurrencyList bonus;
        bonus.Add(raid.bonusReward->Clone());
        if (analytics) analytics->LogGainCurrency(kChannel, bonus);
    }
    if (!raid.chestWon.empty()) PlayerService::AddChests(*player.gameData, raid.chestWon);
    if (raid.nextRandomPlayer) {
        player.social->targetPlayerForRaid = raid.nextRandomPlayer->Clone();
        context.playerCache->CachePlayerData(player.social->targetPlayerForRaid);
    }
    context.petService->UpdatePets(player, raid.usedPets);
    if (raid.sendPushNotification && target && target->playerInfo) {
        context.pushNotificationService->SendStealNotification(*target->playerInfo);
    }
}
