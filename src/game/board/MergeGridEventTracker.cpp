#include "game/board/MergeGridEventTracker.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "game/board/view/MergeGrid.h"

UI_TEMPLATE(MergeGridEventTracker, mergeItemMovedParams, mergeItemLevelUpParams, mergeItemSelectedParams,
            mergeItemMovedToInventoryParams)

bool ParseValue(MergeGridEventTrackerParams& value, std::string_view text) {
    const size_t colon = std::min(text.find(':'), text.size());
    value.eventId = text.substr(0, colon);
    text.remove_prefix(std::min(colon + 1, text.size()));
    return !value.eventId.empty() && ParseValue(value.attributes, text);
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
    if (!params.eventId.empty())
        mergeGrid->Context().analyticsHelper->LogUIMergeEvent(params.eventId, params.attributes);
}
