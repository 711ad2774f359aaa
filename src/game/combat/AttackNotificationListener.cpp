#include "game/combat/AttackNotificationListener.h"

#include "analytics/AnalyticsHelper.h"
#include "app/CoroutineRepository.h"
#include "app/GameLogger.h"
#include "app/GlobalContext.h"
#include "app/Pools.h"
#include "config/GameConfig.h"
#include "game/lands/LandView.h"
#include "game/lands/LandViewPage.h"
#include "model/CurrencyHelper.h"
#include "model/PetService.h"
#include "model/PlayerCache.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerProfileService.h"
#include "model/PlayerService.h"
#include "net/AuditChange.h"
#include "net/GameRpcService.h"
#include "schema/board_audits.h"
#include "schema/combat.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "schema/lands.h"
#include "schema/model_types.h"
#include "schema/pets.h"
#include "schema/profiles.h"
#include "schema/progress.h"
#include "social/NewsPrompt.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

void AttackNotificationListener::OnNotificationReceived(const ReceivedNotification& notification) {
    if (ShouldProcessNotification(*notification.attackNotificationTO)) Suffer(notification);
    const auto change = std::make_shared<ProcessAttackAuditChange>();  // in any case: the server waits for it
    change->audit.notificationId = notification.notificationId;
    globalContext.gameRpcService->QueueAuditChange(change);
}

// Strangers may attack only so often.
bool AttackNotificationListener::ShouldProcessNotification(const AttackNotificationTO& attack) const {
    constexpr int64_t kMsPerMinute = 60'000;
    const std::string attackerId = attack.attackerPlayerInfo->playerId.str();
    if (attack.attackedByFriend && !globalContext.playerCache->IsFacebookFriend(attackerId)) {
        globalContext.LogOnLoggly("AttackNotification",
                                  "Potential abuse. Friendly attack by " + attackerId + " that is not friends with me");
    }
    if (attack.attackedByFriend || attack.attackInRevenge) return true;
    const auto& times = globalContext.player->social->recentAttackedTimes;
    const auto& limits = globalContext.Config().root->attackConfig->attackLimits;
    return std::none_of(limits.begin(), limits.end(), [&](const AttackLimit& limit) {
        const int64_t since = attack.time - limit.timeLimitMins * kMsPerMinute;
        const auto recent = std::count_if(times.begin(), times.end(), [&](int64_t time) { return time > since; });
        return recent >= limit.maxAttacksInTimeLimit;
    });
}

void AttackNotificationListener::Suffer(const ReceivedNotification& notification) {
    const AttackNotificationTO& attack = *notification.attackNotificationTO;
    PlayerTO& player = *globalContext.player;
    const LandProgressTO& land = *std::as_const(*player.coreInfo).landProgress;
    auto news = protobuf::Make<EventInfo>();
    news->playerInfo = attack.attackerPlayerInfo->Clone();
    news->eventType = EventType::Attack;
    news->time = attack.time;
    news->notificationId = notification.notificationId;
    news->usedSuccessfulPets = attack.usedSuccessfulPets;

    const bool blockedByPet = LetPetsDefend(attack);
    const int64_t shields =
        globalContext.playerCurrencyService->GetTotalAvailableCurrencyAmount(*player.coreInfo, CurrencyType::Shields);
    const bool shielded = shields > 0 && land.IsLandUpgraded();
    std::string destroyedFeatureId;
    if (shielded) {
        UseShield(*news);
    } else if (!blockedByPet) {
        news->currencyId = CurrencyHelper::CurrencyTemplateId(CurrencyType::Standard);
        const bool isSafe = PlayerService::IsLandCompleted(land.landNumber, *player.coreInfo, globalContext.Config());
        if (!isSafe) destroyedFeatureId = DestroyBuilding(attack.destroyedFeatureIndex);
    }
    player.social->revengePlayers.Add(attack.attackerPlayerInfo->Clone());
    player.social->recentAttackedTimes.push_back(attack.time);
    player.social->recentEvents.Add(news);
    const ReportedDefence defence{.attackerId = attack.attackerPlayerInfo->playerId.str(),
                                  .timeMs = attack.time,
                                  .isAttack = true,
                                  .isBlocked = shielded};
    AnalyticsHelper::LogAttackedOrRaidedStatic(globalContext, defence);
    Show(*news, destroyedFeatureId);
}

bool AttackNotificationListener::LetPetsDefend(const AttackNotificationTO& attack) const {
    PlayerTO& player = *globalContext.player;
    const PetService& pets = *globalContext.petService;
    const auto tries = [&](std::string_view petId, const char* outcome) {
        const bool canDefend = globalContext.Config().GetPetById(petId) && PetService::IsPetActive(player, petId) &&
                               pets.DoesPetHaveEnoughManaAfterRefresh(petId, player);
        if (!canDefend) return false;
        pets.UpdatePetStatsAfterAction(*PetService::GetActivePet(petId, player), true);
        GameLogger::Debug(std::string(petId) + outcome);
        return true;
    };
    for (const auto& petId : attack.attackersSuccessfulPets) GameLogger::Debug(petId.str() + " helped in the attack.");
    bool blocked = false;
    for (const auto& petId : attack.usedSuccessfulPets) blocked |= tries(petId, " blocked an attack.");
    for (const auto& petId : attack.usedFailedPets) tries(petId, " failed to block an attack.");
    return blocked;
}

void AttackNotificationListener::UseShield(EventInfo& news) const {
    news.currencyId = CurrencyHelper::CurrencyTemplateId(CurrencyType::Shields);
    news.amount = 1;
    CurrencyList used;
    used.Add(protobuf::Make<CurrencyAmount>(news.currencyId, news.amount));
    globalContext.playerCurrencyService->ConsumeCurrencies(*globalContext.player->coreInfo, used);
    globalContext.analyticsHelper->LogSpendCurrency("BeAttacked", used, "UseShield");
}

// The one that was meant, or else the first that stands and is whole.
std::string AttackNotificationListener::DestroyBuilding(int featureIndex) const {
    LandProgressTO& progress = *globalContext.player->coreInfo->landProgress;
    const LandTemplate* land = globalContext.Config().GetLandById(progress.landNumber);
    if (!land) return {};
    const auto progressOf = [&](const LandFeatureTemplate& feature) {
        LandFeatureProgressTO* built = PlayerProfileService::GetLandFeatureProgress(progress, feature.featureOrder);
        return built && built->levelNumber >= 0 ? built : nullptr;
    };
    const size_t meant = static_cast<size_t>(std::max(featureIndex, 0));
    const LandFeatureTemplate* hit = meant < land->landFeatures.size() ? &land->landFeatures[meant] : nullptr;
    if (!hit || !progressOf(*hit)) {
        hit = nullptr;
        for (const LandFeatureTemplate& feature : land->landFeatures) {
            const LandFeatureProgressTO* built = progressOf(feature);
            if (!hit && built && !built->destroyed) hit = &feature;
        }
    }
    if (!hit) return {};
    progressOf(*hit)->destroyed = true;
    return hit->id.str();
}

namespace {
Routine BlowUp(Ref<Object> effect) {
    constexpr double kLongestLife = 2;
    co_await Wait{kLongestLife};
    if (effect) effect->Destroy();
}
}  // namespace

void AttackNotificationListener::ShowHit(LandViewPage& page, const std::string& landFeatureId) const {
    page.ReceiveAttack(landFeatureId);
    const LandView* land = page.object->IsActiveInTree() ? page.View() : nullptr;
    const Object* impact = globalContext.prefabPool->LoadPrefab("UI/AttackingPlayers/Impact");
    if (!land || !impact) return;
    Object& effect = *Instantiate(*impact, page.object);
    effect.SetWorldPosition(land->GetLandFeaturePosition(landFeatureId).Center());
    globalContext.coroutineRepository->StartRoutine(BlowUp(&effect));
}

void AttackNotificationListener::Show(const EventInfo& news, const std::string& destroyedFeatureId) const {
    RootUI& rootUI = *globalContext.rootUI;
    if (MainDialog* main = rootUI.GetMainDialog()) {
        PromptNews(globalContext, news);
        LandViewPage* land = main->GetPage<LandViewPage>();
        if (land && !destroyedFeatureId.empty()) ShowHit(*land, destroyedFeatureId);
    }
}
