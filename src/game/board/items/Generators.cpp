// What comes out of generators and crates. The server has drawn it ahead: the queue lies in the item.
#include "analytics/AnalyticsHelper.h"
#include "app/GameLogger.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "codec/Codec.h"
#include "engine/core/Join.h"
#include "game/board/items/MergeItemService.h"
#include "model/BoardRecord.h"
#include "model/PlayerCurrencyService.h"
#include "net/AskServer.h"
#include "schema/board.h"
#include "schema/board_audits.h"
#include "schema/board_requests.h"
#include "schema/config.h"
#include "schema/config_types.h"
#include "schema/currency_types.h"
#include "schema/model_types.h"

using protobuf::Make;

bool MergeItemService::InitNewGeneratorInfo(MergeItemTO& item) const {
    return BoardRecord::InitNewGeneratorInfo(item, globalContext.Config());
}

bool MergeItemService::IsUsedUp(const MergeItemTO& item) const {
    const GeneratorInfo& info = *item.generatorInfo;
    const GeneratorTemplate* generator = globalContext.Config().GetMergeGeneratorTemplate(info.generatorId);
    if (!generator) return false;
    if (generator->generatorTemplateType == GeneratorTemplateType::Crate) return info.generatorOutputs.empty();
    return generator->generatorTemplateType == GeneratorTemplateType::Destroyable &&
           info.generatedAmount >= generator->maxCapacity;
}

// Outputs that the configuration lacks would block the others for good.
const ItemLevelTemplate* MergeItemService::NextOutput(Item generator) {
    auto& outputs = generator->generatorInfo->generatorOutputs;
    while (!outputs.empty()) {
        const auto& itemIds = std::as_const(outputs)[0].groupIdAndLevelList;
        const std::string itemId = itemIds.empty() ? std::string() : itemIds[0].str();
        if (const ItemLevelTemplate* level = globalContext.Config().GetMergeItemLevelById(itemId)) return level;
        const GeneratorTemplate* kind =
            globalContext.Config().GetMergeGeneratorTemplate(std::as_const(generator->generatorInfo)->generatorId);
        GameLogger::Warn("Generator(Type: " + (kind ? protobuf::NameOf(kind->generatorTemplateType) : "") + ", Pos:'" +
                         generator->position->ToString() + "') cannot output next item (" + itemId +
                         ") as its template doesn't exist.");
        outputs.Erase(0);
        RegisterGeneratorChanged(generator);
    }
    return nullptr;
}

MergeItemService::Dispensed MergeItemService::DispenseItem(Item generator) {
    if (!generator->IsGenerator() || generator->mergeItemStatus != MergeItemStatus::Open || IsUsedUp(*generator) ||
        !CanItemBeUsed(*generator) || HasGeneratorCooldownActive(*generator)) {
        return {DispenseResult::Waiting};
    }
    const Cell cell = GetClosestEmptyPosition(*generator->position);
    if (!cell) return {DispenseResult::GridFull};
    const ItemLevelTemplate* level = NextOutput(generator);
    if (!level) return {DispenseResult::NoOutputs};
    GeneratorInfo& info = *generator->generatorInfo;
    if (!generator->IsCrate(globalContext.Config())) {
        PlayerCoreTO& core = *globalContext.player->coreInfo;
        const PlayerCurrencyService& balances = *globalContext.playerCurrencyService;
        if (balances.ConsumeCurrency(core, CurrencyType::Energy, 1).status != ConsumeCurrencyStatus::Success) {
            return {DispenseResult::OutOfEnergy};
        }
        ++energySpent;
        globalContext.analyticsHelper->LogSpendCurrency("Generate", ListOf(CurrencyType::Energy, 1));
    }

    info.generatorOutputs.Erase(0);
    ++info.generatedAmount;
    if (info.generatorOutputs.empty()) info.lastTimeCooldownStart = globalContext.serverTime->NowMs();
    Item item = level->CreateMergeItemTO(cell->x, cell->y);
    InitNewGeneratorInfo(*item);
    item->mergeItemSource = MergeItemSource::GeneratorGen;
    item->sourceGeneratorId = info.generatorId;
    RecordNewItem(*item);
    RegisterGeneratorChanged(generator);
    AddMergeItem(item);
    onItemSpawned(generator, item);
    return {DispenseResult::Placed, item};
}

void MergeItemService::DestroyGenerator(Item generator) {
    RemoveMergeItem(generator);
    AddMoveHistory(generator->position.get(), nullptr);
    batch->removedItems.Add(generator->Clone());
    batch->generators.Add(generator);  // it has just changed, and no other can stand in its cell yet
    SendMoveOrGenerateMergeItemsAudit();
}

// ---- More outputs

static std::string TextOf(const protobuf::MessageList<GeneratorOutputTO>& outputs) {
    std::vector<std::string> itemIds;
    for (const GeneratorOutputTO& output : outputs) {
        itemIds.push_back(output.groupIdAndLevelList.empty() ? "" : output.groupIdAndLevelList[0].str());
    }
    return Join(itemIds, ",");
}

// The player goes on taking outputs until the answer is here. If it is a whole new queue, as many of its first ones are
// left out.
static void TakeOutputs(MergeItemTO& generator, const Position& askedAt, int64_t generatedBefore,
                        const RespGetGeneratorCache& response) {
    auto& outputs = generator.generatorInfo->generatorOutputs;
    const bool isMore = !response.outputIncrease.empty();
    for (const MergeItemTO& answer : isMore ? response.outputIncrease : response.updatedGenerators) {
        const auto& drawn = std::as_const(answer).generatorInfo->generatorOutputs;
        if (!answer.position->Equals(askedAt) || drawn.empty()) continue;
        const int64_t gone = isMore ? 0 : generator.generatorInfo->generatedAmount - generatedBefore;
        if (!isMore) outputs.clear();
        for (size_t i = static_cast<size_t>(gone); i < drawn.size(); ++i) outputs.Add(drawn[i].Clone());
        GameLogger::Debug("OutOfSync_Tracking: RequestGeneratorCache set output " + generator.groupIdAndLevel() +
                          " with output " + TextOf(drawn) +
                          (isMore ? " and the final cache " + TextOf(outputs) : std::string()));
    }
}

void MergeItemService::AskForOutputs(const Items& generators, Action whenOver) {
    struct Asked {
        Item item;
        Shared<Position> position;
        std::string generatorId;
        int64_t generatedBefore;
    };
    std::vector<Asked> asked;
    const auto command = std::make_shared<GetGeneratorCache>();
    for (const Item& item : generators) {
        const GeneratorInfo& info = *std::as_const(*item).generatorInfo;
        asked.push_back({item, item->position->Clone(), info.generatorId.str(), info.generatedAmount});
        command->request.generatorPositions.Add(item->position->Clone());
    }
    const auto apply = [this, asked, whenOver](const RespGetGeneratorCache& response) {
        for (const Asked& one : asked) {
            Item generator = one.item;
            const bool isSame = generator->generatorInfo &&  // not merged since
                                generator->generatorInfo->generatorId == one.generatorId;
            if (!isSame || response.status != GetGeneratorCacheRespCode::NoError) continue;
            TakeOutputs(*generator, *one.position, one.generatedBefore, response);
            RegisterGeneratorChanged(generator);
        }
        whenOver();
    };
    AskServer(globalContext, command, {&globalContext, apply}, whenOver);
}
