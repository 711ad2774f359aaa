// Tells the attribution service how players come into the game and what they pay. Ask
// AnalyticsHelper::IsUaEventTrackingEnable first.
#pragma once

#include <cstdint>
#include <string>

struct OutsideServices;
struct StorePurchase;

namespace UaEventHelper {
void uaAppInstall(OutsideServices& services);
void uaAppLaunchFirstTime(OutsideServices& services);
void uaAppOpenEveryTime(OutsideServices& services);
void uaRegistration(OutsideServices& services, const std::string& playerId, const std::string& socialType,
                    const std::string& loginId);
void uaLogin(OutsideServices& services, const std::string& playerId, const std::string& socialType);
void uaPurchase(OutsideServices& services, const std::string& playerId, int32_t currentLevel,
                const StorePurchase& purchase);
}  // namespace UaEventHelper
