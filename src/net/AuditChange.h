// What the player did and the client has already applied to the record, on its way to the server. Each kind is
// named where its message is described:
//
//     message SaveSettingsAudit {
//         option (schema.audit) = "SaveSettings";  // GameAuditChangeType
//
//     const auto change = std::make_shared<SaveSettingsAuditChange>();
//     change->audit.settings = settings.Clone();  // a copy: it is written when it is sent, not when it is queued
//     globalContext->gameRpcService->QueueAuditChange(change);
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
