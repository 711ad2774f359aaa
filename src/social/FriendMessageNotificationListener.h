// A friend has written. Nothing shows it yet.
#pragma once

#include "net/NotificationRepository.h"

class GlobalContext;

class FriendMessageNotificationListener final : public NotificationListener {
public:
    explicit FriendMessageNotificationListener(GlobalContext&) {}
    void OnNotificationReceived(const ReceivedNotification&) override {}
};
