#include "model/WishTree.h"

#include <algorithm>

#include "engine/core/Contains.h"
#include "model/PlayerHelper.h"
#include "schema/config.h"
#include "schema/tribe.h"

bool WishTree::HasMetTribeRewardJoinTime(const TribeTO& tribe, int64_t joinTimeMs, const WishTreeReward& reward) {
    const TribeWishTreeRewardInfo* reached = tribe.tribeWishTreeTO->regularRewardInfos.Find(reward.level);
    return !reached || reached->reachedTime == 0 || joinTimeMs < reached->reachedTime;
}
bool WishTree::HasMetTribeRewardRequirements(const PlayerCoreTO& core, const WishTreeReward& reward,
                                             const TribeTO& tribe, int64_t joinTimeMs) {
    return PlayerHelper::HasPlayerReachedLevel(core, reward.requiredLandLevel) &&
           tribe.tribeBasicInfo->xpLevel >= reward.requiredTribeLevel &&
           HasMetTribeRewardJoinTime(tribe, joinTimeMs, reward) &&
           tribe.tribeWishTreeTO->progressivePoints >= reward.progressivePointsRequired;
}

std::vector<WishTreeLevel> WishTree::LevelsOf(const PlayerTO& player, const TribeTO& tribe, const GameConfig& config) {
    const PlayerCoreTO& core = *player.coreInfo;
    const WishTreeProgress& progress = *core.playerTribeInfo->wishTreeProgress;
    const TribeMemberTO* member = tribe.tribeMembers.Find(player.playerId);
    const int64_t joinTime = member ? member->joinTime : 0;
    const auto stateOf = [&](const WishTreeReward& reward, const protobuf::List<int32_t>& claimed) {
        if (!HasMetTribeRewardRequirements(core, reward, tribe, joinTime)) return TreeRewardState::Locked;
        const bool isClaimed = Contains(claimed, reward.level);
        return isClaimed ? TreeRewardState::Claimed : TreeRewardState::Open;
    };
    std::vector<WishTreeLevel> levels;
    const TribeWishTreeConfig& all = *config.root->tribeConfig->tribeWishTreeConfig;
    auto additional = all.additionalRewards.begin();
    for (const WishTreeReward& regular : all.regularRewards) {
        if (additional == all.additionalRewards.end()) break;
        WishTreeLevel level{&regular, &*additional};
        level.regularState = stateOf(regular, progress.regularRewardClaimedLevels);
        level.additionalState = stateOf(*additional, progress.additionalRewardClaimedLevels);
        level.missed = !HasMetTribeRewardJoinTime(tribe, joinTime, regular);
        levels.push_back(level);
        ++additional;
    }
    return levels;
}
