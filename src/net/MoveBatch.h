// The merge board gathers its moves for some seconds before it tells the server of them as one. This is what others
// need to know of that: whoever tells something that must be heard after the moves sends these on their way first, and
// they are saved as if they had been sent. The board itself: game/board/items/MergeItemService.h.
#pragma once

#include <cstddef>
#include <memory>

class IAuditChange;

class MoveBatch {
public:
    virtual void SendMoveOrGenerateMergeItemsAudit() = 0;
    virtual size_t CountUntoldMoves() const = 0;                    // grows until they are sent
    virtual std::shared_ptr<IAuditChange> UntoldMoves() const = 0;  // as they would be sent now; null: there are none

protected:
    ~MoveBatch() = default;
};
