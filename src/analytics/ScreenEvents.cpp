// What players touch and open.
#include "analytics/AnalyticsHelper.h"
#include "analytics/UIEventTracking.h"
#include "app/GlobalContext.h"
#include "codec/Codec.h"
#include "engine/template/Lists.h"
#include "engine/template/Values.h"
#include "model/BoardRecord.h"
#include "schema/config_types.h"

static bool ParseValue(UIEventTrackingAttribute& value, std::string_view text) {
    return ParseWord(value, text, {"SelectedMergeItem", "NumFreeGridSpaces", "InventorySize", "InventoryEmptySlots"});
}
bool ParseValue(UIEventTrackingAttributes& value, std::string_view text) {
    return ParseList(value.all, text);
}

EventProperties AnalyticsHelper::DescribeBoard(const UIEventTrackingAttributes& attributes) const {
    const PlayerGameDataTO& gameData = *globalContext.Player().gameData;
    const auto stored = static_cast<int64_t>(gameData.inventoryMergeItems.size());
    EventProperties properties;
    for (const UIEventTrackingAttribute attribute : attributes.all) {
        switch (attribute) {
            case UIEventTrackingAttribute::SelectedMergeItem:
                if (selectedItem) properties.emplace_back("selected_merge_item", selectedItem());
                break;
            case UIEventTrackingAttribute::NumFreeGridSpaces:
                properties.emplace_back(
                    "empty_grid_spaces",
                    int64_t{BoardRecord::NumEmptyCells(gameData, BoardRecord::SizeOf(globalContext.Config()))});
                break;
            case UIEventTrackingAttribute::InventorySize:
                properties.emplace_back("inventory_slot_amount", int64_t{gameData.inventorySlotAmount});
                break;
            case UIEventTrackingAttribute::InventoryEmptySlots:
                properties.emplace_back("inventory_empty_slot_amount", gameData.inventorySlotAmount - stored);
                break;
        }
    }
    return properties;
}

void AnalyticsHelper::LogUIMergeEvent(const std::string& eventId, const UIEventTrackingAttributes& attributes) const {
    SendEvent(eventId, DescribeBoard(attributes));
}
void AnalyticsHelper::LogUIButtonPress(const std::string& buttonId, bool interactable,
                                       const UIEventTrackingAttributes& attributes) const {
    EventProperties properties = DescribeBoard(attributes);
    properties.insert(properties.begin(), {"interactable", interactable});
    SendEvent("button_press_" + buttonId, std::move(properties));
}
void AnalyticsHelper::LogUIEvent(const std::string& eventId, const std::optional<EventValue>& value) const {
    SendEvent(eventId, value ? EventProperties{{"value", *value}} : EventProperties{});
}
void AnalyticsHelper::LogUINavigationBarPress(MainDialogPageType clicked, MainDialogPageType previous,
                                              bool changed) const {
    SendEvent("navigation_bar_" + protobuf::NameOf(clicked),
              {{"previousPage", protobuf::NameOf(previous)}, {"changeSuccessful", changed}});
}
void AnalyticsHelper::LogUIPopupClosed(const std::string& popupId, int32_t openMs) const {
    SendEvent("popup_close_" + popupId, {{"popup_open_duration_MS", openMs}});
}
