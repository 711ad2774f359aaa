// A bubble holds a second copy of what was merged: the player buys it free, or it turns into something small.
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "engine/core/Milliseconds.h"
#include "game/board/items/MergeItemService.h"
#include "model/BoardRecord.h"
#include "net/AuditChange.h"
#include "net/AuditedCurrencies.h"
#include "net/Enact.h"
#include "schema/board.h"
#include "schema/board_audits.h"
#include "schema/config.h"
#include "schema/model_types.h"

bool MergeItemService::TrySpawnBubbleMergeItem(Item merged, std::string_view itemId) {
    const Cell cell = GetClosestEmptyPosition(*merged->position);
    const ItemLevelTemplate* level = globalContext.Config().GetMergeItemLevelById(itemId);
    if (!cell || !level) return false;
    Item bubble = level->CreateMergeItemTO(cell->x, cell->y);
    bubble->bubbleStartTime = globalContext.serverTime->NowMs();
    bubble->mergeItemSource = MergeItemSource::Bubble;
    generatedBubble = true;
    RecordNewItem(*bubble);
    AddMergeItem(bubble);
    onItemSpawned(merged, bubble);
    SendMoveOrGenerateMergeItemsAudit();
    return true;
}

static const BubbleTemplate* BubbleOf(const ItemLevelTemplate* level, const GameConfig& config) {
    return level ? config.GetBubbleById(level->bubbleId) : nullptr;
}
int64_t MergeItemService::GetBubbleEndTime(const MergeItemTO& bubble) const {
    const BubbleTemplate* kind = BubbleOf(LevelOf(bubble), globalContext.Config());
    return bubble.bubbleStartTime + (kind ? kind->cooldownMins * MinuteMS : 0);
}

PayResult MergeItemService::TryRemoveBubble(Item bubble) {
    const BubbleTemplate* kind = BubbleOf(LevelOf(*bubble), globalContext.Config());
    if (!kind || bubble->bubbleStartTime == 0) return PayResult::Refused;
    SendMoveOrGenerateMergeItemsAudit();
    const AuditedCurrencies currencies(globalContext.player->coreInfo->currencies);
    if (!Pay(*kind->costToBreak, "BubbleBreak", bubble->groupIdAndLevel())) return PayResult::NotEnoughCurrency;
    const auto change = std::make_shared<BubblePayToBreakAuditChange>();
    change->audit.itemPosition = bubble->position->Clone();
    Enact(globalContext, change, currencies);
    return PayResult::Done;
}

const ItemLevelTemplate* MergeItemService::WhatBubbleLeaves(const MergeItemTO& bubble) const {
    return BoardRecord::WhatBubbleLeaves(bubble, globalContext.Config());
}

MergeItemService::Item MergeItemService::TransformBubble(Item bubble) {
    if (!WhatBubbleLeaves(*bubble) || GetMergeItem(*bubble->position) != bubble) return {};
    SendMoveOrGenerateMergeItemsAudit();
    const auto change = std::make_shared<BubbleExpireToTransformAuditChange>();
    change->audit.itemPositions.Add(bubble->position->Clone());
    Enact(globalContext, change);
    const Item item = GetMergeItem(*bubble->position);
    onItemAdded(item);
    return item;
}
