// A friend has sent a gift. It waits in the gifts popup; nothing is credited before the player claims it there.
#pragma once

#include "app/GlobalContext.h"
#include "net/NotificationRepository.h"

class SocialGiftNotificationListener final : public NotificationListener, public Tracked {
public:
    explicit SocialGiftNotificationListener(GlobalContext& context) : globalContext(context) {}
    void OnNotificationReceived(const ReceivedNotification& notification) override;

private:
    void TellOf(const ReceivedNotification& notification);

    GlobalContext& globalContext;
};
