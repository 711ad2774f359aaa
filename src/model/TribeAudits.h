// Audits: joining, leaving and helping a tribe.
#pragma once

#include "net/AuditChange.h"
#include "schema/tribe_audits.h"

using TribeApplyAuditChange = AuditChange<TribeApplyAudit, GameAuditChangeType::TribeApply>;
using TribeAcceptAuditChange = AuditChange<TribeAcceptAudit, GameAuditChangeType::TribeAccept>;
using TribeRejectAuditChange = AuditChange<TribeRejectAudit, GameAuditChangeType::TribeReject>;
using TribeLeaveAuditChange = AuditChange<TribeLeaveAudit, GameAuditChangeType::TribeLeave>;
using TribeRemoveMemberAuditChange = AuditChange<TribeRemoveMemberAudit, GameAuditChangeType::TribeRemoveMember>;
using TribeRecruitMemberAuditChange = AuditChange<TribeRecruitMemberAudit, GameAuditChangeType::TribeRecruitMember>;
using TribeCheckInAuditChange = AuditChange<TribeCheckInAudit, GameAuditChangeType::TribeCheckIn>;
using TribeClaimWishTreeRewardAuditChange =
    AuditChange<TribeClaimWishTreeRewardAudit, GameAuditChangeType::TribeClaimWishTreeReward>;
using TribeReplyMessageAuditChange = AuditChange<TribeReplyMessageAudit, GameAuditChangeType::TribeReplyMessage>;
using TribeProcessReplyMessageAuditChange =
    AuditChange<TribeProcessReplyMessageAudit, GameAuditChangeType::TribeProcessReplyMessage>;
using TribeInfoUpdateAuditChange = AuditChange<TribeInfoUpdateAudit, GameAuditChangeType::TribeInfoUpdate>;
using TribePromoteMemberAuditChange = AuditChange<TribePromoteMemberAudit, GameAuditChangeType::TribePromoteMember>;
using TribeDemoteMemberAuditChange = AuditChange<TribeDemoteMemberAudit, GameAuditChangeType::TribeDemoteMember>;
