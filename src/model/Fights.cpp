#include "model/Fights.h"

#include "engine/core/Milliseconds.h"
#include "model/CurrencyHelper.h"
#include "model/News.h"
#include "model/PetRules.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerProfileService.h"
#include "model/PlayerService.h"
#include "schema/combat.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "schema/lands.h"
#include "schema/model_types.h"
#include "schema/profiles.h"

namespace {

bool DoesCount(const AttackNotificationTO& attack, const RecordNow& record) {
    if (attack.attackedByFriend || attack.attackInRevenge) return true;
    const auto& times = record.player.social->recentAttackedTimes;
    const auto& limits = record.config.root->attackConfig->attackLimits;
    return std::ranges::none_of(limits, [&](const AttackLimit& limit) {
        const int64_t since = attack.time - limit.timeLimitMins * MinuteMS;
        return std::ranges::count_if(times, [&](int64_t time) { return time > since; }) >= limit.maxAttacksInTimeLimit;
    });
}

// Destroys the building that was meant, or else the first that stands and is whole.
std::string DestroyBuilding(int featureIndex, const RecordNow& record) {
    LandProgressTO& progress = *record.player.coreInfo->landProgress;
    const LandTemplate* land = record.config.GetLandById(progress.landNumber);
    if (!land || PlayerService::IsLandCompleted(land->order, progress, record.config)) return {};
    const auto progressOf = [&](const LandFeatureTemplate& feature) {
        LandFeatureProgressTO* built = PlayerProfileService::GetLandFeatureProgress(progress, feature.featureOrder);
        return built && built->levelNumber >= 0 ? built : nullptr;
    };
    const size_t meant = static_cast<size_t>(std::max(featureIndex, 0));
    const LandFeatureTemplate* hit = meant < land->landFeatures.size() ? &land->landFeatures[meant] : nullptr;
    if (!hit || !progressOf(*hit)) {
        const auto isWhole = [&](const LandFeatureTemplate& feature) {
            const LandFeatureProgressTO* built = progressOf(feature);
            return built && !built->destroyed;
        };
        const auto first = std::ranges::find_if(land->landFeatures, isWhole);
        hit = first == land->landFeatures.end() ? nullptr : &*first;
    }
    if (!hit) return {};
    progressOf(*hit)->destroyed = true;
    return hit->id.str();
}

// In a raid: also a pet that is no longer on duty.
bool HasPetHelped(std::string_view petId, const RecordNow& record) {
    if (!PetRules::DoesPetHaveEnoughManaAfterRefresh(petId, record.player, record.config, record.nowMs)) return false;
    Shared<PetTO> pet = PetRules::GetPlayerPet(petId, record.player);
    return PetRules::UpdatePetStatsAfterAction(*pet, record.config);
}

}  // namespace

Fights::Suffered Fights::SufferAttack(const NotificationTO& notification, const RecordNow& record) {
    const AttackNotificationTO& attack = *notification.attackNotificationTO;
    Suffered suffered;
    if (!DoesCount(attack, record)) return suffered;
    PlayerTO& player = record.player;
    PlayerCoreTO& core = *player.coreInfo;
    suffered.news = MakeNews(EventType::Attack, notification.notificationId, attack.attackerPlayerInfo, attack.time);
    EventInfo& news = *suffered.news;
    news.playerInfo.Ensure();

    const auto defend = [&](const protobuf::Str& petId) {
        const bool helps = LetPetHelp(petId, record);
        if (helps) suffered.helpers.emplace_back(petId);
        return helps;
    };
    for (const protobuf::Str& petId : attack.usedSuccessfulPets) {
        if (defend(petId)) news.usedSuccessfulPets.push_back(petId);
    }
    for (const protobuf::Str& petId : attack.usedFailedPets) defend(petId);

    suffered.isShielded = core.landProgress->IsLandUpgraded() && PlayerCurrencyService().UseShield(core);
    if (suffered.isShielded) {
        news.currencyId = CurrencyHelper::CurrencyTemplateId(CurrencyType::Shields);
        news.amount = 1;
    } else if (news.usedSuccessfulPets.empty()) {
        suffered.destroyedFeatureId = DestroyBuilding(attack.destroyedFeatureIndex, record);
        // If nothing was destroyed, the news read as if a shield had held.
        const bool isHit = !suffered.destroyedFeatureId.empty();
        news.currencyId = CurrencyHelper::CurrencyTemplateId(isHit ? CurrencyType::Standard : CurrencyType::Shields);
    }
    PlayerSocialDataTO& social = *player.social;
    social.recentEvents.Add(suffered.news);
    social.revengePlayers.Add(attack.attackerPlayerInfo->Clone());
    social.recentAttackedTimes.push_back(attack.time);
    KeepLatest(social.revengePlayers.elements);
    KeepLatest(social.recentAttackedTimes);
    KeepLatestNews(player);
    return suffered;
}

// A player who has spent some of the currencies since loses what is left.
Fights::Suffered Fights::SufferRaid(const NotificationTO& notification, const RecordNow& record) {
    const RaidNotificationTO& raid = *notification.raidNotificationTO;
    PlayerCoreTO& core = *record.player.coreInfo;
    Suffered suffered;
    for (const protobuf::Str& petId : raid.usedPets) {
        if (HasPetHelped(petId, record)) suffered.helpers.emplace_back(petId);
    }
    for (const CurrencyAmount& lost : raid.lostCurrencies) {
        CurrencyAmount* balance = core.currencies.Find(lost.currencyTemplateId);
        if (balance) balance->amount -= std::min<int64_t>(balance->amount, lost.amount);
    }
    suffered.news = MakeNews(EventType::Raid, notification.notificationId, raid.attackerPlayerInfo, raid.time);
    suffered.news->playerInfo.Ensure();
    if (!raid.lostCurrencies.empty()) {
        suffered.news->amount = raid.lostCurrencies[0].amount;
        suffered.news->currencyId = raid.lostCurrencies[0].currencyTemplateId;
    }
    record.player.social->recentEvents.Add(suffered.news);
    KeepLatestNews(record.player);
    return suffered;
}
