// Reports what the player does on the board. It stands in the board's template, which names the events:
//
//     MergeGridEventTracker mergeItemLevelUpParams=merge_level_up:NumFreeGridSpaces
//
// Actions for which the template names no event are not reported.
#pragma once

#include <string>

#include "analytics/UIEventTracking.h"
#include "engine/template/Fields.h"

class MergeGrid;

struct MergeGridEventTrackerParams {
    static constexpr const char* kWants =
        "an event and what it tells besides: merge_move:NumFreeGridSpaces,InventorySize";
    std::string eventId;
    UIEventTrackingAttributes attributes;
};
bool ParseValue(MergeGridEventTrackerParams& value, std::string_view text);

class MergeGridEventTracker final : public Component {
    UI_COMPONENT(MergeGridEventTracker, Component)
protected:
    void OnStart() override;

private:
    void OnMoved() { LogMergeEvent(mergeItemMovedParams); }
    void OnLevelUp() { LogMergeEvent(mergeItemLevelUpParams); }
    void OnSelected() { LogMergeEvent(mergeItemSelectedParams); }
    void OnStored() { LogMergeEvent(mergeItemMovedToInventoryParams); }
    void LogMergeEvent(const MergeGridEventTrackerParams& params) const;

    MergeGridEventTrackerParams mergeItemMovedParams, mergeItemLevelUpParams, mergeItemSelectedParams,
        mergeItemMovedToInventoryParams;

    Ref<MergeGrid> mergeGrid;
};
