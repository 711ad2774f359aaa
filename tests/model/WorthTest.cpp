// Numbers that players compare: what comes later, costs more or is harder to reach is worth no less. Asked of the
// game's own configuration.
#include <gtest/gtest.h>

#include <limits>
#include <map>
#include <set>

#include "codec/Codec.h"
#include "config/CardSetTemplate.h"
#include "config/GameConfig.h"
#include "config/Products.h"
#include "config/RewardMatrix.h"
#include "engine/device/Resources.h"
#include "model/MetaGame.h"
#include "model/PlayerCurrencyService.h"
#include "schema/ads.h"
#include "schema/chests.h"
#include "schema/config.h"
#include "schema/currency.h"
#include "schema/currency_types.h"
#include "schema/daily.h"
#include "schema/events.h"
#include "schema/lands.h"
#include "schema/pets.h"
#include "schema/shop.h"
#include "schema/tournaments.h"
#include "schema/wheel.h"

namespace {

class WorthTest : public testing::Test {
protected:
    static constexpr int32_t kLand = 20;

    WorthTest() {
        Resources::SetFolder(ASSETS_FOLDER);
        protobuf::RegisterPolymorphicMessages();
        config = protobuf::MessageReader::Read<GameConfig>(*Resources::Read("config.bytes"));
        for (const InGameProduct& pack : config->inGameProducts) {
            const std::string id = pack.name.empty() ? std::string(CurrencyId(pack.currencyType)) : pack.name.str();
            const double price = static_cast<double>(pack.cost->amount) /
                                 static_cast<double>(std::max<int64_t>(1, pack.GetRewardAmount(kLand, *config)));
            const auto known = prices.try_emplace(id, price).first;
            known->second = std::min(known->second, price);
        }
        prices[std::string(CurrencyId(CurrencyType::Premium))] = 1;
    }

    // In gems, by the shop's largest packs.
    double Worth(std::string_view currencyId, int64_t amount) const {
        const auto price = prices.find(std::string(currencyId));
        return price == prices.end() ? 0 : price->second * static_cast<double>(amount);
    }
    template <class Amounts>
    double Worth(const Amounts& amounts) const {
        double all = 0;
        for (const CurrencyAmount& one : amounts) all += Worth(one.currencyTemplateId, one.amount);
        return all;
    }
    double WorthOfKeys(const protobuf::List<protobuf::Str>& keys) const {
        return Worth(config->GetRewardKeyCurrencyAmounts(keys, kLand));
    }
    double WorthOfChest(const protobuf::Str& id) const {
        const ChestLevelMatrix* price = config->GetChestRewardMatrix(id, kLand);
        return price ? Worth(price->cost) : 0;
    }

    Shared<GameConfig> config;
    std::map<std::string, double> prices;
};

}  // namespace

TEST_F(WorthTest, MoneyBuysNoLessInLargerPacksAndOffers) {
    std::map<int32_t, double> gems;  // by cents
    for (const IAPProduct& pack : config->products) {
        if (pack.availableInShop) gems[pack.usdPrice] = static_cast<double>(pack.GetRewardAmount(kLand, *config));
    }
    ASSERT_GT(gems.size(), 1u);
    for (auto pack = std::next(gems.begin()); pack != gems.end(); ++pack) {
        const auto& [cents, amount] = *std::prev(pack);
        EXPECT_GE(pack->second * cents, amount * pack->first) << pack->first << " cents";
    }
    for (const BundleProduct& offer : config->bundles) {
        const BundleProductMatrix* content = config->GetBundleProductMatrix(offer.iapId, kLand);
        ASSERT_TRUE(content) << offer.iapId.str();
        double worth = Worth(content->currencies);
        for (const protobuf::Str& chest : content->gachaIds) worth += WorthOfChest(chest);
        const auto pack = std::prev(gems.upper_bound(std::max(offer.usdPrice, gems.begin()->first)));
        EXPECT_GE(worth, pack->second) << offer.iapId.str() << " holds less than the gems for its price buy";
    }
    for (const InGameCurrencyBundleProduct& step : config->inGameBundles) {
        const BundleProductMatrix* content = config->GetBundleProductMatrix(step.id, kLand);
        ASSERT_TRUE(content) << step.id.str();
        double worth = Worth(content->currencies);
        for (const protobuf::Str& chest : content->gachaIds) worth += WorthOfChest(chest);
        EXPECT_GE(worth, Worth(step.cost)) << step.id.str();
    }
}

TEST_F(WorthTest, TribeCoinsBuyAboutTheSameOfEverything) {
    const auto check = [](const std::string& what, double gems, const CurrencyAmount& cost) {
        const double forEach = gems / static_cast<double>(cost.amount);
        EXPECT_GT(forEach, .1) << what;
        EXPECT_LT(forEach, 1) << what;
    };
    for (const InGameProduct& good : config->tribeMarketProducts) {
        const std::string id = good.name.empty() ? std::string(CurrencyId(good.currencyType)) : good.name.str();
        if (prices.contains(id)) check(good.id.str(), Worth(id, good.GetRewardAmount(kLand, *config)), *good.cost);
    }
    for (const ChestTemplate& chest : config->chests) {
        if (!chest.costInMarket.empty()) check(chest.chestId.str(), WorthOfChest(chest.chestId), chest.costInMarket[0]);
    }
}

TEST_F(WorthTest, LaterLevelsBringNoLess) {
    for (const AchievementSetTemplate& award : config->achievementSets) {
        std::map<std::string, int64_t> before;
        for (const AchievementInfo& level : award.achievements) {
            for (const CurrencyAmount& prize : level.rewards) {
                int64_t& known = before[prize.currencyTemplateId.str()];
                EXPECT_GE(prize.amount, known) << award.achivementSetId.str() << " " << level.requiredStatCount;
                known = prize.amount;
            }
        }
    }
    double before = 0;
    for (const CardSetTemplate* set : config->GetSortedCardSets()) {
        EXPECT_GE(Worth(set->rewardCurrencies), before) << set->cardSetId.str();
        before = Worth(set->rewardCurrencies);
    }
    for (const PetTemplate& pet : config->pets) {
        int32_t xp = 0;
        for (int32_t level = 1; const PetLevelMatrix* row = config->GetPetLevelMatrix(pet.petId, level); ++level) {
            EXPECT_GE(row->requiredXp, xp) << pet.petId.str() << " " << level;
            xp = row->requiredXp;
        }
    }
    for (const MetaGameTemplate& event : config->metaGames) {
        const auto* pig = dynamic_cast<const PiggyBankMetaGameTemplate*>(&event);
        if (!pig) continue;
        double content = 0;
        for (const PiggyBankGoal& goal : pig->goals) {
            EXPECT_GT(WorthOfKeys(goal.rewardKeys), content) << event.id.str() << " " << goal.pointsRequired;
            content = WorthOfKeys(goal.rewardKeys);
        }
    }
}

// Who has come far is not stopped by one level.
TEST_F(WorthTest, NoLevelOfAnEventAsksForMuchMoreThanTheOneBefore) {
    for (const MetaGameTemplate& event : config->metaGames) {
        const auto behaviour = MetaGame::Of(event);
        int32_t before = 0;
        for (const MetaGameReward& level : behaviour ? behaviour->GetAllRewards() : MetaGame::Levels()) {
            EXPECT_TRUE(before == 0 || level.progressAmountCost <= 3 * before) << event.id.str() << " " << level.level;
            before = level.progressAmountCost;
        }
    }
    std::set<int64_t> videos;  // of the day's pool
    for (const CurrencyAdRewardMatrix& row : config->currencyAdRewardMatrix) {
        if (row.requiredAmount > 0) videos.insert(row.requiredAmount);
    }
    ASSERT_FALSE(videos.empty());
    EXPECT_LE(*videos.rbegin(), 3 * *videos.begin());
}

TEST_F(WorthTest, ABetterPlaceWinsMore) {
    for (const MetaGameTemplate& event : config->metaGames) {
        const auto behaviour = MetaGame::Of(event);
        const ITournamentMetaGame* tournament = behaviour ? behaviour->AsTournament() : nullptr;
        if (!tournament) continue;
        std::map<int32_t, double> byPlace;
        for (const TournamentRewards& row : tournament->GetTournamentRewards()) {
            byPlace[row.minPosition] = WorthOfKeys(row.rewardKeys);
        }
        double before = std::numeric_limits<double>::max();
        for (const auto& [place, worth] : byPlace) {
            EXPECT_LT(worth, before) << event.id.str() << " " << place;
            before = worth;
        }
    }
}

TEST_F(WorthTest, TheGoldenWheelIsWorthItsTicket) {
    const std::string coins(CurrencyId(CurrencyType::Standard));
    const WheelRewardInfo* wheel = config->GetWheelRewardInfoById(config->GetLandById(kLand)->wheelRewardSetId);
    ASSERT_TRUE(wheel);
    double worth = 0, weights = 0;
    std::multiset<int64_t> free, gold;
    for (const WheelReward& prize : wheel->wheelRewards) {
        (prize.isIapReward ? gold : free).insert(prize.currencyAmount);
        if (!prize.isIapReward) continue;
        worth += Worth(coins, prize.currencyAmount) * prize.weight;
        weights += prize.weight;
    }
    const double ticket = Worth(CurrencyId(CurrencyType::LuckySpinGoldTicket), 1);
    EXPECT_GT(worth / weights, ticket / 2);
    EXPECT_LT(worth / weights, ticket * 3);
    EXPECT_TRUE(std::ranges::equal(gold, free, std::greater<>())) << "each prize is above that of the free wheel";
}

// "spins60" pays 60 spins: whoever writes a prize goes by the name.
TEST_F(WorthTest, RewardKeysPayWhatTheySay) {
    int named = 0;
    for (const RewardMatrix& row : config->rewardMatrix) {
        const std::string id = row.rewardIdAndLandOrder.str();
        const std::string key = id.substr(0, id.find('-'));
        const size_t digits = key.find_first_of("0123456789");
        const std::string what = key.substr(0, digits);
        if (what != "energy" && what != "spins" && what != "gems" && what != "tribeCoins") continue;
        EXPECT_EQ(std::to_string(row.amount), key.substr(digits)) << id;
        ++named;
    }
    EXPECT_GT(named, 0);
}

TEST_F(WorthTest, NoLandIsMuchCheaperThanTheOneBefore) {
    int64_t before = 0;
    for (const LandTemplate* land : config->GetSortedLandTemplates()) {
        EXPECT_GE(land->totalBuildingCost, before) << land->order;
        before = land->totalBuildingCost;
    }
}
