#include "net/UntoldAudits.h"

#include "app/DeviceRecords.h"
#include "net/AuditChange.h"
#include "schema/device_files.h"
#include "schema/rpc.h"

using protobuf::MessageWriter;

namespace {

constexpr const char* kFile = "untold.bytes";

struct StoredAudit final : IAuditChange {
    explicit StoredAudit(const AuditChangeRequest& audit)
        : type(static_cast<GameAuditChangeType>(audit.auditType)), body(audit.body) {}
    GameAuditChangeType AuditType() const override { return type; }
    const protobuf::Message* GetRequestBody() const override { return nullptr; }  // it was written before

    const GameAuditChangeType type;
    const protobuf::Str body;
};

}  // namespace

void UntoldAudits::Write(const IAuditChange& change, AuditChangeRequest& audit) {
    audit.auditType = static_cast<int32_t>(change.AuditType());
    audit.header = MessageWriter::ToBytes(*change.auditHeaders);
    if (const auto* stored = dynamic_cast<const StoredAudit*>(&change)) audit.body = stored->body;
    if (const protobuf::Message* body = change.GetRequestBody()) audit.body = MessageWriter::ToBytes(*body);
}

void UntoldAudits::Save(const std::string& playerId, const Stored& stored) {
    UntoldAuditsFile file;
    file.playerId = playerId;
    file.nextSeq = stored.nextSeq;
    file.guestId = stored.guestId;
    for (const auto& change : stored.audits) Write(*change, file.audits.Add());
    DeviceRecords::Write(kFile, file, "what the server has yet to hear");
}

UntoldAudits::Stored UntoldAudits::Load(const std::string& playerId) {
    const Shared<const UntoldAuditsFile> file = DeviceRecords::ReadOf<UntoldAuditsFile>(playerId, kFile);
    Stored stored;
    if (!file) return stored;
    auto& [audits, nextSeq, guestId] = stored;
    guestId = file->guestId.str();
    for (const AuditChangeRequest& audit : file->audits) {
        audits.push_back(std::make_shared<StoredAudit>(audit));
        audits.back()->auditHeaders = protobuf::MessageReader::Read<AuditHeaders>(audit.header);
        audits.back()->auditSeq = audits.back()->auditHeaders->seq;
    }
    nextSeq = std::max<int64_t>(file->nextSeq, audits.empty() ? 0 : audits.back()->auditSeq + 1);
    return stored;
}
