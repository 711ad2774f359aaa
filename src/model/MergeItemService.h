// The items of the merge board and of the backpack.
#pragma once

class GlobalContext;

class MergeItemService {
public:
    explicit MergeItemService(GlobalContext&) {}
    void SendMoveOrGenerateMergeItemsAudit() {}  // there is no board yet on which anything could have moved
    void RefreshMergeItemGrid() {}               // nor anything to lay out anew
};
