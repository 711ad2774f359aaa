// What the player has done and the server has yet to hear of, by number. An audit waits here, rides on a request, and
// stays until the server reports it finished. What a failed request carried, and what the server misses, waits again:
// the server knows by the number what it has applied already.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <utility>
#include <vector>

#include "schema/forward/headers.h"

class IAuditChange;

class AuditQueue {
public:
    using Audits = std::vector<std::shared_ptr<IAuditChange>>;

    void Add(std::shared_ptr<IAuditChange> change, int64_t seq);
    Audits TakeBefore(int64_t seq);     // to ride on a request
    void Return(const Audits& audits);  // that request will not be answered
    void ReturnAll();                   // no request will
    size_t NumberWaiting() const { return waiting.size(); }
    int64_t FirstWaiting(int64_t otherwise) const { return waiting.empty() ? otherwise : *waiting.begin(); }

    int64_t ToldUntil(int64_t timeMs) const;  // that time, or when the first waiting one was done

    Audits All() const;                                              // that the server has not finished
    std::vector<int64_t> Numbers() const;                            // theirs
    bool TakeChanged() { return std::exchange(hasChanged, false); }  // whether All has changed since the last call

    void HandleAuditSequences(const RespHeaders& rpcHeader);
    const std::set<int64_t>& MissNotFound() const { return missNotFoundAuditSeqs; }
    std::set<int64_t> TakeMissNotFound() { return std::exchange(missNotFoundAuditSeqs, {}); }

    // Numbers the audits anew after the player's record was replaced by the server's, which expects this number next.
    // Audits below it are in that record; the others get the numbers from it on. Returns the first free one.
    int64_t UpdateAuditsSeq(int64_t nextSeq);
    void Clear() { *this = {}; }

private:
    struct Entry {
        std::shared_ptr<IAuditChange> change;
        bool wasSent = false;
    };
    std::map<int64_t, Entry> auditChangeMap;  // all that the server has not finished
    std::set<int64_t> waiting;                // those of them that ride on no request
    int64_t afterFinished = 0;                // the number after the latest that the server has finished
    std::set<int64_t> missNotFoundAuditSeqs;  // asked for by the server, and not here
    bool hasChanged = true;
};
