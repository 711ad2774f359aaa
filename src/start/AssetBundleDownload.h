// Brings the bundles of sprite sheets up to date while the login dialog is open: one after the other, each checked
// before it is written, three attempts for those that fail. What a kill leaves behind is downloaded again.
//
//     co_await AssetBundleDownload::UpdateAssetBundles_Routine(globalContext);  // in the login's routine
#pragma once

#include "engine/core/Ref.h"
#include "engine/core/Routine.h"

class GlobalContext;

namespace AssetBundleDownload {

inline constexpr double downloadTimeout = 30;  // seconds without any progress

// Ends when all are here. When some cannot be had, the player is told and can only leave the game; then it never ends.
Routine UpdateAssetBundles_Routine(Ref<GlobalContext> context);

}  // namespace AssetBundleDownload
