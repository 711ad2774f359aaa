#include "game/board/MergeItemTracker.h"

#include "game/board/view/MergeGridItemViewBase.h"
#include "schema/items.h"

static bool Holds(const std::vector<Ref<MergeGridItemViewBase>>& items, const MergeGridItemViewBase& view) {
    return std::any_of(items.begin(), items.end(), [&](const auto& item) { return item.get() == &view; });
}

MergeItemTracker::MergeItemTracker(const std::vector<protobuf::Str>& itemsRequired) {
    for (const protobuf::Str& itemId : itemsRequired) {
        auto* known = const_cast<Wanted*>(Find(itemId));
        if (!known) known = &wanted.emplace_back(Wanted{itemId.str()});
        ++known->amountRequired;
    }
}
const MergeItemTracker::Wanted* MergeItemTracker::Find(std::string_view itemId) const {
    const auto found =
        std::find_if(wanted.begin(), wanted.end(), [&](const Wanted& item) { return item.itemId == itemId; });
    return found == wanted.end() ? nullptr : &*found;
}

void MergeItemTracker::AddItem(View& view) {
    auto* kind = const_cast<Wanted*>(Find(view.mergeItemTO()->groupIdAndLevel()));
    if (kind) kind->items.emplace_back(&view);
}
bool MergeItemTracker::HasItem(const View& view) const {
    const Wanted* kind = Find(view.mergeItemTO()->groupIdAndLevel());
    return kind && Holds(kind->items, view);
}
bool MergeItemTracker::HasItemReference(const View& view) const {
    return std::any_of(wanted.begin(), wanted.end(), [&](const Wanted& kind) { return Holds(kind.items, view); });
}
int MergeItemTracker::GetTrackingAmountForItem(std::string_view itemId) const {
    const Wanted* kind = Find(itemId);
    return kind ? static_cast<int>(kind->items.size()) : 0;
}
void MergeItemTracker::RemoveItemFromAll(const View& view) {
    for (Wanted& kind : wanted) {
        std::erase_if(kind.items, [&](const Ref<View>& item) { return item.get() == &view; });
    }
}
void MergeItemTracker::CleanNullReferences() {
    for (Wanted& kind : wanted) {
        std::erase_if(kind.items, [](const Ref<View>& item) { return !item; });
    }
}

bool MergeItemTracker::IsTrackingEnoughForAllItems() const {
    return std::all_of(wanted.begin(), wanted.end(),
                       [](const Wanted& kind) { return kind.items.size() >= kind.amountRequired; });
}
std::vector<Ref<MergeGridItemViewBase>> MergeItemTracker::GetItemsToUse() const {
    std::vector<Ref<View>> taken;
    for (const Wanted& kind : wanted) {
        const size_t count = std::min(kind.amountRequired, kind.items.size());
        taken.insert(taken.end(), kind.items.begin(), kind.items.begin() + static_cast<ptrdiff_t>(count));
    }
    return taken;
}
void MergeItemTracker::ForEach(const std::function<void(View&)>& action) const {
    for (const Wanted& kind : wanted) {
        for (const Ref<View>& item : kind.items) {
            if (item) action(*item);
        }
    }
}
std::vector<std::string> MergeItemTracker::allTrackedItemIds() const {
    std::vector<std::string> itemIds;
    for (const Wanted& kind : wanted) {
        if (!kind.items.empty()) itemIds.push_back(kind.itemId);
    }
    return itemIds;
}
