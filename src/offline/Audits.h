// The game server's other side: what the client has done by itself and tells afterwards. Awards count it in every case.
// A server with a record of its own does the same there; the offline game's record has it already.
#pragma once

#include "offline/Answers.h"
#include "schema/audit_types.h"

void TakeAudit(GameAuditChangeType type, const protobuf::Message* audit, OfflineGame& game);  // null: the kind says all
void TakeAudit(GameAuditChangeType type, std::string_view bytes, OfflineGame& game);
