// Reports what players do, in production and stage builds only. It exists once a player has logged in; what happens
// before is reported by the operations of the class.
#pragma once

#include <string>

#include "schema/currency.h"
#include "services/OutsideServices.h"

class GlobalContext;

class AnalyticsHelper {
public:
    explicit AnalyticsHelper(GlobalContext& context) : globalContext(context) {}

    void SendEvent(const std::string& name, const EventProperties& properties) const;
    void LogLogout(const std::string& funcName) const;  // the player may have only gone to another app
    void LogLinkedAccount() const;                      // with the social network
    void LogRewardReceived(const std::string& rewardType, const std::string& data,
                           const protobuf::MessageList<CurrencyAmount>& currencies) const;

    // The economy. A channel says where currencies come from or go to, the details narrow it down.
    void LogGainCurrency(const std::string& channel, const protobuf::MessageList<CurrencyAmount>& rewards,
                         const std::string& detail = {}, const std::string& tribeId = {}) const;
    void LogSpendCurrency(const std::string& channel, const protobuf::MessageList<CurrencyAmount>& currencies,
                          const std::string& detail = {}, const std::string& tribeId = {},
                          const std::string& detail2 = {}) const;
    void LogStarLevelUp(int64_t increase) const;

    // What players do.
    void LogBuild(int32_t featureOrder, bool fix, bool landFinished) const;
    void LogMoveLand(int32_t currentLand, int32_t nextLand) const;
    void LogTribeAction(const std::string& action, const std::string& tribeId, const std::string& detail = {}) const;
    void LogUIEvent(const std::string& eventId) const { SendEvent(eventId, {}); }

    // The survey counts merges and buildings, and opens on a land. There is none yet, so there is nothing to count.
    void SurveyCheckShowButton(bool /*isMergeTrigger*/, bool /*isBuildTrigger*/) const {}
    void CheckUnlockSurvey() const {}
    void SaveLocalStatWhenExit() const {}

    // From the first picture to the main screen, when there may be no player yet.
    static void SendEventStatic(const GlobalContext& context, const std::string& name,
                                const EventProperties& properties = {});
    static void LogLoginPageLoaded(const GlobalContext& context) { SendEventStatic(context, "login_page_loaded"); }
    static void LogLoadingStart(const GlobalContext& context) { SendEventStatic(context, "loading_start"); }
    static void LogLoadingComplete(const GlobalContext& context) { SendEventStatic(context, "loading_completed"); }
    static void LogAssetBundleLoadingStart(const GlobalContext& context) {
        SendEventStatic(context, "asset_loading_start");
    }
    static void LogAssetBundleLoadingComplete(const GlobalContext& context, int attemptsLeft) {
        SendEventStatic(context, "asset_loading_completed", {{"attemptsLeft", int64_t{attemptsLeft}}});
    }
    static void LogIntroEventStatic(const std::string& type, const GlobalContext& context) {
        SendEventStatic(context, "intro_" + type, {{"type", type}});
    }
    // An account's first login on this device. The type is "Guest", "Facebook" or "Apple". No guest's whole id: whoever
    // has it can log in with it.
    static void LogSignUpEvent(const GlobalContext& context, const std::string& loginId, const std::string& socialType,
                               const std::string& playerId);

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
