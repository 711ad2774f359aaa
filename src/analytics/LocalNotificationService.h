// Reminds the player while the game is closed: each login puts off the reminders to a day and more after it.
#pragma once

#include "engine/scene/Component.h"

class GlobalContext;

class LocalNotificationService : public Component {
    UI_COMPONENT(LocalNotificationService, Component)
public:
    void Init(GlobalContext& context);
    void ProcessNotifications();  // in place of all there were

private:
    std::string ScheduleNotification(const std::string& type, int32_t minutesAway);  // its id, or empty

    Ref<GlobalContext> globalContext;
};
