// Which items on the board stand ready for one quest. An item that is there more often than the quest needs is kept,
// too: the first ones are taken.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "codec/Str.h"
#include "engine/core/Ref.h"

class MergeGridItemViewBase;

class MergeItemTracker {
public:
    using View = MergeGridItemViewBase;

    explicit MergeItemTracker(const std::vector<protobuf::Str>& itemsRequired);

    void AddItem(View& view);                       // of an item that the quest wants
    bool HasItem(const View& view) const;           // under its present id
    bool HasItemReference(const View& view) const;  // also under the id that it had before a merge
    int GetTrackingAmountForItem(std::string_view itemId) const;
    void RemoveItemFromAll(const View& view);
    void CleanNullReferences();

    bool IsTrackingEnoughForAllItems() const;
    std::vector<Ref<View>> GetItemsToUse() const;  // when there are enough
    void ForEach(const std::function<void(View&)>& action) const;
    int uniqueItemCount() const { return static_cast<int>(allTrackedItemIds().size()); }
    std::vector<std::string> allTrackedItemIds() const;

private:
    struct Wanted {
        std::string itemId;
        size_t amountRequired = 0;
        std::vector<Ref<View>> items;
    };
    const Wanted* Find(std::string_view itemId) const;
    std::vector<Wanted> wanted;  // in the quest's order
};
