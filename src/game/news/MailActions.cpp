#include "game/news/MailActions.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "net/AuditChange.h"
#include "net/AuditedCurrencies.h"
#include "net/Enact.h"
#include "schema/friends.h"
#include "schema/player.h"
#include "schema/progress_audits.h"
#include "schema/social_audits.h"

namespace {
MailboxMailInfo* FindValid(GlobalContext& context, std::string_view mailId) {
    MailboxMailInfo* mail = context.player->social->mailboxMails.Find(mailId);
    return mail && context.serverTime->NowMs() < mail->expiredTime ? mail : nullptr;
}
}  // namespace

CurrencyList MailActions::RewardsOf(const MailboxMailInfo& mail, const GlobalContext& context) {
    return context.Config().GetRewardKeyCurrencyAmounts(mail.rewardKeys, context.LandNumber());
}

void MailActions::Read(GlobalContext& context, std::string_view mailId) {
    MailboxMailInfo* mail = FindValid(context, mailId);
    if (!mail || !mail->unread || !RewardsOf(*mail, context).empty()) return;
    const auto change = std::make_shared<ReadMailboxMailAuditChange>();
    change->audit.notificationId = mail->notificationId;
    Enact(context, change);
}

CurrencyList MailActions::Claim(GlobalContext& context, std::string_view mailId) {
    MailboxMailInfo* mail = FindValid(context, mailId);
    if (!mail || !mail->unclaimed) return {};
    const CurrencyList rewards = RewardsOf(*mail, context);
    if (rewards.empty()) return {};
    PlayerCoreTO& core = *context.player->coreInfo;
    const AuditedCurrencies currencies(core.currencies);
    context.playerCurrencyService->TopUpCurrency(core, rewards);
    const auto change = std::make_shared<ClaimMailboxRewardAuditChange>();
    change->audit.notificationId = mail->notificationId;
    Enact(context, change, currencies);
    context.analyticsHelper->LogGainCurrency("Mailbox", rewards);
    return rewards;
}
