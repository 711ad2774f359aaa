// From a complete land to the next one.
#pragma once

#include "engine/core/Callback.h"
#include "schema/forward/land_requests.h"
#include "schema/forward/lands.h"

class GlobalContext;

namespace NextLandActions {

// False: the land is not complete, or it is the last one. The answer has what the land brought; the record has it by
// then.
bool GoToNextLandIfComplete(GlobalContext& context, Callback<const RespMoveLand&> onLandChanged,
                            Action onLandChangedFailed);
// For developers: there at once, whatever the lands before it lack.
void SkipToLand(GlobalContext& context, const LandTemplate& land, const RespMoveLand& brought);
void ClaimFacebookConnectionReward(GlobalContext& context);

}  // namespace NextLandActions
