// The player's tribe, as far as the record knows it.
#include "schema/tribes.h"
#include "codec/Codec.h"
#include "model/Days.h"
#include "model/Effects.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "model/TribeHelp.h"
#include "model/TribeHelper.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/model_types.h"
#include "schema/profiles.h"
#include "schema/tribe.h"
#include "schema/tribe_audits.h"

static TribeMemberTO* MemberOf(TribeTO* tribe, const protobuf::Str& playerId) {
    return tribe ? tribe->tribeMembers.Find(playerId) : nullptr;
}
static void RemoveMember(const protobuf::Str& tribeId, const protobuf::Str& playerId, PlayerTO& player) {
    TribeTO* tribe = player.tribeInfos.Find(tribeId);
    const TribeMemberTO* member = MemberOf(tribe, playerId);
    if (!member) return;
    TribeBasicInfo& head = tribe->tribeBasicInfo.Ensure();
    --head.memberAmount;
    head.starSum -= AmountOf(member->playerInfo->currencies, CurrencyType::Stars);
    tribe->tribeMembers.Erase(playerId);
}

// ---- Belonging to one

void TakeEffect(const TribeApplyAudit&, const RecordNow& record) {
    ++record.player.coreInfo->playerTribeInfo.Ensure().amountJoinToday;
}
void TakeEffect(const TribeLeaveAudit& audit, const RecordNow& record) {
    RemoveMember(audit.tribeId, record.player.playerId, record.player);
    record.player.coreInfo->playerTribeInfo.Ensure().LeaveTribe();
}

// ---- Leading it

void TakeEffect(const TribeInfoUpdateAudit& audit, const RecordNow& record) {
    TribeTO* tribe = record.player.tribeInfos.Find(audit.tribeId);
    if (!tribe) return;
    TribeBasicInfo& head = tribe->tribeBasicInfo.Ensure();
    head.tribeIcon = audit.tribeIcon;
    head.tribeSlogan = audit.tribeSlogan;
    head.tribeVisibilityType = audit.tribeVisibilityType;
    head.minStarToJoin = audit.minStarToJoin;
}
void TakeEffect(const TribeAcceptAudit& audit, const RecordNow& record) {
    TribeTO* tribe = record.player.tribeInfos.Find(audit.tribeId);
    TribeMemberTO* applicant = tribe ? tribe->tribeApplications.Find(audit.memberPlayerId) : nullptr;
    if (applicant) applicant->accepted = true;
}
void TakeEffect(const TribeRejectAudit& audit, const RecordNow& record) {
    if (TribeTO* tribe = record.player.tribeInfos.Find(audit.tribeId)) {
        tribe->tribeApplications.Erase(audit.memberPlayerId);
    }
}
void TakeEffect(const TribeRemoveMemberAudit& audit, const RecordNow& record) {
    RemoveMember(audit.tribeId, audit.memberPlayerId, record.player);
}
void TakeEffect(const TribePromoteMemberAudit& audit, const RecordNow& record) {
    TribeMemberTO* member = MemberOf(record.player.tribeInfos.Find(audit.tribeId), audit.memberPlayerId);
    if (member) member->isManager = true;
}
void TakeEffect(const TribeDemoteMemberAudit& audit, const RecordNow& record) {
    TribeMemberTO* member = MemberOf(record.player.tribeInfos.Find(audit.tribeId), audit.memberPlayerId);
    if (member) member->isManager = false;
}

// ---- Helping it

static void GainTribeXp(const protobuf::Str& tribeId, int32_t xp, const RecordNow& record) {
    TribeTO* tribe = record.player.tribeInfos.Find(tribeId);
    if (tribe) {
        TribeBasicInfo& head = tribe->tribeBasicInfo.Ensure();
        head.xpSum += xp;
        head.xpTournament += xp;
        head.xpLevel = std::max(head.xpLevel, TribeHelper::LevelOf(*record.config.root->tribeConfig, head.xpSum));
    }
    TribeMemberTO* member = MemberOf(tribe, record.player.playerId);
    if (!member) return;
    member->xpToday += xp;
    member->xpWeek += xp;
    member->xpTotal += xp;
}
void TakeEffect(const TribeCheckInAudit& audit, const RecordNow& record) {
    record.player.coreInfo->playerTribeInfo.Ensure().lastResetTimeCheckIn = EndOfDay(audit.time);
    const TribeXpAndCurrencyRewards& rewards = *record.config.root->tribeConfig->tribeXpAndCurrencyRewards;
    GainTribeXp(audit.tribeId, rewards.tribeXpGainedOnCheckIn, record);
}

void TakeEffect(const TribeReplyMessageAudit& audit, const RecordNow& record) {
    TribeTO* tribe = record.player.tribeInfos.Find(audit.tribeId);
    TribeChatTO* request = tribe ? tribe->tribeChatList.Find(audit.tribeChatId) : nullptr;
    if (!request) return;
    const TribeHelp help = TribeHelpFor(*request, record.config);
    GainTribeXp(audit.tribeId, help.xp, record);
    if (request->tribeChatType == TribeChatType::CardRequest) {
        request->cardDonated = true;
        request->donatorPlayerId = record.player.playerId;
    } else {
        request->helperPlayerIds.push_back(record.player.playerId);
        request->helpProgress = std::min(request->helpProgress + help.atOnce, help.wanted);
    }
}
static TribeTO* OwnTribe(PlayerTO& player) {
    const auto& membership = std::as_const(player).coreInfo->playerTribeInfo;
    return membership ? player.tribeInfos.Find(membership->tribeId) : nullptr;
}
void NoteVisit(const protobuf::Str& playerId, int64_t timeMs, PlayerTO& player) {
    TribeMemberTO* member = MemberOf(OwnTribe(player), playerId);
    if (!member) return;
    int64_t& lastSeen = member->playerInfo.Ensure().lastActiveTime;
    lastSeen = std::max(lastSeen, timeMs);
}
void KeepTalk(const TribeChatTO& said, PlayerTO& player) {
    TribeTO* tribe = OwnTribe(player);
    if (!tribe) return;
    const TribeChatTO* known = std::as_const(tribe->tribeChatList).Find(said.tribeChatId);
    const bool isOver =  // the record of a login can be newer than the news
        known && (known->helpProgress > said.helpProgress || (known->cardDonated && !said.cardDonated));
    if (!isOver) tribe->tribeChatList.Put(said.tribeChatId, said.Clone());
    NoteVisit(said.fromPlayerId, said.time, player);
}

void TakeEffect(const TribeClaimWishTreeRewardAudit& audit, const RecordNow& record) {
    PlayerService::AddChests(*record.player.gameData, audit.chestsGained);
    WishTreeProgress& progress = record.player.coreInfo->playerTribeInfo.Ensure().wishTreeProgress.Ensure();
    if (audit.time < progress.startTime) return;  // claimed as its tree ended, when the next has begun
    for (const int32_t level : audit.regularRewardLevels) progress.regularRewardClaimedLevels.push_back(level);
    for (const int32_t level : audit.additionalRewardLevels) progress.additionalRewardClaimedLevels.push_back(level);
}
