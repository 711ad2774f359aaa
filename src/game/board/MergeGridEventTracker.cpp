#include "game/board/MergeGridEventTracker.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "game/board/view/MergeGrid.h"
#include "game/board/view/MergeGridItemViewBase.h"

UI_TEMPLATE(MergeGridEventTracker, mergeItemMovedParams, mergeItemLevelUpParams, mergeItemSelectedParams,
            mergeItemMovedToInventoryParams)

bool ParseValue(MergeGridEventTrackerParams& value, std::string_view text) {
    constexpr std::pair<std::string_view, UIEventTrackingAttribute> kNames[] = {
        {"SelectedMergeItem", UIEventTrackingAttribute::SelectedMergeItem},
        {"NumFreeGridSpaces", UIEventTrackingAttribute::NumFreeGridSpaces},
        {"InventorySize", UIEventTrackingAttribute::InventorySize},
        {"InventoryEmptySlots", UIEventTrackingAttribute::InventoryEmptySlots}};
    const size_t colon = std::min(text.find(':'), text.size());
    value = {std::string(text.substr(0, colon)), {}};
    text.remove_prefix(std::min(colon + 1, text.size()));
    while (!text.empty()) {
        const size_t end = std::min(text.find(','), text.size());
        const auto* known = std::ranges::find(kNames, text.substr(0, end), [](const auto& one) { return one.first; });
        if (known == std::end(kNames)) return false;
        value.attributes.push_back(known->second);
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return !value.eventId.empty();
}

void MergeGridEventTracker::OnStart() {
    mergeGrid = object->GetInParents<MergeGrid>();
    if (!mergeGrid) return;
    mergeGrid->onMergeItemMoved.Add<&MergeGridEventTracker::OnMoved>(this);
    mergeGrid->onItemLevelUp.Add<&MergeGridEventTracker::OnLevelUp>(this);
    mergeGrid->onSelectedMergeItemChanged.Add<&MergeGridEventTracker::OnSelected>(this);
    mergeGrid->onItemMovedToInventory.Add<&MergeGridEventTracker::OnStored>(this);
}

void MergeGridEventTracker::LogMergeEvent(const MergeGridEventTrackerParams& params) const {
    if (params.eventId.empty()) return;
    const GlobalContext& context = mergeGrid->Context();
    const PlayerGameDataTO& gameData = *std::as_const(*context.player).gameData;
    const auto stored = static_cast<int64_t>(gameData.inventoryMergeItems.size());
    const MergeGridItemViewBase* selected = mergeGrid->selectedMergeItem();
    EventProperties properties;
    for (const UIEventTrackingAttribute attribute : params.attributes) {
        switch (attribute) {
            case UIEventTrackingAttribute::SelectedMergeItem:
                properties.emplace_back("selected_merge_item",
                                        selected ? selected->mergeItemTO()->groupIdAndLevel() : std::string());
                break;
            case UIEventTrackingAttribute::NumFreeGridSpaces:
                properties.emplace_back("empty_grid_spaces", int64_t{mergeGrid->Rules().NumEmptyGridSpaces()});
                break;
            case UIEventTrackingAttribute::InventorySize:
                properties.emplace_back("inventory_slot_amount", int64_t{gameData.inventorySlotAmount});
                break;
            case UIEventTrackingAttribute::InventoryEmptySlots:
                properties.emplace_back("inventory_empty_slot_amount", gameData.inventorySlotAmount - stored);
                break;
        }
    }
    context.analyticsHelper->SendEvent(params.eventId, std::move(properties));
}
