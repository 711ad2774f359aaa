// Friends, tribes and advertisements.
#include "analytics/AnalyticsHelper.h"

void AnalyticsHelper::LogFriendAction(std::string_view friendId, std::string_view action,
                                      std::string_view friendType) const {
    SendEvent("friend_action", {{"friendId", friendId}, {"actionType", action}, {"friendType", friendType}});
}
void AnalyticsHelper::LogHugEvent(std::string_view friendId, std::string_view action, bool isFacebookFriend) const {
    SendEvent("hug_action", {{"friendId", friendId}, {"actionType", action}, {"isFbFriend", isFacebookFriend}});
}
void AnalyticsHelper::LogSocialGift(std::string_view action, std::string_view giftType) const {
    SendEvent("social_gift", {{"action", action}, {"socialGiftType", giftType}, {"detail", ""}});
}

void AnalyticsHelper::LogTribeAction(std::string_view action, std::string_view tribeId, std::string_view detail) const {
    SendEvent("tribe_action", {{"tribeId", tribeId}, {"actionType", action}, {"detail", detail}});
}
void AnalyticsHelper::LogTribeLevelUp(std::string_view tribeId, int64_t level, int64_t nextLevel) const {
    SendEvent("tribe_levelup", {{"tribeId", tribeId}, {"currentLevel", level}, {"nextLevel", nextLevel}});
}
void AnalyticsHelper::LogTribeWishTreeClaim(std::string_view tribeId, const std::vector<int32_t>& regularLevels,
                                            const std::vector<int32_t>& additionalLevels) const {
    const auto highest = [](const std::vector<int32_t>& levels) {
        return levels.empty() ? 0 : *std::max_element(levels.begin(), levels.end());
    };
    SendEvent("tribe_wish_tree_claim", {{"tribeId", tribeId},
                                        {"regularRewardLevelList", regularLevels},
                                        {"regularRewardLevelMax", highest(regularLevels)},
                                        {"additionalRewardLevelList", additionalLevels},
                                        {"additionalRewardLevelMax", highest(additionalLevels)}});
}

// ---- Advertisements

void AnalyticsHelper::LogAdEvent(const char* name, std::string_view from, std::string_view detail,
                                 std::string_view error) const {
    SendEvent(name, {{"from", from}, {"detail", detail}, {"error", error}});
}
