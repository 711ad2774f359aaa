#include <set>

#include "../Checks.h"
#include "codec/Fields.h"
#include "config/GameConfigConstants.h"
#include "schema/ads.h"
#include "schema/board.h"
#include "schema/combat.h"
#include "schema/control.h"
#include "schema/daily.h"
#include "schema/events.h"
#include "schema/lands.h"
#include "schema/rewards.h"
#include "schema/tribes.h"

CONFIG_CHECK(Version) {
    AtRoot("version");
    const std::string version = root.version.str();
    Need(!version.empty() && version.find_first_not_of("0123456789") == version.npos, "must be a plain number");
}

// What the game reads and has no answer of its own for.
CONFIG_CHECK(Settings) {
    static const std::set<std::string_view> kNeeded = {"abTestConfig",
                                                       "adPoolIdsMatrix",
                                                       "adsPoolConfig",
                                                       "assetBundleConfig",
                                                       "attackConfig",
                                                       "betMultipliers",
                                                       "bubbleConfig",
                                                       "dailyLoginConfig",
                                                       "defaultPlayerSettings",
                                                       "friendsConfig",
                                                       "freeEnergiesConfig",
                                                       "freeSlotSpinConfig",
                                                       "inventoryConfig",
                                                       "leaderboardConfig",
                                                       "levelThatWorldMapUnlocks",
                                                       "luckySpinWheelConfig",
                                                       "maxPlayerNameLength",
                                                       "mergeBoardConfig",
                                                       "newPlayerConfig",
                                                       "newsMaxSize",
                                                       "peaceShieldConfig",
                                                       "petsConfig",
                                                       "playerProfileSpriteNames",
                                                       "raidConfig",
                                                       "reelSymbols",
                                                       "requestWaitTimes",
                                                       "revengePlayerListSize",
                                                       "socialChatConfig",
                                                       "socialGiftConfig",
                                                       "starRewards",
                                                       "surveyConfig",
                                                       "translationDisplayItems",
                                                       "tribeConfig",
                                                       "wheelProperties"};
    protobuf::ForEachField(root.GetClass(), [&](const protobuf::FieldInfo& field) {
        if (!kNeeded.contains(field.name)) return;
        const bool isSet = protobuf::VisitMember(root, field, [](const auto& member) {
            if constexpr (requires { member.empty(); }) {
                return !member.empty();
            } else {
                return static_cast<bool>(member);
            }
        });
        AtRoot(field.name);
        Need(isSet, "is missing: the game reads it");
    });
    for (const auto& picture : root.playerProfileSpriteNames) {
        AtRoot("playerProfileSpriteNames");
        NeedSprite(GameConfigConstants::PlayerProfileIconSheetName, picture);
    }
}

CONFIG_CHECK(NewPlayer) {
    const InitPlayerConfig& start = *root.newPlayerConfig;
    AtRoot("newPlayerConfig");
    Need(!start.initialCurrencies.empty(), "needs initialCurrencies");
    if (const auto& events = start.initialMetaGameEventSchedule) {
        Need(events->requiredLevelToStart >= 2,
             "needs an initialMetaGameEventSchedule.requiredLevelToStart of 2 or more: "
             "only moving to that land starts it");
        Need(!events->durations.empty() || config.metaGames.empty(), "needs durations in initialMetaGameEventSchedule");
    }
    if (config.lands.empty()) return;
    // Their first entry is shown without looking.
    Need(!start.rewardForFacebookLogin.empty(), "needs a rewardForFacebookLogin");
    Need(!start.rewardForInvitingFriend.empty(), "needs a rewardForInvitingFriend");
}

CONFIG_CHECK(Fights) {
    if (root.raidConfig) {
        AtRoot("raidConfig");
        Need(root.raidConfig->numberOfSuccessfulPicksWeights.size() >= 3,
             "needs three numberOfSuccessfulPicksWeights or more");
    }
    if (!root.peaceShieldConfig) return;
    AtRoot("peaceShieldConfig");
    Need(!root.peaceShieldConfig->peaceShieldConfigItems.empty(), "needs peaceShieldConfigItems");
    for (const PeaceShieldConfigItem& shield : root.peaceShieldConfig->peaceShieldConfigItems) {
        Need(shield.peaceShieldUnitHours > 0, "needs hours for " + shield.currencyTemplateId.str());
        Need(shield.currencyTemplateId != "PeaceShield" ||
                 shield.peaceShieldUnitHours == root.peaceShieldConfig->peaceShieldUnitHours,
             "tells the player other hours than a PeaceShield works");
    }
}

CONFIG_CHECK(DailyRewards) {
    if (!root.dailyLoginConfig) return;
    AtRoot("dailyLoginConfig");
    std::set<int> days;
    for (const DailyRewardPack& pack : root.dailyLoginConfig->dailyLoginRewards) {
        days.insert(pack.dayIndex);
        Need(!pack.rewardKeys.empty() || !pack.rewardChests.empty(),
             "gives nothing on day " + std::to_string(pack.dayIndex));
    }
    Need(days == std::set<int>({1, 2, 3, 4, 5, 6, 7}), "needs dailyLoginRewards with the dayIndex 1 to 7");
}

CONFIG_CHECK(Tribes) {
    if (!root.tribeConfig) return;
    AtRoot("tribeConfig");
    int level = 0;
    for (const TribeLevel& next : root.tribeConfig->tribeLevels) {
        ++level;
        Need(next.level == level, "needs tribeLevels from 1 without a gap: " + std::to_string(level) + " is missing");
    }
    Need(level > 0, "needs tribeLevels");
    Need(root.tribeConfig->maxJoinTimesPerDay > 0, "needs a maxJoinTimesPerDay above 0");
    Need(!root.tribeConfig->minStarToJoinOptions.empty(), "needs minStarToJoinOptions");
}

// The tree shows both rewards of a level on one branch.
CONFIG_CHECK(WishTree) {
    if (!root.tribeConfig) return;
    const TribeWishTreeConfig& tree = *root.tribeConfig->tribeWishTreeConfig;
    AtRoot("tribeConfig.tribeWishTreeConfig");
    for (const char* state : {"Attack", "Steal"}) {
        Need(tree.progressivePointsRewardForNewGameState.Contains(state), std::string("needs points for ") + state);
    }
    Need(tree.regularRewards.size() == tree.additionalRewards.size(),
         "needs as many additionalRewards as regularRewards");
    for (const WishTreeReward& reward : tree.regularRewards) {
        Need(tree.additionalRewards.Contains(reward.level),
             "needs additionalRewards for level " + std::to_string(reward.level));
    }
}

// The chance of the last entry below the player's energy counts.
CONFIG_CHECK(Bubbles) {
    int64_t last = -1;
    AtRoot("bubbleConfig");
    for (const BubbleChanceConfigItem& chance : root.bubbleConfig->bubbleChanceConfigs) {
        Need(chance.minEnergy > last, "needs bubbleChanceConfigs in ascending order of minEnergy");
        last = chance.minEnergy;
    }
}
