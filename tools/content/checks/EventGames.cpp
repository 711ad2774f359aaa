// What the events that are games of their own need to be played to their end.
#include "../Checks.h"
#include "schema/board.h"
#include "schema/config_types.h"
#include "schema/currency_types.h"
#include "schema/event_games.h"
#include "schema/events.h"
#include "schema/lands.h"
#include "schema/rewards.h"
#include "schema/shop.h"
#include "schema/tournaments.h"

namespace {

template <class Event>
std::vector<const Event*> EventsOf(const GameConfig& config) {
    std::vector<const Event*> events;
    for (const MetaGameTemplate& event : config.metaGames) {
        if (const auto* one = dynamic_cast<const Event*>(&event)) events.push_back(one);
    }
    return events;
}

// How often fruits can be used until all boxes are full. Each time brings a basket.
int64_t BasketsToGet(const FruitLottoTournamentMetaGameTemplate& lotto, const GameConfig& config) {
    int64_t baskets = 0;
    std::set<std::string> counted;  // the last item stands for two of those before
    for (const ItemLevelTemplate& item : config.itemLevels) {
        if (item.rewardKeyForGainCurrency.empty()) continue;
        const CurrencyAmount* fruit = config.GetRewardKeyCurrencyAmount(item.rewardKeyForGainCurrency, 1);
        if (fruit && !counted.insert(fruit->currencyTemplateId.str()).second) continue;
        int64_t wanted = 0;
        for (const MetaGameReward& column : lotto.columnRewards) {
            for (const CurrencyAmount& cost : column.cost) {
                const bool isMeant = fruit && fruit->amount > 0 && cost.currencyTemplateId == fruit->currencyTemplateId;
                if (isMeant) wanted = std::max<int64_t>(wanted, cost.amount);
            }
        }
        if (wanted > 0) baskets += (wanted + fruit->amount - 1) / fruit->amount;
    }
    return baskets;
}

}  // namespace

// Boards count balances by their type, so that must be that of the currency named.
CONFIG_CHECK(EventCurrencies) {
    const auto need = [&](const MetaGameTemplate& event, const protobuf::Str& id, CurrencyType type) {
        At("metaGames", event.id);
        const CurrencyTemplate* currency = config.GetCurrencyById(id);
        Need(currency && currency->currencyType == type,
             "counts \"" + id.str() + "\", but its screens a currency of the type " + protobuf::NameOf(type));
    };
    for (const auto* bingo : EventsOf<BingoTournamentMetaGameTemplate>(config))
        need(*bingo, bingo->associatedCurrency, CurrencyType::BingoTournamentPoints);
    for (const auto* balls : EventsOf<BingoTournamentVersion2MetaGameTemplate>(config))
        need(*balls, balls->associatedCurrency, CurrencyType::BingoBall);
    for (const auto* lotto : EventsOf<FruitLottoTournamentMetaGameTemplate>(config))
        need(*lotto, lotto->associatedCurrency, CurrencyType::LottoEvent);
    for (const auto* eggs : EventsOf<PickOrBankMetaGameTemplate>(config)) {
        need(*eggs, eggs->associatedCurrency, CurrencyType::PickOrBankTicket);
        need(*eggs, eggs->associatedSpecialTokenCurrency, CurrencyType::PickOrBankSpecialToken);
    }
    for (const auto* boxes : EventsOf<DealOrNoDealMetaGameTemplate>(config)) {
        need(*boxes, boxes->associatedCurrency, CurrencyType::DealOrNoDealTicket);
        need(*boxes, boxes->associatedSpecialTokenCurrency, CurrencyType::DealOrNoDealSpecialToken);
        need(*boxes, boxes->associatedTournamentCurrency, CurrencyType::DealOrNoDealTournamentToken);
    }
}

CONFIG_CHECK(EventScreens) {
    const auto need = [&](const std::string& path, const protobuf::Str& name) {
        Need(name.empty() || folder.HasTemplate(path + name.str()),
             "has a screen that nobody drew: write ui/" + path + name.str() + ".ui");
    };
    for (const MetaGameTemplate& event : config.metaGames) {
        At("metaGames", event.id);
        need("UI/MetaGame/", event.dialogPrefabName);
        need("UI/MetaGame/MetaGameButtons/", event.buttonPrefabName);
        const auto* journey = dynamic_cast<const PlatformMetaGameTemplate*>(&event);
        if (!journey) continue;
        Need(!journey->gamePrefab.empty(), "needs a gamePrefab, its board");
        need("UI/MetaGame/Christmas/", journey->gamePrefab);
        need("PlatformGame/PlatformGameDialog_", journey->iconName);
    }
}

// A spin always goes on, and each prize lies where one comes by.
CONFIG_CHECK(EventPlatforms) {
    for (const auto* journey : EventsOf<PlatformMetaGameTemplate>(config)) {
        At("metaGames", journey->id);
        const auto leadOn = [](const protobuf::MessageList<RandomResultWeight>& results) {
            return !results.empty() &&
                   std::all_of(results.begin(), results.end(),
                               [](const RandomResultWeight& result) { return result.amount > 0 && result.weight > 0; });
        };
        Need(leadOn(journey->boardStepResultWeights) && leadOn(journey->attackResultWeights),
             "needs boardStepResultWeights and attackResultWeights, each with a weight and an amount above 0");
        for (const RandomResultWeight& hits : journey->attackResultWeights) {
            NeedSprite("GameJourney", "throw_" + std::to_string(hits.amount));  // on the wheel
        }
        Need(journey->totalPlatformAmount > 0 && journey->finalBossHealth > 0 && journey->finalBossReward,
             "needs a totalPlatformAmount, a finalBossHealth and a finalBossReward");
        for (const MetaGameReward& reward : journey->passPlatformRewards) {
            Need(reward.level >= 0 && reward.level <= journey->totalPlatformAmount,
                 "has a prize at " + std::to_string(reward.level) + ", where no platform is");
        }
    }
}

CONFIG_CHECK(EventPrices) {
    const auto check = [&](const auto& events) {
        for (const auto* event : events) {
            At("metaGames", event->id);
            Need(event->requiredCurrencyAmountPerPlay > 0 && event->alternativeCurrencyToPlay &&
                     event->alternativeCurrencyToPlay->amount > 0,
                 "needs requiredCurrencyAmountPerPlay tickets, and an alternativeCurrencyToPlay for who has none");
            if constexpr (requires { event->costToContinueAfterLose; }) {
                Need(event->costToContinueAfterLose && event->costToContinueAfterLose->amount > 0,
                     "needs a costToContinueAfterLose");
            }
        }
    };
    check(EventsOf<PickOrBankMetaGameTemplate>(config));
    check(EventsOf<EasterBunnyMetaGameTemplate>(config));
    check(EventsOf<DealOrNoDealMetaGameTemplate>(config));
    check(EventsOf<PickShufflePacketMetaGameTemplate>(config));
}

CONFIG_CHECK(EventRankings) {
    const auto check = [&](const auto& events) {
        for (const auto* event : events) {
            At("metaGames", event->id);
            for (const TournamentRewards& prize : event->tournamentRewards) {
                Need(prize.minPosition < event->playersPerLeaderboard,
                     "pays up to place " + std::to_string(prize.minPosition) +
                         ", but shows that only with more playersPerLeaderboard");
            }
        }
    };
    check(EventsOf<TournamentMetaGameTemplate>(config));
    check(EventsOf<BingoTournamentMetaGameTemplate>(config));
    check(EventsOf<BingoTournamentVersion2MetaGameTemplate>(config));
    check(EventsOf<PickOrBankMetaGameTemplate>(config));
    check(EventsOf<EasterBunnyMetaGameTemplate>(config));
    check(EventsOf<DealOrNoDealMetaGameTemplate>(config));
    check(EventsOf<PickShufflePacketMetaGameTemplate>(config));
}

CONFIG_CHECK(EventPicks) {
    for (const auto* eggs : EventsOf<PickOrBankMetaGameTemplate>(config)) {
        At("metaGames", eggs->id);
        int next = 0;
        bool canWin = false;
        for (const PickWeight& pick : eggs->pickWeights) {
            // The record of a round keeps such a number, or a higher one for a round that counts twice
            Need(pick.id == ++next, "needs pickWeights numbered 1, 2, 3 ... without a gap");
            canWin |= !pick.isLosingPick && !pick.rewardKeys.empty();
        }
        Need(canWin, "needs one of the pickWeights to win something");
        Need(eggs->goldenRoundsFactor >= 1 && eggs->specialTokenMultiplier >= 2,
             "needs a goldenRoundsFactor of 1 and a specialTokenMultiplier of 2, or more");
    }
    for (const auto* packets : EventsOf<PickShufflePacketMetaGameTemplate>(config)) {
        At("metaGames", packets->id);
        for (const int dealt : {1, 3, 5, 9, 10}) {
            Need(packets->pickWeights.Contains(dealt),
                 "lacks " + std::to_string(dealt) + " among its pickWeights, which the offline server deals");
        }
        Need(packets->amountOfPicking > 0 && packets->amountOfPicking <= packets->amountOfPacket,
             "needs an amountOfPicking up to its amountOfPacket");
    }
    for (const auto* burrows : EventsOf<EasterBunnyMetaGameTemplate>(config)) {
        At("metaGames", burrows->id);
        int last = 0;
        for (const MetaGameRandomReward& round : burrows->rewards) {
            Need(round.level > last && !round.pickWeights.empty(),
                 "needs rewards in ascending order, with pickWeights");
            last = round.level;
        }
        Need(burrows->percentageChanceOfLossPerRound.size() == burrows->rewards.size(),
             "needs a percentageChanceOfLossPerRound for each of its rewards");
    }
    for (const auto* boxes : EventsOf<DealOrNoDealMetaGameTemplate>(config)) {
        At("metaGames", boxes->id);
        for (int level = 1; level <= boxes->totalBoxAmount; ++level) {
            const MetaGameReward* reward = boxes->rewards.Find(level);
            Need(reward && !reward->rewardkeys.empty() &&
                     (reward->rewardSize == RewardSize::Small || reward->rewardSize == RewardSize::Large),
                 "needs a reward " + std::to_string(level) + ", Small or Large: there is one for each box");
        }
    }
}

CONFIG_CHECK(EventBoards) {
    for (const auto* bingo : EventsOf<BingoTournamentMetaGameTemplate>(config)) {
        At("metaGames", bingo->id);
        Need(!bingo->tokenSprites.empty() && bingo->currencyAmountRequiredToCallBingo > 0,
             "needs tokenSprites and a currencyAmountRequiredToCallBingo");
        for (const auto& token : bingo->tokenSprites) NeedSprite(bingo->spritesheet, token);
    }
    for (const auto* balls : EventsOf<BingoTournamentVersion2MetaGameTemplate>(config)) {
        At("metaGames", balls->id);
        int last = 0;
        for (const BingoBallIconNumber& ball : balls->bingoBallIconNumbers) {
            Need(ball.maxNumber > last, "needs bingoBallIconNumbers in ascending order of maxNumber");
            NeedSprite(balls->spritesheet, ball.iconName);
            last = ball.maxNumber;
        }
        Need(last > 0, "needs bingoBallIconNumbers");
        for (int line = 1; line <= 10; ++line) {
            Need(balls->rewards.Contains(line), "pays nothing for line " + std::to_string(line) + " of 10");
        }
    }
    for (const auto* lotto : EventsOf<FruitLottoTournamentMetaGameTemplate>(config)) {
        At("metaGames", lotto->id);
        Need(lotto->requireNewMetaGameProgressFromServer, "needs requireNewMetaGameProgressFromServer");
        int column = 0;
        for (const MetaGameReward& reward : lotto->columnRewards) {
            Need(reward.level == column++ && !reward.cost.empty(), "needs columnRewards 0, 1, 2 ..., each with a cost");
        }
        const int64_t baskets = BasketsToGet(*lotto, config);
        Need(lotto->currencyAmountRequiredToCallBingo <= baskets,
             "needs a currencyAmountRequiredToCallBingo up to " + std::to_string(baskets) +
                 ": so many baskets come with what its boxes take");
    }
    for (const auto* jigsaw : EventsOf<JigsawLottoTournamentMetaGameTemplate>(config)) {
        At("metaGames", jigsaw->id);
        Need(jigsaw->requireNewMetaGameProgressFromServer,
             "needs requireNewMetaGameProgressFromServer: only the server says which picture it is");
        const int pieces = jigsaw->width * jigsaw->height;
        int last = 0;
        for (const MetaGameReward& stage : jigsaw->stageRewards) {
            Need(stage.level > last && stage.level <= pieces,
                 "needs stageRewards in ascending order, up to all pieces");
            Need(!stage.cost.empty() && stage.cost[0].amount == stage.level,
                 "needs " + std::to_string(stage.level) + " pieces as the cost of that stage");
            last = stage.level;
        }
        Need(!jigsaw->jigsawImages.empty(), "needs jigsawImages");
        for (const SpriteGroup& picture : jigsaw->jigsawImages) {
            for (int piece = 1; piece <= pieces; ++piece) {
                NeedSprite(picture.spritesheet,
                           picture.spriteNamePrefix.str() + (piece < 10 ? "0" : "") + std::to_string(piece));
            }
        }
    }
    for (const auto* journey : EventsOf<PlatformMetaGameTemplate>(config)) {
        At("metaGames", journey->id);
        Need(journey->totalPlatformAmount > 0 && journey->finalBossHealth > 0 && journey->finalBossReward,
             "needs a totalPlatformAmount, a finalBossHealth and a finalBossReward");
        for (const auto* results : {&journey->boardStepResultWeights, &journey->attackResultWeights}) {
            int64_t weights = 0;
            for (const RandomResultWeight& result : *results) {
                weights += result.weight;
                Need(result.amount > 0, "has a result that leads nowhere: give it an amount");
            }
            Need(weights > 0, "needs boardStepResultWeights and attackResultWeights");
        }
        for (const MetaGameReward& reward : journey->passPlatformRewards) {
            Need(reward.level < journey->totalPlatformAmount, "has a reward where its last opponent stands");
        }
    }
}

CONFIG_CHECK(ScratchCards) {
    for (const auto* cards : EventsOf<ScratchCardMetaGameTemplate>(config)) {
        At("metaGames", cards->id);
        Need(!cards->potentialCards.empty(), "needs potentialCards");
        for (const ScratchCard& card : cards->potentialCards) {
            const std::string row = card.cardRewardsId.str() + "-1";
            const ScratchCardRewardMatrix* prizes = config.scratchCardRewardMatrix.Find(row);
            Need(prizes && static_cast<int>(prizes->rewardKeys.size()) >= cards->numberOfPrizes,
                 "needs " + row + " in scratchCardRewardMatrix, with a reward key for each of " +
                     std::to_string(cards->numberOfPrizes) + " prizes");
        }
    }
}

CONFIG_CHECK(EventOffers) {
    for (const auto* ladder : EventsOf<LadderMetaGameTemplate>(config)) {
        At("metaGames", ladder->id);
        bool hasGift = false;
        for (const LadderStage& stage : ladder->stages) {
            const std::string id = stage.bundleId.str();
            const InGameCurrencyBundleProduct* inGame = config.inGameBundles.Find(id);
            Need(stage.inAppPurchase ? config.bundles.Contains(id) : inGame != nullptr,
                 "has a stage with " + id + ", which is not in " + (stage.inAppPurchase ? "bundles" : "inGameBundles"));
            Need(stage.numberInStage > 0, "needs a numberInStage for " + id);
            Need(config.GetBundleProductMatrix(id, 1), "sells " + id + " empty: add it to bundleProductsMatrix");
            hasGift |= inGame && inGame->cost.empty();
        }
        Need(hasGift, "needs a stage that costs nothing");
    }
    for (const auto* bank : EventsOf<PiggyBankMetaGameTemplate>(config)) {
        At("metaGames", bank->id);
        Need(bank->mergeIntervalMakeProgress > 0 && bank->piggyBankPointsPerMerge > 0,
             "never fills: it needs mergeIntervalMakeProgress and piggyBankPointsPerMerge");
        const IAPProduct* product = config.GetIAPProductById(bank->productId);
        Need(product && product->name == "PiggyBankProduct", "needs a productId whose name is PiggyBankProduct");
        for (const PiggyBankGoal& goal : bank->goals) Need(!goal.rewardKeys.empty(), "has a goal without rewardKeys");
    }
    for (const auto* pass : EventsOf<TravelPassMetaGameTemplate>(config)) {
        At("metaGames", pass->id);
        Need(config.GetIAPProductById(pass->productId), "needs a productId");
    }
}

CONFIG_CHECK(SpecialLands) {
    for (const auto* event : EventsOf<SpecialLandMetaGameTemplate>(config)) {
        At("metaGames", event->id);
        const LandTemplate* land = config.specialLands.Find(event->associatedSpecialLandOrder);
        Need(land && land->specialLandMetaGameId == event->id,
             "needs a land of its own: see economy/specialLands.json");
        if (!land) continue;
        for (const LandFeatureTemplate& building : land->landFeatures) {
            const MetaGameReward* price = event->buildRewards.Find(building.featureOrder);
            Need(price && !price->cost.empty() && !price->rewardkeys.empty(),
                 "needs a cost and rewardkeys in buildRewards for building " + std::to_string(building.featureOrder));
            Need(building.levels.size() == 1, "has a building with several levels: it could be bought only once");
        }
    }
}
