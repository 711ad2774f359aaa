// Reports what players do, in production and stage builds only. It exists once a player has logged in; what happens
// before is reported by the operations of the class.
#pragma once

#include <string>

#include "services/OutsideServices.h"

class GlobalContext;

class AnalyticsHelper {
public:
    explicit AnalyticsHelper(GlobalContext& context) : globalContext(context) {}

    void SendEvent(const std::string& name, const EventProperties& properties) const;
    void LogLogout(const std::string& funcName) const;  // the player may have only gone to another app

    // The counters of the survey. There is no survey yet, so there is nothing to write.
    void SaveLocalStatWhenExit() const {}

    static bool IsTaEventTrackingEnable(const GlobalContext& context);  // events
    static bool IsUaEventTrackingEnable(const GlobalContext& context);  // where players come from

private:
    GlobalContext& globalContext;
};
