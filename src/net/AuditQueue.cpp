#include "net/AuditQueue.h"

#include <limits>

#include "net/AuditChange.h"

namespace {
void Number(IAuditChange& change, int64_t seq) {
    change.auditSeq = seq;
    change.auditHeaders.Ensure().seq = seq;
}
}  // namespace

void AuditQueue::Add(std::shared_ptr<IAuditChange> change, int64_t seq) {
    Number(*change, seq);
    auditChangeMap[seq] = {std::move(change)};
    waiting.insert(seq);
    hasChanged = true;
}

AuditQueue::Audits AuditQueue::All() const {
    Audits all;
    for (const auto& [seq, entry] : auditChangeMap) all.push_back(entry.change);
    return all;
}

std::vector<int64_t> AuditQueue::Numbers() const {
    std::vector<int64_t> numbers;
    for (const auto& [seq, entry] : auditChangeMap) numbers.push_back(seq);
    return numbers;
}

int64_t AuditQueue::ToldUntil(int64_t timeMs) const {
    if (waiting.empty()) return timeMs;
    return std::min<int64_t>(timeMs, auditChangeMap.at(*waiting.begin()).change->auditHeaders->time);
}

AuditQueue::Audits AuditQueue::TakeBefore(int64_t seq) {
    Audits taken;
    while (!waiting.empty() && *waiting.begin() < seq) {
        Entry& entry = auditChangeMap.at(*waiting.begin());
        entry.wasSent = true;
        taken.push_back(entry.change);
        waiting.erase(waiting.begin());
    }
    return taken;
}

void AuditQueue::Return(const Audits& audits) {
    for (const auto& change : audits) {
        const auto entry = auditChangeMap.find(change->auditSeq);
        if (entry != auditChangeMap.end() && entry->second.change == change) waiting.insert(entry->first);
    }
}
void AuditQueue::ReturnAll() {
    for (const auto& [seq, entry] : auditChangeMap) waiting.insert(seq);
}

void AuditQueue::HandleAuditSequences(const RespHeaders& rpcHeader) {
    const auto finish = [this](auto entry) {
        if (!entry->second.wasSent) return std::next(entry);  // it cannot have arrived
        hasChanged = true;
        waiting.erase(entry->first);
        afterFinished = std::max(afterFinished, entry->first + 1);
        return auditChangeMap.erase(entry);
    };
    int64_t latest = std::numeric_limits<int64_t>::min();
    for (const int64_t seq : rpcHeader.finAuditSeqs) latest = std::max(latest, seq);
    for (auto entry = auditChangeMap.begin(); entry != auditChangeMap.end() && entry->first <= latest;) {
        entry = finish(entry);
    }
    if (rpcHeader.missAuditSeqs.empty()) return;
    for (const int64_t seq : rpcHeader.missAuditSeqs) {
        (auditChangeMap.contains(seq) ? waiting : missNotFoundAuditSeqs).insert(seq);
    }
    for (const int64_t seq : rpcHeader.holdAuditSeqs) {
        if (auditChangeMap.contains(seq)) waiting.insert(seq);
    }
}

int64_t AuditQueue::UpdateAuditsSeq(int64_t nextSeq) {
    nextSeq = std::max(nextSeq, afterFinished);  // the record is a little older than the latest answer
    auto left = std::exchange(auditChangeMap, {});
    waiting.clear();
    missNotFoundAuditSeqs.clear();
    hasChanged = true;  // the audits get new numbers
    left.erase(left.begin(), left.lower_bound(nextSeq));
    for (auto& [seq, entry] : left) Add(std::move(entry.change), nextSeq++);
    return nextSeq;
}
