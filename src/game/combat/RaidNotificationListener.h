// Somebody has raided the player: the coins are gone, the server hears that we know, and the news tell of it.
#pragma once

#include "app/GlobalContext.h"
#include "net/NotificationRepository.h"

class RaidNotificationListener final : public NotificationListener {
public:
    explicit RaidNotificationListener(GlobalContext& context) : globalContext(context) {}
    void OnNotificationReceived(const ReceivedNotification& notification) override;

private:
    void LogHelp(const std::string& petId, const RaidNotificationTO& raid) const;
    void ShowRaid(const EventInfo& news) const;

    GlobalContext& globalContext;
};
