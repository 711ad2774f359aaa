// Actions, which run in the step in which the player taps.

#include "Bench.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "codec/Codec.h"
#include "devtools/GameFolder.h"
#include "devtools/GameRun.h"
#include "game/lands/BuildingActions.h"
#include "model/PlayerCurrencyService.h"
#include "schema/currency_types.h"
#include "schema/items.h"
#include "schema/land_progress.h"
#include "schema/lands.h"
#include "start/MockGameRpcService.h"
#include "ui/main/GameLogicHandler.h"

namespace {

// A player who has played for a while: a full board, some hundred balances.
Shared<PlayerTO> Player(const GameConfig& config) {
    Shared<PlayerTO> player = protobuf::Make<PlayerTO>();
    protobuf::MergeFromJson(*player, R"({"coreInfo": {"landProgress": {"landNumber": 20}}, "gameData": {}, "social": {},
                                         "stats": {}})");
    for (const CurrencyTemplate& currency : config.currencies) {
        PlayerCurrencyService().TopUpCurrency(*player->coreInfo, currency.id, 1'000'000'000'000);
    }
    constexpr int kCells = 63;
    for (int i = 0; i < kCells; ++i) {
        MergeItemTO& item = player->gameData->mergeItems.Add();
        item.groupId = "tree";
        item.level = 1 + i % 5;
    }
    return player;
}

void Run() {
    const GameFolder folder{"tallowbay-actions-bench"};
    GameRun run({.assetsFolder = ASSETS_FOLDER, .dataFolder = folder.path, .seed = 1});
    GlobalContext& context = run.Context();
    context.StartGameService<MockGameRpcService>();
    context.SetPlayerAndInitComponents(Player(context.Config()), {});
    GameLogicHandler& logic = *context.gameLogicHandler;
    LandProgressTO& progress = *context.player->coreInfo->landProgress;
    const LandTemplate& land = *context.Config().GetLandById(progress.landNumber);

    int upgrades = 0;
    const auto buildLand = [&] {
        progress.featureProgress.clear();
        upgrades = 0;
        for (const LandFeatureTemplate& feature : land.landFeatures) {
            while (BuildingActions::UpgradeLand(context, land.order, feature.featureOrder).status ==
                   UpgradeLandResultStatus::NoError) {
                ++upgrades;
            }
        }
    };
    const double landMs = Median(31, [&] { return Milliseconds(buildLand); });
    if (upgrades == 0) throw std::runtime_error("nothing was built");
    Report("logic.land_upgrade", landMs / upgrades * 1000, "us");

    // An hour at a time: energy and spins come back and are spent, and one building rises.
    const auto day = [&] {
        progress.featureProgress.clear();
        PlayerCoreTO& core = *context.player->coreInfo;
        for (int hour = 0; hour < 24; ++hour) {
            context.serverTime->AddDebugMinutes(60);
            for (const CurrencyType type : {CurrencyType::Energy, CurrencyType::Spins}) {
                context.playerCurrencyService->GetCurrency(core, type)->amount = 0;
            }
            logic.AddFreeEnergy();
            context.gameLogicHandler->GiveFreeSlotSpins();
            const size_t next = static_cast<size_t>(hour) % land.landFeatures.size();
            if (BuildingActions::UpgradeLand(context, land.order, land.landFeatures[next].featureOrder).status !=
                UpgradeLandResultStatus::NoError) {
                throw std::runtime_error("nothing was built");
            }
        }
    };
    Report("logic.day",
           Median(31,
                  [&] {
                      const double ms = Milliseconds(day);
                      run.Advance(2);  // the answers
                      return ms;
                  }),
           "ms");
}
const BenchGroup group("actions", Run);

}  // namespace
