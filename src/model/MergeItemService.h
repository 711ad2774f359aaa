// The items of the merge board and of the backpack.
#pragma once

#include "engine/core/Callback.h"
#include "schema/items.h"

class GlobalContext;

class MergeItemService {
public:
    explicit MergeItemService(GlobalContext& context) : globalContext(context) {}

    void SendMoveOrGenerateMergeItemsAudit() {}  // there is no board yet on which anything could have moved
    void RefreshMergeItemGrid() {}               // nor anything to lay out anew

    // Some items are covered until the player has so many stars.
    static bool DoesMergeItemNeedUpdateByLevel(const MergeItemTO& item, int64_t stars);

    // Uncovers those that the player's stars free. The copies are for the server: all of them as they were, and those
    // that stay on the board as they are now.
    struct UncoveredItems {
        protobuf::MessageList<MergeItemTO> before, after;
    };
    UncoveredItems UncoverItemsByStars();
    Event<const UncoveredItems&> onItemsUncovered;  // for the board's view, once the server has been told

    // Those without a cell wait in the crate holder.
    void CreateMergeItemCrates(const protobuf::MessageList<MergeItemTO>& rewardCrates);
    Event<> onCratesChanged;

private:
    GlobalContext& globalContext;
};
