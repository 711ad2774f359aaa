// What the server tells without being asked: attacks, gifts, messages. Each is handed to its kind's listener once, also
// when later answers bring it again.
//
// Work that a notification leaves for later is a routine of this repository: it goes on when the same player logs in
// again, and ends when another player does or the game is erased.
#pragma once

#include <map>
#include <set>
#include <string>

#include "engine/core/Callback.h"
#include "engine/core/Routine.h"
#include "schema/notifications.h"

using ReceivedNotification = tallowbay::gamemodel::NotificationTO;
using ReceivedNotificationType = tallowbay::gamemodel::NotificationType;  // the configuration has another of that name

class NotificationListener {
public:
    virtual ~NotificationListener() = default;
    virtual void OnNotificationReceived(const ReceivedNotification& notification) = 0;
};

class NotificationRepository final : public RoutineOwner {
public:
    using OnNotificationReceived = Callback<const ReceivedNotification&>;

    // Each kind has one listener, the latest.
    void AddReceiveListener(ReceivedNotificationType type, OnNotificationReceived listener) {
        receiveListeners[type] = std::move(listener);
    }
    void AddReceiveListener(ReceivedNotificationType type, std::shared_ptr<NotificationListener> listener) {
        AddReceiveListener(type, OnNotificationReceived::Unowned([listener](const ReceivedNotification& notification) {
                               listener->OnNotificationReceived(notification);
                           }));
    }
    void RemoveReceiveListener(ReceivedNotificationType type) { receiveListeners.erase(type); }
    int GetReceiveListenersCount() const { return static_cast<int>(receiveListeners.size()); }

    void OnReceived(Shared<ReceivedNotification> notification) {
        const ReceivedNotificationType type = notification->notificationType;
        if (!notifications.try_emplace(notification->notificationId.str(), type).second) return;
        OnCallNotificationListner(*notification);
    }
    void OnCallNotificationListner(const ReceivedNotification& notification) const {  // without keeping it
        const auto listener = receiveListeners.find(notification.notificationType);
        if (listener != receiveListeners.end()) listener->second(notification);
    }

    void RemoveNotification(const std::string& notificationId) { notifications.erase(notificationId); }
    // For a notification whose answer is on its way to the server. A login drops that answer, and the server then sends
    // again what it has not heard of.
    void HearAgainAfterLogin(const std::string& notificationId) { beingAnswered.insert(notificationId); }
    void OnLogin() {
        for (const std::string& id : std::exchange(beingAnswered, {})) notifications.erase(id);
    }
    void ClearAllNotifications() {  // with what is still to be done for them
        notifications.clear();
        StopAllRoutines();
    }
    int GetNumNotifications(ReceivedNotificationType type) const {
        return static_cast<int>(std::count_if(notifications.begin(), notifications.end(),
                                              [type](const auto& entry) { return entry.second == type; }));
    }

private:
    std::map<ReceivedNotificationType, OnNotificationReceived> receiveListeners;
    std::map<std::string, ReceivedNotificationType> notifications;  // by id, all since the login of this player
    std::set<std::string> beingAnswered;
};
