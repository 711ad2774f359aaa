#include "schema/social.h"

#include "../Checks.h"
#include "config/GameConfigConstants.h"
#include "schema/events.h"
#include "schema/tribes.h"

CONFIG_CHECK(Friends) {
    const FriendsConfig& friends = *root.friendsConfig;
    AtRoot("friendsConfig");
    Need(friends.maxInGameFriends > 0 && friends.maxInviteRewards > 0, "needs maxInGameFriends and maxInviteRewards");
    Need(friends.inviteFriendBotAmount > 0 &&
             friends.inviteFriendBotIds.size() >= static_cast<size_t>(friends.inviteFriendBotAmount),
         "needs an inviteFriendBotAmount, and as many inviteFriendBotIds: whom a player can invite at first");
    int level = 0;
    int64_t last = 0;
    for (const MetaGameReward& reward : config.progressRewardsForInviteFriends) {
        At("progressRewardsForInviteFriends", reward.level);
        Need(reward.level == ++level, "follows a gap: levels go from 1 without one");
        Need(!reward.cost.empty() && reward.cost[0].currencyTemplateId == friends.associatedProgressRewardsCurrency,
             "must cost " + friends.associatedProgressRewardsCurrency.str());
        const int64_t cost = reward.cost.empty() ? 0 : reward.cost[0].amount;
        Need(cost > last, "must cost more than the level before");
        last = cost;
    }
}

// For gifts a limit of 0 means no limit, but for cards that nobody may send any.
CONFIG_CHECK(Gifts) {
    const SocialGiftConfig& gifts = *root.socialGiftConfig;
    AtRoot("socialGiftConfig");
    for (const auto* gift : {&gifts.giftEnergy, &gifts.giftCoin, &gifts.giftCard, &gifts.giftPumpkin}) {
        Need(*gift && (*gift)->maxSendPerDay > 0 && (*gift)->maxReceivePerDay > 0,
             "needs giftEnergy, giftCoin, giftCard and giftPumpkin, each with its limits a day");
        Need(*gift && ((*gift)->reward || gift == &gifts.giftCard), "has a gift without a reward");
    }
}

CONFIG_CHECK(Leaderboards) {
    AtRoot("leaderboardConfig");
    Need(root.leaderboardConfig->maxPlayersInSingleRequest > 0, "needs a maxPlayersInSingleRequest");
    const auto& ranks = root.leaderboardConfig->positionNotificationThresholds;
    Need(std::is_sorted(ranks.begin(), ranks.end(), std::greater<>()),
         "needs positionNotificationThresholds from the largest down");
}

CONFIG_CHECK(Crests) {
    for (const IconTemplate& crest : config.tribeIcons) {
        At("tribeIcons", crest.name);
        NeedSprite(GameConfigConstants::TribeIconSheetName, crest.spriteName);
    }
}

CONFIG_CHECK(Hugs) {
    for (const MetaGameTemplate& event : config.metaGames) {
        const auto* hugs = dynamic_cast<const FriendMessageMetaGameTemplate*>(&event);
        if (!hugs) continue;
        At("metaGames", event.id);
        Need(hugs->minMinutesBetweenResend > 0 && hugs->maxInGameHugsPerDay > 0,
             "needs minMinutesBetweenResend and maxInGameHugsPerDay");
        for (const RewardInfo& tier : hugs->rewardInfo)
            Need(tier.requiredAmount > 0 && !tier.rewardKeys.empty(), "needs rewardInfo with amounts and rewardKeys");
    }
}
