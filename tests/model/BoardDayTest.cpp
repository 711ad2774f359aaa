// A simple player on the real rules and tables for a day: he is never stuck, and never done.
#include "config/MergeItems.h"
#include "engine/device/Device.h"
#include "game/quests/QuestCommands.h"
#include "game/quests/QuestRules.h"
#include "model/BoardCommands.h"
#include "model/GameLogicHandler.h"
#include "model/LandHelper.h"
#include "model/MergeItemService.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "net/AskServer.h"
#include "schema/board.h"
#include "schema/land_progress.h"
#include "schema/lands.h"
#include "schema/model_types.h"
#include "schema/quests.h"
#include "tests/model/RulesTest.h"

namespace {

using Item = MergeItemService::Item;

class BoardDayTest : public RulesTest {
protected:
    BoardDayTest() : RulesTest(nullptr, R"({"coreInfo": {}, "gameData": {}, "social": {}, "stats": {}})") {
        Time::SetDeviceClock([this] { return clockMs; });
        server->trouble.responseSeconds = 0;
        Shared<PlayerTO> player = protobuf::MessageReader::Read<PlayerTO>(*Resources::Read("readyplayer.bytes"));
        player->gameData->lastClaimedFreeEnergies = clockMs;
        context.SetPlayerAndInitComponents(player, {});
    }
    ~BoardDayTest() override { Time::SetDeviceClock({}); }

    PlayerTO& Player() { return *context.player; }
    PlayerGameDataTO& GameData() { return *Player().gameData; }
    int64_t Balance(CurrencyType type) {
        return context.playerCurrencyService->GetTotalAvailableCurrencyAmount(*Player().coreInfo, type);
    }
    template <class Command>
    auto Ask(const std::shared_ptr<Command>& command) {
        context.gameRpcService->ExecuteCmd(command);
        run.Advance(0.05);
        return command->response;
    }

    int Wanted(const std::string& itemId) {  // by all quests together
        int wanted = 0;
        for (const protobuf::Str& questId : GameData().activeQuests) {
            const auto& items = context.Config().GetQuestById(questId)->itemLevelsRequired;
            wanted += static_cast<int>(std::count(items.begin(), items.end(), itemId));
        }
        return wanted;
    }
    int Spare(const std::string& itemId) {
        const auto open = PlayerService::GetAllOpenMergeItemsWithID(GameData(), itemId);
        return static_cast<int>(open.size()) - Wanted(itemId);
    }

    bool Deliver();
    bool Use();
    bool Merge();
    bool IsUseful(const MergeItemTO& generator);
    bool Dispense();
    bool Sell();
    void Build();
    bool Step();

    MergeItemService& board = *context.mergeItemService;
    int64_t clockMs = 1'760'000'000'000;
    int delivered = 0;
};

bool BoardDayTest::Deliver() {
    for (const protobuf::Str& questId : protobuf::List<protobuf::Str>(GameData().activeQuests)) {
        const QuestTemplate& quest = *context.Config().GetQuestById(questId);
        std::vector<Item> items;
        for (const protobuf::Str& wanted : quest.itemLevelsRequired) {
            for (size_t i = 0; i < GameData().mergeItems.size(); ++i) {
                Item item = GameData().mergeItems.At(i);
                const bool isTaken = std::find(items.begin(), items.end(), item) != items.end();
                if (isTaken || item->mergeItemStatus != MergeItemStatus::Open || wanted != item->groupIdAndLevel())
                    continue;
                items.push_back(item);
                break;
            }
        }
        if (items.size() != quest.itemLevelsRequired.size() || !DeliverQuest(context, quest, items)) continue;
        ++delivered;
        GameData().activeQuests = Ask(std::make_shared<GetQuestsCommand>())->activeQuests;
        return true;
    }
    return false;
}

bool BoardDayTest::Use() {
    for (size_t i = 0; i < GameData().mergeItems.size(); ++i) {
        if (board.UseCurrencyItem(GameData().mergeItems.At(i), nullptr)) return true;
    }
    return board.DoesGridHaveEmptySpaces() && board.AddNextCrateToGridFromHolder();
}

// What a quest waits for is not merged on.
bool BoardDayTest::Merge() {
    const auto& items = GameData().mergeItems;
    for (size_t i = 0; i < items.size(); ++i) {
        Item item = items.At(i);
        for (size_t other = 0; other < items.size(); ++other) {
            if (!items[other].CanMerge(*item, context.Config())) continue;
            const int needed = items[other].mergeItemStatus == MergeItemStatus::Open ? 2 : 1;
            if (item->mergeItemStatus != MergeItemStatus::Open || Spare(item->groupIdAndLevel()) < needed) continue;
            const auto drop = board.DropItem(item, *items[other].position);
            if (drop.result != DropResult::Merged) continue;
            board.PostSuccessfulMergeActions(drop.receiver);
            return true;
        }
    }
    return false;
}

// Whether it brings a chain of which something is missing.
bool BoardDayTest::IsUseful(const MergeItemTO& generator) {
    const GameConfig& config = context.Config();
    const auto* kind = config.GetMergeGeneratorTemplate(std::as_const(generator.generatorInfo)->generatorId);
    for (const protobuf::Str& questId : GameData().activeQuests) {
        for (const protobuf::Str& wanted : config.GetQuestById(questId)->itemLevelsRequired) {
            for (const ItemWeight& weight : kind->itemWeights) {
                const bool isSameChain =
                    MergeItemHelper::GetID(weight.groupIdAndLevel) == MergeItemHelper::GetID(wanted);
                if (isSameChain && Spare(wanted.str()) < 0) return true;
            }
        }
    }
    return generator.IsCrate(config);
}

bool BoardDayTest::Dispense() {
    std::vector<Item> generators;
    for (size_t i = 0; i < GameData().mergeItems.size(); ++i) {
        Item item = GameData().mergeItems.At(i);
        if (item->IsGenerator() && item->mergeItemStatus == MergeItemStatus::Open) generators.push_back(item);
    }
    std::stable_partition(generators.begin(), generators.end(), [this](const Item& item) { return IsUseful(*item); });
    for (Item item : generators) {
        if (!board.CanItemBeUsed(*item)) board.TryRemoveMergeItemCooldown(item);
        auto result = board.DispenseItem(item).result;
        if (result == DispenseResult::NoOutputs) {
            const auto refill = std::make_shared<GetGeneratorCache>();
            refill->request.generatorPositions.Add(item->position->Clone());
            board.SendMoveOrGenerateMergeItemsAudit();
            for (const MergeItemTO& refilled : Ask(refill)->updatedGenerators) {
                item->generatorInfo->generatorOutputs = refilled.Clone()->generatorInfo->generatorOutputs;
            }
            result = board.DispenseItem(item).result;
        }
        if (board.IsUsedUp(*item)) board.DestroyGenerator(item);
        if (result == DispenseResult::Placed) return true;
    }
    return false;
}

// The cheapest thing that no quest wants.
bool BoardDayTest::Sell() {
    Item worst;
    for (size_t i = 0; i < GameData().mergeItems.size(); ++i) {
        Item item = GameData().mergeItems.At(i);
        const bool isFree = item->mergeItemStatus == MergeItemStatus::Open && board.IsMergeItemSellable(*item);
        if (!isFree || Spare(item->groupIdAndLevel()) < 1 || (worst && worst->level <= item->level)) continue;
        worst = item;
    }
    return worst && board.SellItem(worst);
}

void BoardDayTest::Build() {
    const GameConfig& config = context.Config();
    while (true) {
        const LandProgressTO& progress = *Player().coreInfo->landProgress;
        const LandTemplate& land = *config.GetLandById(progress.landNumber);
        const std::string cheapest = LandHelper::GetCheapestAvailableUpgradeID(progress, config);
        const auto feature = std::find_if(land.landFeatures.begin(), land.landFeatures.end(),
                                          [&](const LandFeatureTemplate& one) { return one.id == cheapest; });
        if (feature == land.landFeatures.end()) {
            if (!context.gameLogicHandler->GoToNextLandIfComplete({}, {})) return;
            run.Advance(0.05);
            continue;
        }
        const auto result = context.gameLogicHandler->UpgradeLand(land.order, feature->featureOrder);
        if (result.status != UpgradeLandResultStatus::NoError) return;
    }
}

// False: there is nothing that he could do.
bool BoardDayTest::Step() {
    return Deliver() || Use() || Merge() || Dispense() || (!board.DoesGridHaveEmptySpaces() && Sell());
}

}  // namespace

TEST_F(BoardDayTest, ThereIsAlwaysSomethingToDo) {
    constexpr int kSessions = 24;
    const int32_t firstLand = Player().coreInfo->landProgress->landNumber;
    for (int session = 0; session < kSessions; ++session) {
        SCOPED_TRACE(session);
        clockMs += 3'600'000;
        context.gameLogicHandler->AddFreeEnergy();
        int steps = 0;
        while (steps < 5'000 && Step()) ++steps;
        EXPECT_LT(steps, 5'000) << "he never comes to an end";
        EXPECT_EQ(Balance(CurrencyType::Energy), 0) << "he is stuck";
        EXPECT_GT(steps, 10);
        EXPECT_FALSE(GameData().activeQuests.empty());
        Build();
    }
    EXPECT_GT(delivered, kSessions) << "all guests want what he cannot make";
    EXPECT_GT(Player().coreInfo->landProgress->landNumber, firstLand);
}
