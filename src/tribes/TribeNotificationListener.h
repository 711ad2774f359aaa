// Something has happened in the player's tribe. Nothing shows it yet.
#pragma once

#include "net/NotificationRepository.h"

class GlobalContext;

class TribeNotificationListener final : public NotificationListener {
public:
    explicit TribeNotificationListener(GlobalContext&) {}
    void OnNotificationReceived(const ReceivedNotification&) override {}
};
