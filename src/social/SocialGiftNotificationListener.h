// A friend has sent a gift. Nothing shows it yet.
#pragma once

#include "net/NotificationRepository.h"

class GlobalContext;

class SocialGiftNotificationListener final : public NotificationListener {
public:
    explicit SocialGiftNotificationListener(GlobalContext&) {}
    void OnNotificationReceived(const ReceivedNotification&) override {}
};
