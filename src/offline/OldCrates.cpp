#include "config/GameConfig.h"
#include "config/ScheduleHelper.h"
#include "engine/core/Contains.h"
#include "model/MetaGameService.h"
#include "offline/Logins.h"
#include "schema/board.h"
#include "schema/board_requests.h"
#include "schema/currency.h"
#include "schema/items.h"
#include "schema/schedule.h"

// The events that count what the item brings.
static std::vector<const MetaGameTemplate*> EventsOf(const protobuf::Str& itemId, const OfflineGame& game) {
    std::vector<const MetaGameTemplate*> events;
    const ItemLevelTemplate* item = game.config.GetMergeItemLevelById(itemId);
    const CurrencyAmount* brings =
        item ? game.config.GetRewardKeyCurrencyAmount(item->rewardKeyForGainCurrency, game.LandNumber()) : nullptr;
    for (const MetaGameTemplate& event : game.config.metaGames) {
        if (brings && MetaGame::Of(event)->CountsCurrency(brings->currencyTemplateId)) events.push_back(&event);
    }
    return events;
}

Shared<CrateCleanResult> ClearOldCrates(OfflineGame& game) {
    auto result = protobuf::Make<CrateCleanResult>();
    auto& ended = result->affectedInactiveMetaGameIds;
    // The items of an event that comes again may stay packed until then.
    const auto comesAgain = [&](const MetaGameTemplate* event) {
        const bool hasWeekdays = event->schedule && event->schedule->endTime.empty();
        return game.IsRunning(*event) || (hasWeekdays && ScheduleHelper::IsScheduleActive(event->schedule));
    };
    const auto isOld = [&](const MergeItemTO& crate) {
        if (!crate.IsCrate(game.config) || crate.generatorInfo->generatorOutputs.empty()) return false;
        std::vector<const MetaGameTemplate*> events;
        for (const GeneratorOutputTO& inside : crate.generatorInfo->generatorOutputs) {
            for (const protobuf::Str& itemId : inside.groupIdAndLevelList) {
                const auto counting = EventsOf(itemId, game);
                if (counting.empty()) return false;
                events.insert(events.end(), counting.begin(), counting.end());
            }
        }
        if (std::ranges::any_of(events, comesAgain)) return false;
        for (const MetaGameTemplate* event : events) {
            if (!Contains(ended, event->id)) ended.push_back(event->id);
        }
        return true;
    };
    PlayerGameDataTO& gameData = *game.player.gameData;
    for (auto* items : {&gameData.mergeItems, &gameData.crateHolder, &gameData.inventoryMergeItems}) {
        for (size_t i = items->size(); i-- > 0;) {
            if (!isOld(std::as_const(*items)[i])) continue;
            items->Erase(i);
            ++result->removedCrateAmount;
        }
    }
    return result;
}
