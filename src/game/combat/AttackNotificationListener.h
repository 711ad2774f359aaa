// Somebody has attacked the player. Nothing shows it yet.
#pragma once

#include "net/NotificationRepository.h"

class GlobalContext;

class AttackNotificationListener final : public NotificationListener {
public:
    explicit AttackNotificationListener(GlobalContext&) {}
    void OnNotificationReceived(const ReceivedNotification&) override {}
};
