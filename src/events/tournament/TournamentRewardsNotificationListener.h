// A tournament has ended and brings rewards. Nothing shows it yet.
#pragma once

#include "net/NotificationRepository.h"

class GlobalContext;

class TournamentRewardsNotificationListener final : public NotificationListener {
public:
    explicit TournamentRewardsNotificationListener(GlobalContext&) {}
    void OnNotificationReceived(const ReceivedNotification&) override {}
};
