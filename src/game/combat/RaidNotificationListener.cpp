#include "game/combat/RaidNotificationListener.h"

#include "analytics/AnalyticsHelper.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "engine/device/Log.h"
#include "game/lands/LandViewPage.h"
#include "model/CurrencyHelper.h"
#include "model/Enact.h"
#include "model/Fights.h"
#include "model/PetService.h"
#include "model/PlayerCurrencyService.h"
#include "net/AuditChange.h"
#include "net/GameRpcService.h"
#include "schema/board_audits.h"
#include "schema/currency_types.h"
#include "schema/friends.h"
#include "schema/pets.h"
#include "schema/profiles.h"
#include "schema/progress.h"
#include "social/NewsPrompt.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

void RaidNotificationListener::OnNotificationReceived(const ReceivedNotification& notification) {
    const RaidNotificationTO& raid = *notification.raidNotificationTO;
    const Fights::Suffered suffered = Fights::SufferRaid(notification, PlayersRecord(globalContext));
    const auto change = std::make_shared<ProcessRaidAuditChange>();
    change->audit.notificationId = notification.notificationId;
    globalContext.gameRpcService->QueueAuditChange(change);
    for (const std::string& petId : suffered.helpers) {
        LogHelp(petId, raid);
        globalContext.petService->TryLevelUpPet(petId);
    }
    for (const protobuf::Str& petId : raid.attackersSuccessfulPets) {
        Log::Write(Log::Info, petId.str() + " was used in the raid.");
    }
    const AnalyticsHelper* analytics = globalContext.analyticsHelper.get();
    if (analytics) analytics->LogSpendCurrency("BeStolen", raid.lostCurrencies);
    const ReportedDefence defence{.attackerId = std::as_const(*suffered.news).playerInfo->playerId.str(),
                                  .timeMs = raid.time,
                                  .lost = &raid.lostCurrencies};
    AnalyticsHelper::LogAttackedOrRaidedStatic(globalContext, defence);
    ShowRaid(*suffered.news);
}

void RaidNotificationListener::LogHelp(const std::string& petId, const RaidNotificationTO& raid) const {
    const GameConfig& config = globalContext.Config();
    const Shared<PetTO> pet = PetService::GetPlayerPet(petId, *globalContext.player);
    const PetLevelMatrix* level = config.GetPetLevelMatrix(petId, pet->level);
    const auto* guard = dynamic_cast<const RaidProtectionPetTemplate*>(config.GetPetById(petId));
    if (!guard || !level || raid.lostCurrencies.empty()) return;
    const int64_t percent = PetService::GetCurrentLevelStat(guard->percentageDecreaseOfRaidLosses, *level);
    if (percent >= 100) return;  // nobody knows what there was to lose
    const int64_t lost = raid.lostCurrencies[0].amount, saved = lost * 100 / (100 - percent) - lost;
    Log::Write(Log::Info, petId + " protected against a raid and saved you " +
                              CurrencyHelper::FormatCurrencyAmount(saved) + " " +
                              globalContext.localisation->GetCurrencyName(CurrencyType::Standard, saved));
}

void RaidNotificationListener::ShowRaid(const EventInfo& news) const {
    RootUI* rootUI = globalContext.rootUI.get();
    if (!rootUI) return;
    if (MainDialog* main = rootUI->GetMainDialog()) {
        PromptNews(globalContext, news);
        if (auto* page = main->GetPage<LandViewPage>()) page->ReceiveRaid();
    }
}
