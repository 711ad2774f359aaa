// Joining a tribe, leaving it, and who may do what in it.
#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "codec/Codec.h"
#include "engine/device/Device.h"
#include "model/Days.h"
#include "model/Enact.h"
#include "model/GameLogicHandler.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "net/AskServer.h"
#include "net/AuditChange.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "schema/tribe.h"
#include "schema/tribe_audits.h"
#include "schema/tribe_requests.h"
#include "schema/tribes.h"
#include "ui/RootUI.h"

using protobuf::Make;

bool GameLogicHandler::HasStarsFor(const TribeTO& tribe) const {
    const PlayerCoreTO& core = *std::as_const(*globalContext.player).coreInfo;
    const int32_t stars = tribe.tribeBasicInfo->minStarToJoin;
    if (globalContext.playerCurrencyService->HasEnoughCurrency(core, CurrencyType::Stars, stars)) return true;
    const std::string message = globalContext.localisation->GetTranslation("TribeInfo_StarRequirementNotMet");
    if (globalContext.rootUI) globalContext.rootUI->ShowTopNotification(message);
    return false;
}

// ---- Joining

void GameLogicHandler::JoinTribe(const TribeTO& tribe, Joined onResponded) {
    const PlayerCoreTO& core = *std::as_const(*globalContext.player).coreInfo;
    if (PlayerHelper::IsTribesUnlocked(core, globalContext.Config()) && HasStarsFor(tribe)) {
        SendJoinTribeCommand(tribe.tribeId.str(), JoinTribeType::JoinOpen, onResponded, "");
    } else {
        onResponded(false);
    }
}
void GameLogicHandler::JoinTribeAfterSuccessfulApplication(const std::string& notificationId,
                                                           const std::string& tribeId, Joined onResponded) {
    JoinWhenWithoutTribe(tribeId, JoinTribeType::ApplyAcceptedAndJoin, onResponded, notificationId);
}
void GameLogicHandler::JoinTribeAfterInvite(const std::string& notificationId, const std::string& tribeId,
                                            Joined onResponded) {
    JoinWhenWithoutTribe(tribeId, JoinTribeType::RecruitedAndJoin, onResponded, notificationId);
}
void GameLogicHandler::JoinWhenWithoutTribe(const std::string& tribeId, JoinTribeType joinType,
                                            const Joined& onResponded, const std::string& notificationId) {
    const PlayerCoreTO& core = *std::as_const(*globalContext.player).coreInfo;
    const GameConfig& config = globalContext.Config();
    if (PlayerHelper::IsTribesUnlocked(core, config) && !PlayerHelper::IsPlayerInTribe(core, config)) {
        SendJoinTribeCommand(tribeId, joinType, onResponded, notificationId);
    } else {
        onResponded(false);
    }
}

// Applications count for a day; who has used them up cannot join either.
void GameLogicHandler::SendJoinTribeCommand(const std::string& tribeId, JoinTribeType joinType,
                                            const Joined& onResponded, const std::string& notificationId) {
    const RootConfig& root = *globalContext.Config().root;
    const PlayerTribeInfo& membership = globalContext.player->coreInfo->playerTribeInfo.Ensure();
    BeginDayWhenDue(PlayersRecord(globalContext));
    if (membership.amountJoinToday >= root.tribeConfig->maxJoinTimesPerDay) {
        onResponded(false);
        return;
    }
    const auto command = std::make_shared<JoinTribeCommand>();
    command->request.tribeId = tribeId;
    command->request.joinTribeType = joinType;
    command->request.notificationId = notificationId;
    const auto answered = [this, joinType, onResponded](const RespJoinTribe& response) {
        const bool isJoined = response.status == JoinTribeStatus::NoError;
        if (const Shared<TribeTO> tribe = response.jointedTribeTO) {
            PlayerTO& player = *globalContext.player;
            player.tribeInfos.Put(tribe->tribeId, tribe);
            player.coreInfo->playerTribeInfo.Ensure().UpdateTribe(*tribe);
            globalContext.analyticsHelper->LogTribeAction("Join", tribe->tribeId.str(), protobuf::NameOf(joinType));
        }
        Log::Write(Log::Info, "Joining Tribe: Type: " + protobuf::NameOf(joinType) +
                                  " Result: " + protobuf::NameOf(response.status));
        if (!isJoined && joinType == JoinTribeType::JoinOpen) ShowConfirmationPopup("Tribe_JoinError");
        onResponded(isJoined);
    };
    AskServer(globalContext, command, {&globalContext, answered},
              {&globalContext, [onResponded] { onResponded(false); }});
}

bool GameLogicHandler::ApplyToJoinTribe(TribeTO& tribe) {
    PlayerTO& player = *globalContext.player;
    const TribeBasicInfo& info = *std::as_const(tribe.tribeBasicInfo);
    if (info.tribeVisibilityType != TribeVisibilityType::Approve ||
        tribe.HasPlayerAppliedToJoinTribe(player.playerId) || !HasStarsFor(tribe)) {
        return false;
    }
    ++player.coreInfo->playerTribeInfo.Ensure().amountJoinToday;
    Shared<TribeMemberTO> application = Make<TribeMemberTO>();
    application->playerId = player.playerId;
    application->playerInfo = PlayerService::CreatePlayerInfo(player);
    application->applyTime = globalContext.serverTime->NowMs();
    tribe.tribeApplications.Put(player.playerId, std::move(application));

    const auto change = std::make_shared<TribeApplyAuditChange>();
    change->audit.tribeId = tribe.tribeId;
    globalContext.gameRpcService->QueueAuditChange(change);
    globalContext.analyticsHelper->LogTribeAction("Apply", tribe.tribeId.str());
    return true;
}

// ---- Members

// A leader may remove anybody, a manager only plain members.
bool GameLogicHandler::RemoveMemberFromTribe(const TribeMemberTO& member) {
    const PlayerTO& player = *std::as_const(globalContext.player);
    Shared<TribeTO> tribe = player.tribeInfos.Get(player.coreInfo->playerTribeInfo->tribeId);
    const protobuf::Str memberId = member.playerId;  // `member` may be the entry that goes
    if (!tribe || !tribe->IsPlayerMember(memberId)) return false;
    const bool isPlainMember = !tribe->IsPlayerLeader(memberId) && !tribe->IsPlayerManager(memberId);
    const bool mayRemove =
        tribe->IsPlayerLeader(player.playerId) || (tribe->IsPlayerManager(player.playerId) && isPlainMember);
    if (!mayRemove) return false;

    tribe->tribeMembers.Erase(memberId);
    const auto change = std::make_shared<TribeRemoveMemberAuditChange>();
    change->audit.tribeId = tribe->tribeId;
    change->audit.memberPlayerId = memberId;
    globalContext.gameRpcService->QueueAuditChange(change);
    globalContext.analyticsHelper->LogTribeAction("Remove", tribe->tribeId.str());
    return true;
}

bool GameLogicHandler::LeaveTribe() {
    PlayerTO& player = *globalContext.player;
    const Shared<PlayerTribeInfo> membership = player.coreInfo->playerTribeInfo;
    if (!membership || membership->tribeId.empty()) return false;
    const protobuf::Str tribeId = membership->tribeId;
    TribeTO* tribe = player.tribeInfos.Find(tribeId);
    if (tribe && !CanLeaveTribe(*tribe)) return false;

    if (tribe) tribe->tribeMembers.Erase(player.playerId);
    player.coreInfo->playerTribeInfo->tribeId = {};
    const auto change = std::make_shared<TribeLeaveAuditChange>();
    change->audit.tribeId = tribeId;
    globalContext.gameRpcService->QueueAuditChange(change);
    globalContext.analyticsHelper->LogTribeAction("Leave", tribeId.str());
    return true;
}
bool GameLogicHandler::CanLeaveTribe(const TribeTO& tribe) const {
    const protobuf::Str& playerId = globalContext.player->playerId;
    if (!tribe.IsPlayerLeader(playerId) || tribe.tribeMembers.empty()) return true;
    return tribe.tribeMembers.size() == 1 && tribe.IsPlayerMember(playerId);
}

// ---- The wish tree

// What a tribe had reached before somebody joined is not theirs.
bool GameLogicHandler::HasMetTribeRewardJoinTime(const TribeTO& tribe, int64_t joinTimeMs,
                                                 const WishTreeReward& reward) {
    const TribeWishTreeRewardInfo* reached = tribe.tribeWishTreeTO->regularRewardInfos.Find(reward.level);
    return !reached || reached->reachedTime == 0 || joinTimeMs < reached->reachedTime;
}
bool GameLogicHandler::HasMetTribeRewardRequirements(const WishTreeReward& reward, const TribeTO& tribe,
                                                     int64_t joinTimeMs) const {
    const PlayerCoreTO& core = *std::as_const(*globalContext.player).coreInfo;
    return PlayerHelper::HasPlayerReachedLevel(core, reward.requiredLandLevel) &&
           tribe.tribeBasicInfo->xpLevel >= reward.requiredTribeLevel &&
           HasMetTribeRewardJoinTime(tribe, joinTimeMs, reward) &&
           tribe.tribeWishTreeTO->progressivePoints >= reward.progressivePointsRequired;
}
