// What the player has done and the server has yet to hear of, on the device: without a connection that may be minutes,
// and the game may be closed or killed before there is one again. The next login tells it.
#pragma once

#include "net/AuditQueue.h"
#include "schema/forward/rpc.h"

namespace UntoldAudits {

void Write(const IAuditChange& change, AuditChangeRequest& audit);  // but for its place in the request
void Save(const std::string& playerId, const AuditQueue::Audits& audits);
AuditQueue::Audits Load(const std::string& playerId);  // with their numbers; none: somebody else has played

}  // namespace UntoldAudits
