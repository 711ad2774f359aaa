#include "game/news/MailActions.h"
#include "schema/friends.h"
#include "tests/model/ActionsTest.h"

namespace {

const char* const kConfig =
    R"({"root": {}, "rewardMatrix": [{"rewardIdAndLandOrder": "gift-1", "currencyTemplateId": "Spins", "amount": 5},
                                      {"rewardIdAndLandOrder": "more-1", "currencyTemplateId": "Energy", "amount": 3}]})";

struct MailTest : ActionsTest {
    MailTest()
        : ActionsTest(kConfig,
                      R"({"coreInfo": {"landProgress": {"landNumber": 3}}, "gameData": {}, "social": {"mailboxMails": [
              {"notificationId": "gift", "rewardKeys": ["gift", "more"], "unread": true, "unclaimed": true, "expiredTime": 4102444800000},
              {"notificationId": "second", "rewardKeys": ["gift"], "unread": true, "unclaimed": true, "expiredTime": 4102444800000},
              {"notificationId": "old", "rewardKeys": ["gift"], "unread": true, "unclaimed": true, "expiredTime": 5},
              {"notificationId": "note", "unread": true, "expiredTime": 4102444800000}]}})") {}
    bool IsUnread(const char* id) { return context.player->social->mailboxMails.Find(id)->unread; }
};

}  // namespace

TEST_F(MailTest, AGiftIsClaimedOnceAndInTime) {
    EXPECT_EQ(TextOf(MailActions::Claim(context, "gift")), "Spins 5, Energy 3");
    EXPECT_EQ(Balances(), "Spins 5, Energy 3");
    EXPECT_FALSE(IsUnread("gift"));
    EXPECT_EQ(Heard().size(), 1u);
    for (const char* id : {"gift", "old", "note", "unknown"}) {
        ExpectNoChange(id, [&] { EXPECT_TRUE(MailActions::Claim(context, id).empty()); });
    }
    EXPECT_EQ(TextOf(MailActions::Claim(context, "second")), "Spins 5");
}

TEST_F(MailTest, OpeningReadsOnlyWhatBringsNothing) {
    for (const char* id : {"gift", "old", "unknown"}) ExpectNoChange(id, [&] { MailActions::Read(context, id); });
    MailActions::Read(context, "note");
    EXPECT_FALSE(IsUnread("note"));
    EXPECT_EQ(Heard(), std::vector<std::string>{R"(72 ReadMailboxMail {"notificationId": "note"})"});
}
