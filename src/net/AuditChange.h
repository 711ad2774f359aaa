// An audit: tells the server what the player did, which the client's record already has. Each kind is named where its
// message is described:
//
//     message SaveSettingsAudit {
//         option (schema.audit) = "SaveSettings";  // GameAuditChangeType
//
//     const auto change = std::make_shared<SaveSettingsAuditChange>();
//     change->audit.settings = settings.Clone();  // a copy: it is written when it is sent, not when it is queued
//     Enact(*globalContext, change);               // net/Enact.h: applies it here, and queues it for the server
#pragma once

#include <memory>

#include "schema/forward/audit_types.h"
#include "schema/headers.h"

class IAuditChange {
public:
    virtual ~IAuditChange() = default;
    virtual GameAuditChangeType AuditType() const = 0;
    virtual const protobuf::Message* GetRequestBody() const = 0;  // none: the kind says it all

    int64_t auditSeq = 0;  // both are set when it is queued
    Shared<AuditHeaders> auditHeaders;
};

template <class Audit, GameAuditChangeType Type>
class AuditChange final : public IAuditChange {
public:
    GameAuditChangeType AuditType() const override { return Type; }
    const protobuf::Message* GetRequestBody() const override { return &audit; }

    Audit audit;
};
