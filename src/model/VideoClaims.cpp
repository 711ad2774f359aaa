#include "model/VideoClaims.h"

#include "engine/core/Milliseconds.h"

int64_t VideoClaims::CountsUntil(const CurrencyAdReward& reward, const CurrencyAdRewardInfo& claims) {
    return claims.lastClaimed + reward.minSecondsBetweenClaims * SecondMS;
}
bool VideoClaims::IsOver(const CurrencyAdReward& reward, const CurrencyAdRewardInfo& claims, int64_t nowMs) {
    return CountsUntil(reward, claims) < nowMs;
}
const CurrencyAdRewardInfo* VideoClaims::WhatLocks(const PlayerTO& player, const CurrencyAdReward& reward,
                                                   int64_t nowMs) {
    const CurrencyAdRewardInfo* claims = std::as_const(*player.gameData).adRewardsInfo.Find(reward.id);
    const bool isLocked = claims && claims->amount >= reward.maxCurrencyAmount && !IsOver(reward, *claims, nowMs);
    return isLocked ? claims : nullptr;
}
