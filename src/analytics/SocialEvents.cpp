// Friends, tribes and advertisements.
#include "analytics/AnalyticsHelper.h"

void AnalyticsHelper::LogFriendAction(const std::string& friendId, const std::string& action,
                                      const std::string& friendType) const {
    SendEvent("friend_action", {{"friendId", friendId}, {"actionType", action}, {"friendType", friendType}});
}
void AnalyticsHelper::LogHugEvent(const std::string& friendId, const std::string& action, bool isFacebookFriend) const {
    SendEvent("hug_action", {{"friendId", friendId}, {"actionType", action}, {"isFbFriend", isFacebookFriend}});
}
void AnalyticsHelper::LogSocialGift(const std::string& action, const std::string& giftType) const {
    SendEvent("social_gift", {{"action", action}, {"socialGiftType", giftType}, {"detail", ""}});
}

void AnalyticsHelper::LogTribeAction(const std::string& action, const std::string& tribeId,
                                     const std::string& detail) const {
    SendEvent("tribe_action", {{"tribeId", tribeId}, {"actionType", action}, {"detail", detail}});
}
void AnalyticsHelper::LogTribeLevelUp(const std::string& tribeId, int64_t level, int64_t nextLevel) const {
    SendEvent("tribe_levelup", {{"tribeId", tribeId}, {"currentLevel", level}, {"nextLevel", nextLevel}});
}
void AnalyticsHelper::LogTribeWishTreeClaim(const std::string& tribeId, const std::vector<int32_t>& regularLevels,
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

void AnalyticsHelper::LogAdEvent(const std::string& name, const std::string& from, const std::string& detail,
                                 const std::string& error) const {
    SendEvent(name, {{"from", from}, {"detail", detail}, {"error", error}});
}
