// What reports of screens can also tell of the merge board. Templates list it, and AnalyticsHelper adds it.
#pragma once

#include <string_view>
#include <vector>

enum class UIEventTrackingAttribute { SelectedMergeItem, NumFreeGridSpaces, InventorySize, InventoryEmptySlots };

struct UIEventTrackingAttributes {
    static constexpr const char* kWants =
        "some of SelectedMergeItem, NumFreeGridSpaces, InventorySize, InventoryEmptySlots with commas between them";
    std::vector<UIEventTrackingAttribute> all;
};
bool ParseValue(UIEventTrackingAttributes& value, std::string_view text);
