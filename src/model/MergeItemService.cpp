#include "model/MergeItemService.h"

#include "app/GlobalContext.h"
#include "model/PlayerCurrencyService.h"
#include "schema/model_types.h"

bool MergeItemService::DoesMergeItemNeedUpdateByLevel(const MergeItemTO& item, int64_t stars) {
    const MergeItemStatus status = item.mergeItemStatus;
    const bool isCoveredByLevel = status == MergeItemStatus::CoveredByLevel ||
                                  status == MergeItemStatus::CoveredBlankByLevel ||
                                  status == MergeItemStatus::CoveredOpenByLevel;
    return isCoveredByLevel && item.requiredLandLevel <= stars;
}

MergeItemService::UncoveredItems MergeItemService::UncoverItemsByStars() {
    PlayerTO& player = *globalContext.player;
    const CurrencyAmount* stars = player.coreInfo->currencies.Find(CurrencyId(CurrencyType::Stars));
    auto& items = player.gameData->mergeItems;
    UncoveredItems uncovered;
    for (size_t i = 0; i < items.size();) {
        MergeItemTO& item = items[i];
        if (!DoesMergeItemNeedUpdateByLevel(item, stars ? stars->amount : 0)) {
            ++i;
            continue;
        }
        uncovered.before.Add(item.Clone());
        if (item.mergeItemStatus == MergeItemStatus::CoveredBlankByLevel) {  // there was nothing below
            items.Erase(i);
            continue;
        }
        const bool isStuck = item.mergeItemStatus == MergeItemStatus::CoveredByLevel && !item.IsGenerator();
        item.mergeItemStatus = isStuck ? MergeItemStatus::Locked : MergeItemStatus::Open;
        uncovered.after.Add(item.Clone());
        ++i;
    }
    return uncovered;
}

void MergeItemService::CreateMergeItemCrates(const protobuf::MessageList<MergeItemTO>& rewardCrates) {
    PlayerGameDataTO& gameData = *globalContext.player->gameData;
    for (const MergeItemTO& crate : rewardCrates) {
        if (!crate.IsGenerator()) continue;
        const bool hasCell = crate.position->x >= 0 && crate.position->y >= 0;
        (hasCell ? gameData.mergeItems : gameData.crateHolder).Add(crate.Clone());
    }
    if (!rewardCrates.empty()) onCratesChanged();
}
