// Somebody has attacked or raided the player: the server tells it once, and the client applies it to its own record.
// Pets and shields defend the land; the news tell of it, and who has come can be paid back.
#pragma once

#include "net/NotificationRepository.h"

class GlobalContext;

class AttackNotificationListener final : public NotificationListener {
public:
    explicit AttackNotificationListener(GlobalContext& context) : globalContext(context) {}
    void OnNotificationReceived(const ReceivedNotification& notification) override;

private:
    GlobalContext& globalContext;
};

class RaidNotificationListener final : public NotificationListener {
public:
    explicit RaidNotificationListener(GlobalContext& context) : globalContext(context) {}
    void OnNotificationReceived(const ReceivedNotification& notification) override;

private:
    GlobalContext& globalContext;
};
