#include "offline/InventedTribes.h"

#include "offline/Draws.h"
#include "offline/InventedPlayers.h"
#include "schema/currency.h"
#include "schema/model_types.h"
#include "schema/tribes.h"

using protobuf::Make;

namespace {

constexpr int64_t kMsInHour = 3'600'000, kMsInDay = 24 * kMsInHour;

void AddMembers(TribeTO& tribe, int64_t nowMs) {
    TribeBasicInfo& info = *tribe.tribeBasicInfo;
    for (int i = 0; i < info.memberAmount; ++i) {
        const Shared<PlayerInfoTO> player = CreateRandomPlayerInfo(info.minStarToJoin, true);
        TribeMemberTO& member = AddMember(tribe, player, nowMs - kMsInDay * Random::Between(1, 100));
        member.xpToday = Random::Below(40);
        member.xpWeek = static_cast<int64_t>(static_cast<float>(member.xpToday) * Random::Float(3, 8));
        member.xpTotal = member.xpWeek * Random::Between(2, 4);
        info.xpSum += member.xpTotal;
        info.starSum += player->currencies.Find("Stars")->amount;
        if (i == 0) tribe.leaderPlayerInfo = player;
    }
}

}  // namespace

TribeMemberTO& AddMember(TribeTO& tribe, const Shared<PlayerInfoTO>& player, int64_t joinTimeMs) {
    Shared<TribeMemberTO> member = Make<TribeMemberTO>();
    member->playerId = player->playerId;
    member->playerInfo = player;
    member->joinTime = joinTimeMs;
    tribe.tribeMembers.Put(member->playerId, member);
    return *member;
}

Shared<TribeTO> CreateMockTribe(std::string_view id, const GameConfig& config, int64_t nowMs) {
    const TribeConfig& rules = *config.root->tribeConfig;
    Shared<TribeTO> tribe = Make<TribeTO>();
    tribe->tribeId = id;
    TribeBasicInfo& info = tribe->tribeBasicInfo.Ensure();
    info.tribeId = info.tribeName = id;
    info.tribeSlogan = "Mock is the best!";
    info.tribeVisibilityType = TribeVisibilityType::Open;
    info.isActive = true;
    std::vector<protobuf::Str> icons;
    for (const IconTemplate& icon : config.tribeIcons) icons.push_back(icon.name);
    if (!icons.empty()) info.tribeIcon = AnyOf(icons);
    if (!rules.minStarToJoinOptions.empty()) info.minStarToJoin = AnyOf(rules.minStarToJoinOptions);
    info.memberAmount = Random::Between(1, std::max(rules.maxMemberCapacity - 2, 1));
    AddMembers(*tribe, nowMs);
    info.xpLevel = 1;
    for (const TribeLevel& level : rules.tribeLevels) {
        if (level.totalXpsToLevelUp < info.xpSum) info.xpLevel = std::max<int64_t>(info.xpLevel, level.level);
    }
    TribeWishTreeTO& tree = tribe->tribeWishTreeTO.Ensure();
    tree.startTime = nowMs - kMsInHour;
    tree.progressivePoints = 50;
    for (const WishTreeReward& reward : rules.tribeWishTreeConfig->regularRewards) {
        if (reward.progressivePointsRequired > tree.progressivePoints) continue;
        Shared<TribeWishTreeRewardInfo> reached = Make<TribeWishTreeRewardInfo>();
        reached->level = reward.level;
        reached->reachedTime = nowMs - kMsInHour;
        tree.regularRewardInfos.Put(reward.level, reached);
    }
    return tribe;
}

protobuf::Table<protobuf::Str, TribeTO> GetTribeSuggestions(const GameConfig& config, int64_t nowMs) {
    constexpr int kTribes = 10;
    protobuf::Table<protobuf::Str, TribeTO> tribes;
    for (int i = 1; i <= kTribes; ++i) {
        const std::string id = "Tribe " + std::to_string(i);
        tribes.Put(id, CreateMockTribe(id, config, nowMs));
    }
    return tribes;
}
