#include "game/combat/RaidNotificationListener.h"

#include "analytics/AnalyticsHelper.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "engine/device/Log.h"
#include "game/lands/LandViewPage.h"
#include "model/CurrencyHelper.h"
#include "model/PetService.h"
#include "model/PlayerCurrencyService.h"
#include "net/AuditChange.h"
#include "net/GameRpcService.h"
#include "schema/board_audits.h"
#include "schema/friends.h"
#include "schema/model_types.h"
#include "schema/pets.h"
#include "schema/profiles.h"
#include "schema/progress.h"
#include "social/NewsPrompt.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

void RaidNotificationListener::OnNotificationReceived(const ReceivedNotification& notification) {
    const RaidNotificationTO& raid = *notification.raidNotificationTO;
    UsePets(raid);
    DeductLosses(raid);
    const auto audit = std::make_shared<ProcessRaidAuditChange>();
    audit->audit.notificationId = notification.notificationId;
    globalContext.gameRpcService->QueueAuditChange(audit);

    auto news = protobuf::Make<EventInfo>();
    news->playerInfo = raid.attackerPlayerInfo ? raid.attackerPlayerInfo->Clone() : protobuf::Make<PlayerInfoTO>();
    news->eventType = EventType::Raid;
    news->time = raid.time;
    news->notificationId = notification.notificationId;
    if (!raid.lostCurrencies.empty()) {
        news->amount = raid.lostCurrencies[0].amount;
        news->currencyId = raid.lostCurrencies[0].currencyTemplateId;
    }
    const ReportedDefence defence{.attackerId = std::as_const(*news).playerInfo->playerId.str(),
                                  .timeMs = raid.time,
                                  .lost = &raid.lostCurrencies};
    AnalyticsHelper::LogAttackedOrRaidedStatic(globalContext, defence);
    globalContext.player->social->recentEvents.Add(news);
    ShowRaid(*news);
}

void RaidNotificationListener::UsePets(const RaidNotificationTO& raid) const {
    const GameConfig& config = globalContext.Config();
    PlayerTO& player = *globalContext.player;
    for (const protobuf::Str& petId : raid.usedPets) {
        const PetTemplate* known = config.GetPetById(petId);
        Shared<PetTO> pet = PetService::GetPlayerPet(petId, player);
        if (!known || !pet || !globalContext.petService->DoesPetHaveEnoughManaAfterRefresh(petId, player)) continue;
        const PetLevelMatrix* level = config.GetPetLevelMatrix(petId, pet->level);
        globalContext.petService->UpdatePetStatsAfterAction(*pet, true);
        const auto* guard = dynamic_cast<const RaidProtectionPetTemplate*>(known);
        if (!guard || !level || raid.lostCurrencies.empty()) continue;
        const int64_t percent = PetService::GetCurrentLevelStat(guard->percentageDecreaseOfRaidLosses, *level);
        if (percent >= 100) continue;  // nobody knows what there was to lose
        const int64_t lost = raid.lostCurrencies[0].amount, saved = lost * 100 / (100 - percent) - lost;
        Log::Write(Log::Info, petId.str() + " protected against a raid and saved you " +
                                  CurrencyHelper::FormatCurrencyAmount(saved) + " " +
                                  globalContext.localisation->GetCurrencyName(CurrencyType::Standard, saved));
    }
    for (const protobuf::Str& petId : raid.attackersSuccessfulPets) {
        Log::Write(Log::Info, petId.str() + " was used in the raid.");
    }
}

// Who has spent them since loses what is left.
void RaidNotificationListener::DeductLosses(const RaidNotificationTO& raid) const {
    const PlayerCurrencyService& service = *globalContext.playerCurrencyService;
    PlayerCoreTO& core = *globalContext.player->coreInfo;
    for (const CurrencyAmount& lost : raid.lostCurrencies) {
        const int64_t balance = service.GetTotalAvailableCurrencyAmount(core, lost.currencyTemplateId);
        (void)service.ConsumeCurrency(core, lost.currencyTemplateId, std::min<int64_t>(balance, lost.amount));
    }
    const AnalyticsHelper* analytics = globalContext.analyticsHelper.get();
    if (analytics) analytics->LogSpendCurrency("BeStolen", raid.lostCurrencies);
}

void RaidNotificationListener::ShowRaid(const EventInfo& news) const {
    RootUI* rootUI = globalContext.rootUI.get();
    if (!rootUI) return;
    if (MainDialog* main = rootUI->GetMainDialog()) {
        PromptNews(globalContext, news);
        if (auto* page = main->GetPage<LandViewPage>()) page->ReceiveRaid();
    }
}
