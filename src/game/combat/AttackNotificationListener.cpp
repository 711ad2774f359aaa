#include "game/combat/AttackNotificationListener.h"

#include "analytics/AnalyticsHelper.h"
#include "app/CoroutineRepository.h"
#include "app/GameLogger.h"
#include "app/GlobalContext.h"
#include "app/Pools.h"
#include "config/GameConfig.h"
#include "game/lands/LandView.h"
#include "game/lands/LandViewPage.h"
#include "model/Enact.h"
#include "model/PetService.h"
#include "model/PlayerCache.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerProfileService.h"
#include "model/PlayerService.h"
#include "net/AuditChange.h"
#include "net/GameRpcService.h"
#include "schema/board_audits.h"
#include "schema/pets.h"
#include "schema/profiles.h"
#include "schema/progress.h"
#include "social/NewsPrompt.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

void AttackNotificationListener::OnNotificationReceived(const ReceivedNotification& notification) {
    const AttackNotificationTO& attack = *notification.attackNotificationTO;
    const std::string attackerId = attack.attackerPlayerInfo->playerId.str();
    if (attack.attackedByFriend && !globalContext.playerCache->IsFacebookFriend(attackerId)) {
        globalContext.LogOnLoggly("AttackNotification",
                                  "Potential abuse. Friendly attack by " + attackerId + " that is not friends with me");
    }
    const Fights::Suffered suffered = Fights::SufferAttack(notification, PlayersRecord(globalContext));
    const auto change = std::make_shared<ProcessAttackAuditChange>();  // in any case: the server waits for it
    change->audit.notificationId = notification.notificationId;
    globalContext.gameRpcService->QueueAuditChange(change);
    if (!suffered.news) return;
    for (const std::string& petId : suffered.helpers) globalContext.petService->TryLevelUpPet(petId);
    Report(attack, suffered);
    Show(*suffered.news, suffered.destroyedFeatureId);
}

void AttackNotificationListener::Report(const AttackNotificationTO& attack, const Fights::Suffered& suffered) const {
    for (const auto& petId : attack.attackersSuccessfulPets) GameLogger::Debug(petId.str() + " helped in the attack.");
    for (const std::string& petId : suffered.helpers) {
        const bool hasBlocked = std::ranges::count(attack.usedSuccessfulPets, petId) > 0;
        GameLogger::Debug(petId + (hasBlocked ? " blocked an attack." : " failed to block an attack."));
    }
    if (suffered.isShielded) {
        CurrencyList used;
        used.Add(protobuf::Make<CurrencyAmount>(suffered.news->currencyId, suffered.news->amount));
        globalContext.analyticsHelper->LogSpendCurrency("BeAttacked", used, "UseShield");
    }
    const ReportedDefence defence{.attackerId = attack.attackerPlayerInfo->playerId.str(),
                                  .timeMs = attack.time,
                                  .isAttack = true,
                                  .isBlocked = suffered.isShielded};
    AnalyticsHelper::LogAttackedOrRaidedStatic(globalContext, defence);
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
