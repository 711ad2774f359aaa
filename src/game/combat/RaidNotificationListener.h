// Somebody has raided the player. Nothing shows it yet.
#pragma once

#include "net/NotificationRepository.h"

class GlobalContext;

class RaidNotificationListener final : public NotificationListener {
public:
    explicit RaidNotificationListener(GlobalContext&) {}
    void OnNotificationReceived(const ReceivedNotification&) override {}
};
