// How often a video pays: so many times, and again after a while, when counting begins anew.
#pragma once

#include <string_view>

#include "schema/ads.h"
#include "schema/player.h"
#include "schema/progress.h"

namespace VideoClaims {

int64_t CountsUntil(const CurrencyAdReward& reward, const CurrencyAdRewardInfo& claims);  // server time in milliseconds
bool IsOver(const CurrencyAdReward& reward, const CurrencyAdRewardInfo& claims, int64_t nowMs);
// Null: the reward can be claimed.
const CurrencyAdRewardInfo* WhatLocks(const PlayerTO& player, const CurrencyAdReward& reward, int64_t nowMs);

}  // namespace VideoClaims
