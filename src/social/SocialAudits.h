// Audits: friends, gifts, messages and mail.
#pragma once

#include "net/AuditChange.h"
#include "schema/progress_audits.h"
#include "schema/social_audits.h"

using SendCardToFriendAuditChange = AuditChange<SendCardToFriendAudit, GameAuditChangeType::SendCardToFriend>;
using ProcessGiftCardAuditChange = AuditChange<ProcessGiftCardAudit, GameAuditChangeType::ProcessGiftCard>;
using AcceptInviteAuditChange = AuditChange<AcceptInviteAudit, GameAuditChangeType::AcceptInvite>;
using ProcessFriendMessageAuditChange =
    AuditChange<ProcessFriendMessageAudit, GameAuditChangeType::ProcessInviteAccepted>;
using SendInvitesAuditChange = AuditChange<SendInvitesAudit, GameAuditChangeType::SendInvites>;
using SendMessageAuditChange = AuditChange<SendMessageAudit, GameAuditChangeType::SendMessage>;
using RemoveFriendAuditChange = AuditChange<RemoveFriendAudit, GameAuditChangeType::RemoveFriend>;
using SendSocialGiftToFriendAuditChange =
    AuditChange<SendSocialGiftToFriendAudit, GameAuditChangeType::SendSocialGiftToFriend>;
using ProcessSocialGiftAuditChange = AuditChange<ProcessSocialGiftAudit, GameAuditChangeType::ProcessSocialGift>;
using ReceiveMessageAuditChange = AuditChange<ReceiveMessageAudit, GameAuditChangeType::ReceiveMessage>;
using ReadMessageAuditChange = AuditChange<ReadMessageAudit, GameAuditChangeType::ReadMessage>;
using ReadMailboxMailAuditChange = AuditChange<ReadMailboxMailAudit, GameAuditChangeType::ReadMailboxMail>;
using ClaimMailboxRewardAuditChange = AuditChange<ClaimMailboxRewardAudit, GameAuditChangeType::ClaimMailboxReward>;
using FinishInviteAuditChange = AuditChange<FinishInviteAudit, GameAuditChangeType::FinishInvite>;
