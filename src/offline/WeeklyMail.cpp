#include "offline/Logins.h"

#include "offline/Answers.h"
#include "schema/friends.h"

namespace {

constexpr int64_t kWeekMs = 604'800'000;

void Send(OfflineGame& game, const std::string& id, const std::string& text, const char* rewardKey, int64_t endMs) {
    MailboxMailInfo& mail = game.player.social->mailboxMails.Ensure(id, &MailboxMailInfo::notificationId);
    mail.titleKey = "Mail_" + text + "_Title";
    mail.contentKey = "Mail_" + text + "_Text";
    mail.unread = true;
    if (rewardKey) {
        mail.rewardKeys.emplace_back(rewardKey);
        mail.unclaimed = true;
    }
    mail.receivedTime = game.nowMs;
    mail.expiredTime = endMs;
}

}  // namespace

void WelcomeByMail(OfflineGame& game) {
    Send(game, "welcome", "Welcome", "mailWelcome", game.nowMs + 4 * kWeekMs);
    Send(game, "tips", "Tips", nullptr, game.nowMs + 4 * kWeekMs);
}

void BringWeeklyMail(OfflineGame& game) {
    auto& mails = game.player.social->mailboxMails;
    for (const MailboxMailInfo& mail : mails) {
        if (mail.expiredTime <= game.nowMs) mails.Erase(mail.notificationId);
    }
    const int64_t week = game.nowMs / kWeekMs;
    const std::string id = "harbour-" + std::to_string(week);
    if (!mails.Contains(id)) Send(game, id, "Harbour", "mailHarbour", (week + 1) * kWeekMs);
}
