// Something has happened in the player's tribe, or in one that the player would like to join: it is in the record at
// once, and the screens show it.
#pragma once

#include "app/GlobalContext.h"
#include "net/NotificationRepository.h"

class TribeNotificationListener final : public NotificationListener, public Tracked {
public:
    explicit TribeNotificationListener(GlobalContext& context) : globalContext(context) {}
    void OnNotificationReceived(const ReceivedNotification& notification) override;

private:
    using Message = TribeMessageNotificationTO;
    void ProcessNotification(const std::string& id, const Message& message);
    void Handle(const std::string& id, const Message& message);
    void UpdateTribeFromNotification(const Message& message);
    void JoinAfterApplication(const std::string& id, const Message& message);
    void TellRemoved(const TribeTO& tribe);
    void ShowChanges();

    GlobalContext& globalContext;
};
