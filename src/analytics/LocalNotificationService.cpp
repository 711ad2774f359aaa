#include "analytics/LocalNotificationService.h"

#include "app/DeviceRecords.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/core/DateUtils.h"
#include "engine/device/Time.h"
#include "engine/template/Fields.h"
#include "schema/config.h"
#include "schema/config_types.h"
#include "schema/device_files.h"
#include "schema/model_types.h"
#include "schema/reminders.h"
#include "services/OutsideServices.h"

UI_TEMPLATE(LocalNotificationService)

void LocalNotificationService::Init(GlobalContext& context) {
    globalContext = &context;
    context.outsideServices->localNotifications->RegisterChannel("general_channel_id", "General Channel",
                                                                 "Android notifications");
}

void LocalNotificationService::ProcessNotifications() {
    constexpr auto kType = tallowbay::gameconfig::NotificationType::Standard;
    const std::string type = protobuf::NameOf(kType);
    globalContext->outsideServices->localNotifications->CancelAll();
    std::string latestId;
    const Shared<PlayerGameDataTO> gameData = globalContext->player ? globalContext->player->gameData : nullptr;
    const bool isWanted = !gameData || !gameData->playerSettings || gameData->playerSettings->generalNotifications;
    if (const NotificationSchedule* schedule = globalContext->Config().notificationSchedules.Find(type);
        schedule && isWanted) {
        for (int32_t i = 1; i <= schedule->numberOfNotificationsToQueueAtOnce; ++i) {
            latestId = ScheduleNotification(type, schedule->minutesBetweenNotifications * i);
        }
    }
    LocalNotificationTO record;
    SentNotifications& sent = record.sentNotificationsByType.Ensure(kType, &SentNotifications::notificationType);
    if (!latestId.empty()) sent.notificationIds.emplace_back(latestId);
    DeviceRecords::Write("notification.bytes", record, "the reminders");
}

std::string LocalNotificationService::ScheduleNotification(const std::string& type, int32_t minutesAway) {
    const LocalisationRepository& texts = *globalContext->localisation;
    const int64_t delayMs = DateUtils::MinutesToMillis(minutesAway);
    const std::optional<int> id = globalContext->outsideServices->localNotifications->Schedule(
        {.title = texts.GetTranslation("NotificationTitle_" + type),
         .text = texts.GetTranslation("NotificationMessage_" + type),
         .fireTimeMs = Time::DeviceUtcMs() + delayMs,
         .repeatSeconds = delayMs / 1000});
    if (id) return std::to_string(*id);
    globalContext->LogOnLoggly("LocalNotification", "Failed to send android local notification: refused");
    return {};
}
