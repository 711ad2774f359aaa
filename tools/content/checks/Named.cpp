// Rows that the game asks for by name, whatever else a table may hold.
#include <span>

#include "../Checks.h"
#include "schema/board.h"
#include "schema/chests.h"
#include "schema/currency.h"
#include "schema/currency_types.h"
#include "schema/events.h"
#include "schema/mini_games.h"
#include "schema/model_types.h"
#include "schema/rewards.h"
#include "schema/shop.h"
#include "schema/slot.h"

CONFIG_CHECK(NamedRows) {
    const auto need = [&](std::string_view name, const auto& table, const std::vector<std::string>& rows) {
        At(name, "all");
        for (const std::string& row : rows) Need(table.Contains(row), "need " + row + ": the game asks for it");
    };
    need("chests", config.chests, {"gold"});
    need("itemLevels", config.itemLevels,
         {"crate-1", "crateInitMeta-1", "mysBox-1", "mysBox-2", "mysBox-3", "luckySpin-1", "actionSpawn-1", "spawn1-4",
          "spawn2-1", "b-1", "b-2", "b-3", "candy-1", "candy-5"});
    need("generators", config.generators, {"crate-level1"});
    need("metaGames", config.metaGames, {"TravelPass"});
    need("miniGames", config.miniGames, {"FruitMachine"});
    At("offlineRewards", "all");
    for (const int land : {1, 2}) {
        Need(config.offlineRewards.Contains(land), "need " + std::to_string(land) + ": the game asks for it");
    }
    need("notificationSchedules", config.notificationSchedules, {"Standard"});
    need("spinRewardSizes", config.spinRewardSizes, {"None", "ExtraSmall", "Small", "Medium", "Large", "ExtraLarge"});
    need("inGameProducts", config.inGameProducts,
         {"coinproducts3", "coinproducts5", "coinproducts6", "energyproduct3"});
    need("currencies", config.currencies,
         {"CS1_1_1star", "PeaceShieldSilver", "WildCard_Gold", "LottoFruit1", "LottoVegetable1"});

    // Any other kind of currency is found by the kind's name.
    std::vector<std::string> kinds;
    const protobuf::EnumInfo& types = EnumOf(CurrencyType::Standard);
    for (const auto& kind : std::span(types.values, static_cast<size_t>(types.count))) {
        const auto type = static_cast<CurrencyType>(kind.number);
        if (type != CurrencyType::Cards && type != CurrencyType::WildCard && type != CurrencyType::LottoFruit &&
            type != CurrencyType::LottoVegetable)
            kinds.push_back(kind.name);
    }
    need("currencies", config.currencies, kinds);
}

CONFIG_CHECK(MiniGames) {
    for (const MiniGameTemplate& game : config.miniGames) {
        At("miniGames", game.id);
        std::set<int> places;
        for (const PrizeWeight& prize : game.prizeWeights) places.insert(prize.position);
        Need(places == std::set<int>({0, 1, 2, 3, 4, 5, 6, 7}) && game.prizeWeights.size() == 8,
             "needs eight prizeWeights with the positions 0 to 7: its ring has as many places");
        Need(game.costToReplay && game.costToReplay->amount > 0, "needs a costToReplay");
    }
    for (const MiniGamePrize& prize : config.miniGamePrizes) {
        At("miniGamePrizes", prize.id);
        Need(!prize.rewardKeys.empty() || !prize.rewardItems.empty() || !prize.rewardChests.empty() ||
                 prize.gameStateAfterClaiming != GameState::Base,
             "brings nothing");
    }
}
