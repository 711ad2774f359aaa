// What the player has done and the server has yet to hear of, on the device: without a connection that may be minutes,
// and the game may be closed or killed before there is one again. The player's next login tells it, whoever plays here
// meanwhile.
#pragma once

#include "net/AuditQueue.h"
#include "schema/forward/rpc.h"

namespace UntoldAudits {

struct Stored {
    AuditQueue::Audits audits;  // with their numbers
    int64_t nextSeq = 0;        // the number of what is done next; 0: they have not played here
    std::string guestId;        // of the player's account
};
void Write(const IAuditChange& change, AuditChangeRequest& audit);  // but for its place in the request
void Save(const std::string& playerId, const Stored& stored);
Stored Load(const std::string& playerId);

}  // namespace UntoldAudits
