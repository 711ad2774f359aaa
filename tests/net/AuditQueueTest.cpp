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

// Of the audits 3, 5, 7 and 9 all but the last were sent.
TEST(AuditQueue, FollowsWhatTheServerSays) {
    using Numbers = std::vector<int64_t>;
    const struct {
        const char* what;
        Numbers finished, missing, held;
        const char *waits, *unknown;
        const char* waitsAfterLoss;  // of the connection that has carried the others
    } rows[] = {
        {"the server says nothing", {}, {}, {}, "9 ", "", "3 5 7 9 "},
        {"all are finished", {7}, {}, {}, "9 ", "", "9 "},
        {"one is missing", {}, {5}, {}, "5 9 ", "", "3 5 7 9 "},
        {"one is missing that nobody knows", {}, {4}, {}, "9 ", "4 ", "3 5 7 9 "},
        {"one is held, but none is missing", {}, {}, {7}, "9 ", "", "3 5 7 9 "},
        {"the last one is held until the missing one comes", {3}, {5}, {7}, "5 7 9 ", "", "5 7 9 "},
        {"more are finished than were sent", {1000}, {}, {}, "9 ", "", "9 "},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(row.what);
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
        EXPECT_EQ(Waiting(queue), row.waitsAfterLoss);
    }
}

TEST(AuditQueue, ALoginNumbersWhatIsLeftAnew) {
    AuditQueue queue;
    for (const int64_t seq : {3, 4, 9}) queue.Add(std::make_shared<SaveLanguageAuditChange>(), seq);
    EXPECT_EQ(queue.UpdateAuditsSeq(4), 6);  // the record has the first
    EXPECT_EQ(Waiting(queue), "4 5 ");
}

}  // namespace
