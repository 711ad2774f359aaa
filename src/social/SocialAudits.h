// Audits: friends, gifts, messages and mail.
#pragma once

#include "net/AuditChange.h"
#include "schema/progress_audits.h"
#include "schema/social_audits.h"

using SendCardToFriendAuditChange = AuditChange<SendCardToFriendAudit, GameAuditChangeType::SendCardToFriend>;
using ProcessGiftCardAuditChange = AuditChange<ProcessGiftCardAudit, GameAuditChangeType::ProcessGiftCard>;
using AcceptInviteAuditChange = AuditChange<AcceptInviteAudit, GameAuditChangeType::AcceptInvite>;
// At the login of a player who has just connected an account of the social network ...
inline std::shared_ptr<AcceptInviteAuditChange> MakeAcceptFacebookInvite() {
    const auto change = std::make_shared<AcceptInviteAuditChange>();
    change->audit.facebookInvite = true;
    return change;
}
// ... and of one who came by a friend's link.
inline std::shared_ptr<AcceptInviteAuditChange> MakeAcceptLinkInvite(std::string_view deviceId,
                                                                     std::string_view inviterPlayerId) {
    const auto change = std::make_shared<AcceptInviteAuditChange>();
    change->audit.deviceId = deviceId;
    change->audit.inviterPlayerId = inviterPlayerId;
    change->audit.linkInvite = true;
    return change;
}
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
