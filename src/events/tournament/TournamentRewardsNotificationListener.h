// A tournament has ended: the player's place and rewards are shown as soon as the main screen has time for them.
#pragma once

#include "net/NotificationRepository.h"

class GlobalContext;

class TournamentRewardsNotificationListener final : public NotificationListener {
public:
    explicit TournamentRewardsNotificationListener(GlobalContext& context) : globalContext(context) {}
    void OnNotificationReceived(const ReceivedNotification& notification) override;

private:
    GlobalContext& globalContext;
};
