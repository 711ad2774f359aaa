// Which audits wait, which are done, and which the server asks for.
#include "net/AuditQueue.h"

#include <gtest/gtest.h>

#include "net/AuditChange.h"
#include "schema/player_audits.h"

namespace {

std::string Waiting(AuditQueue queue) {
    std::string numbers;
    for (const auto& change : queue.TakeBefore(1000)) numbers += std::to_string(change->auditSeq) + " ";
    return numbers;
}

TEST(AuditQueue, FollowsWhatTheServerSays) {
    using Numbers = std::vector<int64_t>;
    const struct {
        Numbers finished, missing, held;
        const char *waits, *unknown;
    } rows[] = {
        {{}, {}, {}, "9 ", ""},        {{7}, {}, {}, "9 ", ""},    {{}, {5}, {}, "5 9 ", ""},
        {{}, {4}, {}, "9 ", "4 "},     {{}, {}, {7}, "9 ", ""},     // on its own it says nothing
        {{3}, {5}, {7}, "5 7 9 ", ""}, {{1000}, {}, {}, "9 ", ""},  // the last was never sent: it cannot have arrived
    };
    for (const auto& row : rows) {
        AuditQueue queue;
        for (const int64_t seq : {3, 5, 7, 9}) queue.Add(std::make_shared<SaveLanguageAuditChange>(), seq);
        const AuditQueue::Audits sent = queue.TakeBefore(9);
        RespHeaders header;
        for (const int64_t seq : row.finished) header.finAuditSeqs.push_back(seq);
        for (const int64_t seq : row.missing) header.missAuditSeqs.push_back(seq);
        for (const int64_t seq : row.held) header.holdAuditSeqs.push_back(seq);
        queue.HandleAuditSequences(header);
        queue.HandleAuditSequences(header);  // an answer may come twice
        EXPECT_EQ(Waiting(queue), row.waits);
        std::string unknown;
        for (const int64_t seq : queue.TakeMissNotFound()) unknown += std::to_string(seq) + " ";
        EXPECT_EQ(unknown, row.unknown);
        EXPECT_TRUE(queue.TakeMissNotFound().empty());
        queue.Return(sent);
        if (row.finished.empty()) {
            EXPECT_EQ(Waiting(queue), "3 5 7 9 ");
        }
        EXPECT_EQ(Waiting(queue).find("7 ") == std::string::npos, !row.finished.empty() && row.finished[0] >= 7);
    }
}

TEST(AuditQueue, ALoginNumbersWhatIsLeftAnew) {
    AuditQueue queue;
    for (const int64_t seq : {3, 4, 9}) queue.Add(std::make_shared<SaveLanguageAuditChange>(), seq);
    EXPECT_EQ(queue.UpdateAuditsSeq(4), 6);  // the record has the first
    EXPECT_EQ(Waiting(queue), "4 5 ");
}

}  // namespace
