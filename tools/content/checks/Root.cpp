#include <set>

#include "../Checks.h"
#include "codec/Fields.h"
#include "config/GameConfigConstants.h"
#include "schema/ads.h"
#include "schema/board.h"
#include "schema/combat.h"
#include "schema/control.h"
#include "schema/currency_types.h"
#include "schema/daily.h"
#include "schema/events.h"
#include "schema/lands.h"
#include "schema/reminders.h"
#include "schema/rewards.h"
#include "schema/slot.h"
#include "schema/social.h"
#include "schema/tribes.h"
#include "schema/wheel.h"

namespace {
// Commands that wait longer than others
constexpr const char* kSlowRequests[] = {"Sync", "ProcessInAppPurchase"};
}  // namespace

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
                                                       "adsRemoveConditions",
                                                       "assetBundleConfig",
                                                       "attackConfig",
                                                       "betMultipliers",
                                                       "bubbleConfig",
                                                       "clientMoveMergeItemsAuditWaitTimeSecond",
                                                       "dailyLoginConfig",
                                                       "defaultPlayerSettings",
                                                       "fixDiscountAdRewardId",
                                                       "fixPercentageCostAfterWatchingAd",
                                                       "friendsConfig",
                                                       "freeEnergiesConfig",
                                                       "freeSlotSpinConfig",
                                                       "iapPlayerAdPoolIdsMatrix",
                                                       "inventoryConfig",
                                                       "leaderboardConfig",
                                                       "levelThatWorldMapUnlocks",
                                                       "luckySpinWheelConfig",
                                                       "maxPlayerNameLength",
                                                       "mergeBoardConfig",
                                                       "newPlayerConfig",
                                                       "newsMaxSize",
                                                       "noCoinsPopupProductId",
                                                       "noPremiumPopupProductId",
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
                                                       "tribeServerConfig",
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
    AtRoot("requestWaitTimes");
    for (const char* request : kSlowRequests) {
        Need(std::ranges::any_of(root.requestWaitTimes, [&](const auto& wait) { return wait.requestType == request; }),
             std::string("needs an entry for ") + request);
    }
    AtRoot("translationDisplayItems");
    Need(root.translationDisplayItems.Contains("English"), "needs English: it stands in for what is not offered");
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
        Need(!events->durations.empty(), "needs durations in initialMetaGameEventSchedule");
    }
    // Players hear what a land brings only when they move to it, and lessons about it begin on that very land.
    std::map<int, std::vector<std::string>> brought;
    const auto add = [&](const char* what, int land) {
        Need(land > 1, std::string("needs ") + what + " above 1: nobody moves to the first land");
        Need(land <= static_cast<int>(config.lands.size()),
             std::string("needs ") + what + " up to " + std::to_string(config.lands.size()) + ", the last land");
        brought[land].push_back(what);
    };
    protobuf::ForEachField(start.GetClass(), [&](const protobuf::FieldInfo& field) {
        if (std::string_view(field.name).starts_with("levelThat"))
            add(field.name, protobuf::MemberAs<int32_t>(start, field));
    });
    add("levelThatWorldMapUnlocks", root.levelThatWorldMapUnlocks);
    add("levelThatDailyLoginUnlock", root.dailyLoginConfig->levelThatDailyLoginUnlock);
    add("tribeConfig.requiredLandLevel", root.tribeConfig->requiredLandLevel);
    add("socialGiftConfig.requiredLandLevel", root.socialGiftConfig->requiredLandLevel);
    add("inventoryConfig.landRequired", root.inventoryConfig->landRequired);
    add("bubbleConfig.landRequired", root.bubbleConfig->landRequired);
    for (const auto& [land, things] : brought) {
        Need(things.size() < 3, "brings " + std::to_string(things.size()) + " new things on land " +
                                    std::to_string(land) + ", among them " + things[0] + ": spread them");
    }
    const auto has = [&](const char* currency) {
        return std::ranges::any_of(start.initialCurrencies, [&](const CurrencyAmount& amount) {
            return amount.currencyTemplateId == currency && amount.amount > 0;
        });
    };
    Need(has("ManaPotion") && has("XPPotion"),
         "needs a ManaPotion and an XPPotion in initialCurrencies, for the first pet");
    Need(has("Energy") && has("Spins"), "needs Energy and Spins in initialCurrencies");

    // The game shows the first entry without checking that there is one.
    Need(!start.rewardForFacebookLogin.empty(), "needs a rewardForFacebookLogin");
    Need(!start.rewardForInvitingFriend.empty(), "needs a rewardForInvitingFriend");
}

// The first lessons lead from a quest to a roof and back.
CONFIG_CHECK(FirstBuilding) {
    const InitPlayerConfig& start = *root.newPlayerConfig;
    AtRoot("newPlayerConfig");
    Need(start.finalInitialTutorialStageNumber == 7, "needs a finalInitialTutorialStageNumber of 7: so many are there");
    const LandTemplate* land = config.lands.Find(1);
    const BuildingCostDistribution* shares =
        land ? config.GetBuildingCostDistributionById(land->buildingCostDistributionId) : nullptr;
    if (!shares || root.buildingCostPhaseDistribution.empty()) return;
    const int building = start.remindBuildTutorialPrefferedFeatureIndex;
    const bool exists = building >= 0 && building < static_cast<int>(land->landFeatures.size());
    Need(exists, "needs a remindBuildTutorialPrefferedFeatureIndex that is a building of the first land");
    if (!exists) return;
    const int64_t price = int64_t{root.buildingCostPhaseDistribution[0]} *
                          shares->GetCostDistributionForFeature(building) * (land->totalBuildingCost / 10000);
    const CurrencyAmount* coins = nullptr;
    for (const CurrencyAmount& amount : start.initialCurrencies) {
        if (amount.currencyTemplateId == "Standard") coins = &amount;
    }
    Need(coins && coins->amount >= price,
         "needs " + std::to_string(price) + " Standard in initialCurrencies, for the first building");
}

// Whoever waits for something free must get it some time, and not all the time.
CONFIG_CHECK(FreeThings) {
    AtRoot("freeEnergiesConfig");
    const auto& energy = *root.freeEnergiesConfig;
    Need(energy.minutesBetweenFreeEnergiesRewarded > 0 && energy.freeEnergiesRewardedPerPeriod > 0 &&
             energy.maxFreeEnergies > 0,
         "needs all its settings above 0");
    AtRoot("freeSlotSpinConfig");
    const auto& spins = *root.freeSlotSpinConfig;
    Need(
        spins.minutesBetweenFreeSpinsRewarded > 0 && spins.freeSpinsRewardedPerPeriod > 0 && spins.maxFreeSlotSpins > 0,
        "needs all its settings above 0");
    AtRoot("wheelProperties");
    Need(root.wheelProperties->freeTimePeriodHour > 0, "needs a freeTimePeriodHour above 0");
    AtRoot("maxShieldsConfig");
    Need(root.maxShieldsConfig && root.maxShieldsConfig->maxShields > 0, "needs maxShields above 0");
    AtRoot("inventoryConfig");
    Need(!root.inventoryConfig->unlockSlotsPrices.empty() && root.inventoryConfig->width > 0,
         "needs a width and unlockSlotsPrices");
}

CONFIG_CHECK(Fights) {
    if (root.raidConfig) {
        AtRoot("raidConfig");
        Need(root.raidConfig->numberOfSuccessfulPicksWeights.size() >= 3,
             "needs three numberOfSuccessfulPicksWeights or more");
        const AdsWatchingProduct* advert = config.GetAdsWAtchingProductById(root.raidConfig->adWatchProductId);
        Need(advert && advert->availableInShop && advert->currencyType == CurrencyType::AdChestReward,
             "needs an adWatchProductId that pays a chest and is in the shop: only there it can be had again");
    }
    if (!root.peaceShieldConfig) return;
    AtRoot("peaceShieldConfig");
    for (const char* shield : {"PeaceShield", "PeaceShieldSilver"}) {
        Need(std::ranges::any_of(root.peaceShieldConfig->peaceShieldConfigItems,
                                 [&](const auto& item) { return item.currencyTemplateId == shield; }),
             std::string("needs ") + shield + " among its peaceShieldConfigItems");
    }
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
    Need(days == std::set<int>({1, 2, 3, 4, 5, 6, 7}) && root.dailyLoginConfig->totalDays == 7,
         "needs dailyLoginRewards with the dayIndex 1 to 7, and 7 totalDays");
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
    Need(root.tribeConfig->minStarToJoinOptions.size() >= 2, "needs two minStarToJoinOptions or more");
    Need(root.tribeConfig->maxMemberCapacity >= 3, "needs a maxMemberCapacity of 3 or more");
    Need(root.tribeConfig->createCost && root.tribeConfig->createCost->amount > 0, "needs a createCost");
    Need(config.tribeIcons.size() >= 2, "needs two tribeIcons or more");
}

// The tree shows both rewards of a level on one branch.
CONFIG_CHECK(WishTree) {
    if (!root.tribeConfig) return;
    const TribeWishTreeConfig& tree = *root.tribeConfig->tribeWishTreeConfig;
    AtRoot("tribeConfig.tribeWishTreeConfig");
    for (const char* state : {"Attack", "Steal"}) {
        Need(tree.progressivePointsRewardForNewGameState.Contains(state), std::string("needs points for ") + state);
    }
    int next = 0;
    for (const WishTreeReward& reward : tree.regularRewards)
        Need(reward.level == ++next, "needs regularRewards 1, 2, 3 ... in order");
    Need(tree.regularRewards.size() == tree.additionalRewards.size(),
         "needs as many additionalRewards as regularRewards");
    for (const WishTreeReward& reward : tree.regularRewards) {
        Need(tree.additionalRewards.Contains(reward.level),
             "needs additionalRewards for level " + std::to_string(reward.level));
    }
}

CONFIG_CHECK(Reminders) {
    for (const NotificationSchedule& reminder : config.notificationSchedules) {
        At("notificationSchedules", reminder.typeId);
        Need(reminder.minutesBetweenNotifications > 0, "needs minutesBetweenNotifications above 0");
    }
}

CONFIG_CHECK(Bubbles) {
    for (const BubbleTemplate& bubble : config.bubbles) {
        At("bubbles", bubble.bubbleId);
        Need(bubble.cooldownMins > 0, "bursts at once: give it cooldownMins");
        Need(static_cast<bool>(bubble.costToBreak), "needs a costToBreak");
    }
}
