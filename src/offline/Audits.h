// The game server's other side: what the client has done by itself and tells afterwards. Awards count it in every case.
// A server with a record of its own does the same there; the offline game's record has it already.
#pragma once

#include "offline/Answers.h"
#include "schema/audit_types.h"

void TakeAudit(GameAuditChangeType type, const protobuf::Message& audit, OfflineGame& game);
void TakeAudit(GameAuditChangeType type, std::string_view bytes, OfflineGame& game);

// What a feature's side of the server does besides, in a file of its own in this folder:
//
//     static void OnInvites(const SendInvitesAudit& invites, OfflineGame& game) { ... }
//     OFFLINE_AUDIT(SendInvites, OnInvites)
//
// It is called in every case. It changes the record only when that is a server's: the client's own has the change
// already.
using OfflineAudit = std::function<void(const protobuf::Message& audit, OfflineGame& game)>;
bool RegisterOfflineAudit(GameAuditChangeType type, OfflineAudit take);

template <class Audit>
bool RegisterOfflineAudit(GameAuditChangeType type, void (*take)(const Audit&, OfflineGame&)) {
    return RegisterOfflineAudit(type, [take](const protobuf::Message& audit, OfflineGame& game) {
        take(static_cast<const Audit&>(audit), game);
    });
}

#define OFFLINE_AUDIT(Type, Function) \
    [[maybe_unused]] static const bool takes##Type = RegisterOfflineAudit(GameAuditChangeType::Type, Function);
