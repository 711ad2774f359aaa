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

    // Pets
    void LogPetLevelUp(const std::string& petId, int32_t level, int32_t nextLevel) const {
        SendEvent("pet_levelup",
                  {{"name", petId}, {"currentLevel", int64_t{level}}, {"nextLevel", int64_t{nextLevel}}});
    }
    void LogSpecialSuppliesUse(const std::string& potion, int32_t amount) const {
        SendEvent("special_supplies_use", {{"itemName", potion}, {"amount", int64_t{amount}}});
    }

private:
    GlobalContext& globalContext;
};
