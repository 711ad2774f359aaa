#include "game/combat/FightNotifications.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GameLogger.h"
#include "app/LocalisationRepository.h"
#include "app/PlayerCache.h"
#include "app/Pools.h"
#include "config/GameConfig.h"
#include "engine/core/Contains.h"
#include "game/lands/LandView.h"
#include "game/lands/LandViewPage.h"
#include "game/pets/PetService.h"
#include "model/CurrencyHelper.h"
#include "model/Fights.h"
#include "model/PlayerCurrencyService.h"
#include "net/AuditChange.h"
#include "net/Enact.h"
#include "schema/board_audits.h"
#include "schema/currency_types.h"
#include "schema/pets.h"
#include "schema/profiles.h"
#include "schema/progress.h"
#include "social/base/PromptNews.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

// Sent in any case, since the server waits for it. Pets that have helped may have learnt enough for the next level.
template <class Change>
void Acknowledge(GlobalContext& context, const ReceivedNotification& notification, const Fights::Suffered& suffered) {
    const auto change = std::make_shared<Change>();
    change->audit.notificationId = notification.notificationId;
    context.gameRpcService->QueueAuditChange(change);
    for (const std::string& petId : suffered.helpers) context.petService->TryLevelUpPet(petId);
}

LandViewPage* LandPage(const GlobalContext& context) {  // null: there is no screen
    const MainDialog* main = context.rootUI->GetMainDialog();
    return main ? main->GetPage<LandViewPage>() : nullptr;
}

// ---- Attacks

void LogPets(const AttackNotificationTO& attack, const Fights::Suffered& suffered) {
    for (const auto& petId : attack.attackersSuccessfulPets) GameLogger::Log(petId + " helped in the attack.");
    for (const std::string& petId : suffered.helpers) {
        const bool hasBlocked = Contains(attack.usedSuccessfulPets, petId);
        GameLogger::Log(petId + (hasBlocked ? " blocked an attack." : " failed to block an attack."));
    }
}

Routine BlowUp(Ref<Object> effect) {
    constexpr double kLongestLife = 2;
    co_await Wait{kLongestLife};
    if (effect) effect->Destroy();
}

void ShowHit(const GlobalContext& context, LandViewPage& page, const std::string& landFeatureId) {
    page.ReceiveAttack(landFeatureId);
    // Beside the land's page its splinters would fly in from the screen's edge.
    const bool isSeen = context.rootUI->GetMainDialog()->GetCurrentPage() == &page && !page.IsUnderMap();
    const LandView* land = isSeen && page.object->IsActiveInTree() ? page.View() : nullptr;
    const Object* impact = context.prefabPool->LoadPrefab("UI/AttackingPlayers/Impact");
    if (!land || !impact) return;
    Object& effect = *Instantiate(*impact, page.object);
    effect.SetWorldPosition(land->GetLandFeaturePosition(landFeatureId).Center());
    context.coroutineRepository->StartRoutine(BlowUp(&effect));
}

// ---- Raids

void LogHelp(const GlobalContext& context, const std::string& petId, const RaidNotificationTO& raid) {
    const GameConfig& config = context.Config();
    const auto* guard = dynamic_cast<const RaidProtectionPetTemplate*>(config.GetPetById(petId));
    const PetLevelMatrix* level =
        config.GetPetLevelMatrix(petId, PetService::GetPlayerPet(petId, *context.player)->level);
    if (!guard || !level || raid.lostCurrencies.empty()) return;
    const int64_t percent = PetService::GetCurrentLevelStat(guard->percentageDecreaseOfRaidLosses, *level);
    if (percent >= 100) return;  // the loss does not tell what there was to lose
    const int64_t lost = raid.lostCurrencies[0].amount, saved = lost * 100 / (100 - percent) - lost;
    GameLogger::Log(petId, "protected against a raid and saved you", CurrencyHelper::FormatCurrencyAmount(saved),
                    context.localisation->GetCurrencyName(CurrencyType::Standard, saved));
}

}  // namespace

void AttackNotificationListener::OnNotificationReceived(const ReceivedNotification& notification) {
    const AttackNotificationTO& attack = *notification.attackNotificationTO;
    const std::string attackerId = attack.attackerPlayerInfo->playerId.str();
    if (attack.attackedByFriend && !globalContext.playerCache->IsFacebookFriend(attackerId)) {
        globalContext.LogOnLoggly("AttackNotification",
                                  "Potential abuse. Friendly attack by " + attackerId + " that is not friends with me");
    }
    const Fights::Suffered suffered = Fights::SufferAttack(notification, PlayersRecord(globalContext));
    Acknowledge<ProcessAttackAuditChange>(globalContext, notification, suffered);
    if (!suffered.news) return;
    LogPets(attack, suffered);
    if (suffered.isShielded) {
        globalContext.analyticsHelper->LogSpendCurrency(
            "BeAttacked", ListOf(suffered.news->currencyId, suffered.news->amount), "UseShield");
    }
    AnalyticsHelper::LogAttackedOrRaidedStatic(
        globalContext,
        {.attackerId = attackerId, .timeMs = attack.time, .isAttack = true, .isBlocked = suffered.isShielded});
    PromptNews(globalContext, *suffered.news);
    LandViewPage* land = LandPage(globalContext);
    if (land && !suffered.destroyedFeatureId.empty()) ShowHit(globalContext, *land, suffered.destroyedFeatureId);
}

void RaidNotificationListener::OnNotificationReceived(const ReceivedNotification& notification) {
    const RaidNotificationTO& raid = *notification.raidNotificationTO;
    const Fights::Suffered suffered = Fights::SufferRaid(notification, PlayersRecord(globalContext));
    for (const std::string& petId : suffered.helpers) LogHelp(globalContext, petId, raid);
    for (const protobuf::Str& petId : raid.attackersSuccessfulPets) {
        GameLogger::Log(petId + " was used in the raid.");
    }
    Acknowledge<ProcessRaidAuditChange>(globalContext, notification, suffered);
    globalContext.analyticsHelper->LogSpendCurrency("BeStolen", raid.lostCurrencies);
    AnalyticsHelper::LogAttackedOrRaidedStatic(
        globalContext,
        {.attackerId = raid.attackerPlayerInfo->playerId.str(), .timeMs = raid.time, .lost = &raid.lostCurrencies});
    PromptNews(globalContext, *suffered.news);
    if (LandViewPage* land = LandPage(globalContext)) land->ReceiveRaid();
}
