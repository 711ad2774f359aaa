// Tells the attribution service what a player's way into the game was. Ask AnalyticsHelper::IsUaEventTrackingEnable
// first.
#pragma once

struct OutsideServices;

namespace UaEventHelper {
void uaAppInstall(OutsideServices& services);
void uaAppLaunchFirstTime(OutsideServices& services);
void uaAppOpenEveryTime(OutsideServices& services);
}  // namespace UaEventHelper
