// What the merge board needs from the server: outputs for its generators, what merges bring besides, and crates for
// items that the player has won.
#include "model/BoardRecord.h"
#include "offline/Audits.h"
#include "offline/BoardItems.h"
#include "offline/Crates.h"
#include "schema/board_audits.h"
#include "schema/board_requests.h"
#include "schema/config_types.h"
#include "schema/items.h"
#include "schema/model_types.h"

using protobuf::Make;

namespace {

int MissingOutputs(const GeneratorTemplate& generator, const GeneratorInfo& info) {
    const int held = static_cast<int>(info.generatorOutputs.size());
    const int capacity = generator.maxCapacity;
    if (generator.cooldownLengthMins >= 1) return (capacity < 1 ? generator.cacheReqSize : capacity) - held;
    if (generator.generatorTemplateType != GeneratorTemplateType::Destroyable) return generator.cacheReqSize;
    return capacity - static_cast<int>(info.generatedAmount) - held;
}

// None when it is full, or there is no generator.
Shared<MergeItemTO> Refill(const Position& position, const OfflineGame& game) {
    const Shared<MergeItemTO> item = BoardRecord::ItemAt(*game.player.gameData, position);
    const GeneratorTemplate* generator =
        item && item->generatorInfo ? game.config.GetMergeGeneratorTemplate(item->generatorInfo->generatorId) : nullptr;
    const int missing = generator ? MissingOutputs(*generator, *item->generatorInfo) : 0;
    if (missing <= 0) return {};
    Shared<MergeItemTO> refilled = item->Clone();
    AddOutputs(game.config, *generator, missing, *refilled->generatorInfo);
    return refilled;
}

}  // namespace

static void CountDispensed(const MoveOrGenerateMergeItemsAudit& moves, OfflineGame& game) {
    const auto isDispensed = [](const MergeItemTO& item) {
        return item.mergeItemSource == MergeItemSource::GeneratorGen;
    };
    game.Count(StatType::Generate, std::ranges::count_if(moves.generatedItems, isDispensed));
}
OFFLINE_AUDIT(MoveOrGenerateMergeItems, CountDispensed)

// A full generator is left out, and the others are filled.
static Shared<RespGetGeneratorCache> AnswerGeneratorCache(const ReqGetGeneratorCache& request, OfflineGame& game) {
    Shared<RespGetGeneratorCache> response = Make<RespGetGeneratorCache>();
    for (const Position& position : request.generatorPositions) {
        const Shared<MergeItemTO> refilled = Refill(position, game);
        if (!refilled) continue;
        response->updatedGenerators.Add(refilled);
        const size_t held =
            BoardRecord::ItemAt(*game.player.gameData, position)->generatorInfo->generatorOutputs.size();
        // Until the answer is there the player may merge it away, or take more out of it.
        game.Owe([refilled, held](PlayerTO& record) {
            Shared<MergeItemTO> item = BoardRecord::ItemAt(*record.gameData, *refilled->position);
            const GeneratorInfo& drawn = *refilled->generatorInfo;
            if (!item || !item->generatorInfo || item->generatorInfo->generatorId != drawn.generatorId) return;
            auto& outputs = item->generatorInfo->generatorOutputs;
            for (size_t i = held; i < drawn.generatorOutputs.size(); ++i) {
                outputs.Add(drawn.generatorOutputs[i].Clone());
            }
        });
    }
    if (response->updatedGenerators.empty()) response->status = GetGeneratorCacheRespCode::NoItemCanBeGenerated;
    return response;
}
OFFLINE_ANSWER(GetGeneratorCache, AnswerGeneratorCache)

static Shared<RespGetMergeItemGenerationCache> AnswerMergeBonuses(const ReqGetMergeItemGenerationCache& request,
                                                                  OfflineGame& game) {
    Shared<RespGetMergeItemGenerationCache> response = Make<RespGetMergeItemGenerationCache>();
    const int stored = game.config.root->mergeBoardConfig->numberOfMergeGenerationResultsToStore;
    const auto& left = request.mergeGeneratesItemIdsBefore;  // the client takes one with each merge
    const auto drawn = DrawMergeBonuses(game.player, game.config, game.nowMs, stored - static_cast<int>(left.size()));
    response->mergeGeneratesItemIds = response->refilledMergeGeneratesItemIds = drawn;
    game.player.gameData->mergeGeneratesItemIds = left;
    game.Owe([drawn](PlayerTO& record) {
        auto& known = record.gameData->mergeGeneratesItemIds;
        known.insert(known.end(), drawn.begin(), drawn.end());
    });
    return response;
}
OFFLINE_ANSWER(GetMergeItemGenerationCache, AnswerMergeBonuses)

static Shared<RespPackRewardItemsToCrate> PackRewardItems(const ReqPackRewardItemsToCrate&, OfflineGame& game) {
    const auto& items = std::as_const(game.player).gameData->rewardedItems;
    if (items.empty()) return Refused(PackRewardItemsStatus::Error);
    auto response = Make<RespPackRewardItemsToCrate>();
    response->rewardCrates.Add(MakeRewardCrate(game.config, items));
    game.Owe(response->rewardCrates);
    game.Owe(
        [take = BoardRecord::TakeRewardedItems(*game.player.gameData)](PlayerTO& record) { take(*record.gameData); });
    return response;
}
OFFLINE_ANSWER(PackRewardItemsToCrate, PackRewardItems)
