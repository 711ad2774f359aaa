#include "tribes/base/TribeActions.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/PlayerCache.h"
#include "app/ServerTime.h"
#include "codec/Codec.h"
#include "engine/device/Log.h"
#include "model/Days.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "model/TribeHelper.h"
#include "net/AskServer.h"
#include "net/AuditChange.h"
#include "net/Enact.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "schema/request_types.h"
#include "schema/tribe.h"
#include "schema/tribe_audits.h"
#include "schema/tribe_requests.h"
#include "schema/tribes.h"
#include "ui/RootUI.h"

using protobuf::Make;

bool TribeActions::CreateTribe(GlobalContext& context, const TribeBasicInfo& chosen, Action onCreated,
                               Callback<const RespCreateTribe&> onResponded, Action onFailed) {
    if (FindAsked(context, GameRequestType::CreateTribe)) {  // it is paid for, and still waits for its answer
        onFailed();
        return true;
    }
    const CurrencyAmount& cost = *context.Config().root->tribeConfig->createCost;
    const auto command = std::make_shared<CreateTribeCommand>();
    if (!PayFor(context, *command, cost.currencyTemplateId, cost.amount)) return false;
    command->request.currenciesBefore.clear();  // the server reckons the price by itself
    command->request.currenciesAfter.clear();
    command->request.tribeName = chosen.tribeName;
    command->request.tribeSlogan = chosen.tribeSlogan;
    command->request.tribeIcon = chosen.tribeIcon;
    command->request.tribeVisibilityType = chosen.tribeVisibilityType;
    command->request.minStarToJoin = chosen.minStarToJoin;
    const auto loading = context.rootUI->ShowLoadingScreen();
    const auto answered = [&context, loading, onCreated, onResponded](const RespCreateTribe& response) {
        loading->Close();
        if (response.status == CreateTribeStatus::NoError && response.tribeTO) {
            TribeHelper::Join(*context.player, response.tribeTO);
            context.analyticsHelper->LogTribeAction("Create", response.tribeTO->tribeId);
            onCreated();
        }
        onResponded(response);
    };
    const auto failed = [loading, onFailed] {
        loading->Close();
        onFailed();
    };
    AskServer(context, command, {&context, answered}, {&context, failed});
    return true;
}

// ---- Joining

static bool HasStarsFor(const GlobalContext& context, const TribeTO& tribe) {
    const PlayerCoreTO& core = *context.Player().coreInfo;
    const int32_t stars = tribe.tribeBasicInfo->minStarToJoin;
    if (context.playerCurrencyService->HasEnoughCurrency(core, CurrencyType::Stars, stars)) return true;
    const std::string message = context.localisation->GetTranslation("TribeInfo_StarRequirementNotMet");
    if (context.rootUI) context.rootUI->ShowTopNotification(message);
    return false;
}

// After so many applications in a day, the player joins only a tribe that has accepted one of them.
static bool MayJoinToday(GlobalContext& context) {
    BeginDayWhenDue(PlayersRecord(context));
    const int32_t most = context.Config().root->tribeConfig->maxJoinTimesPerDay;
    if (context.Player().coreInfo->playerTribeInfo->amountJoinToday < most) return true;
    const std::string limit =
        context.localisation->GetFormattedTranslation("Tribe_LeaveConfirmation_QuerySecondary", most);
    if (context.rootUI) context.rootUI->ShowTopNotification(limit);
    return false;
}

static void SendJoinTribeCommand(GlobalContext& context, const std::string& tribeId, JoinTribeType joinType,
                                 const TribeActions::Joined& onResponded, const std::string& notificationId) {
    if (joinType != JoinTribeType::ApplyAcceptedAndJoin && !MayJoinToday(context)) {
        onResponded(false);
        return;
    }
    const auto command = std::make_shared<JoinTribeCommand>();
    command->request.tribeId = tribeId;
    command->request.joinTribeType = joinType;
    command->request.notificationId = notificationId;
    // The loading screen keeps the player from joining two tribes at once. An accepted application is followed up while
    // the player does something else.
    const bool isWaitedFor = joinType != JoinTribeType::ApplyAcceptedAndJoin;
    const auto loading = isWaitedFor && context.rootUI ? context.rootUI->ShowLoadingScreen() : nullptr;
    const auto tell = [&context, loading, onResponded](bool isJoined) {
        if (loading) loading->Close();
        onResponded(isJoined);
        if (!isJoined && loading) context.rootUI->Say(context.localisation->GetTranslation("Tribe_JoinError"));
    };
    const auto answered = [&context, joinType, isWaitedFor, tell](const RespJoinTribe& response) {
        PlayerTO& player = *context.player;
        Shared<TribeTO> tribe = response.jointedTribeTO;
        // A tribe that the player founds before this answer counts for more.
        const bool isElsewhere = tribe && !isWaitedFor &&
                                 PlayerHelper::IsPlayerInTribe(*player.coreInfo, context.Config()) &&
                                 std::as_const(player).coreInfo->playerTribeInfo->tribeId != tribe->tribeId;
        if (isElsewhere) tribe = {};
        const bool isJoined = response.status == JoinTribeStatus::NoError && !isElsewhere;
        if (tribe) {
            TribeHelper::Join(player, tribe);
            context.analyticsHelper->LogTribeAction("Join", tribe->tribeId, protobuf::NameOf(joinType));
        }
        Log::Write(Log::Info, "Joining Tribe: Type: " + protobuf::NameOf(joinType) +
                                  " Result: " + protobuf::NameOf(response.status));
        tell(isJoined);
    };
    const auto unanswered = [&context, tell, tribeId] {  // a login may have brought the tribe instead
        const PlayerCoreTO& core = *context.Player().coreInfo;
        tell(PlayerHelper::IsPlayerInTribe(core, context.Config()) && core.playerTribeInfo->tribeId == tribeId);
    };
    AskServer(context, command, {&context, answered}, {&context, unanswered});
}

static void JoinWhenWithoutTribe(GlobalContext& context, const std::string& tribeId, JoinTribeType joinType,
                                 const TribeActions::Joined& onResponded, const std::string& notificationId) {
    const PlayerCoreTO& core = *context.Player().coreInfo;
    const GameConfig& config = context.Config();
    const bool isMember = PlayerHelper::IsPlayerInTribe(core, config);
    if (PlayerHelper::IsTribesUnlocked(core, config) && !isMember) {
        return SendJoinTribeCommand(context, tribeId, joinType, onResponded, notificationId);
    }
    // The player has accepted an invitation, and is told why that fails.
    if (joinType == JoinTribeType::RecruitedAndJoin && context.rootUI) {
        const LocalisationRepository& texts = *context.localisation;
        context.rootUI->ShowTopNotification(
            isMember ? texts.GetTranslation("Tribe_LeaveFirst")
                     : texts.GetFormattedTranslation("Tribe_UnlockLevel", config.root->tribeConfig->requiredLandLevel));
    }
    onResponded(false);
}

void TribeActions::JoinTribe(GlobalContext& context, const TribeTO& tribe, Joined onResponded) {
    const PlayerCoreTO& core = *context.Player().coreInfo;
    if (PlayerHelper::IsTribesUnlocked(core, context.Config()) && HasStarsFor(context, tribe)) {
        SendJoinTribeCommand(context, tribe.tribeId.str(), JoinTribeType::JoinOpen, onResponded, "");
    } else {
        onResponded(false);
    }
}
void TribeActions::JoinTribeAfterSuccessfulApplication(GlobalContext& context, const std::string& notificationId,
                                                       const std::string& tribeId, Joined onResponded) {
    JoinWhenWithoutTribe(context, tribeId, JoinTribeType::ApplyAcceptedAndJoin, onResponded, notificationId);
}
void TribeActions::JoinTribeAfterInvite(GlobalContext& context, const std::string& notificationId,
                                        const std::string& tribeId, Joined onResponded) {
    JoinWhenWithoutTribe(context, tribeId, JoinTribeType::RecruitedAndJoin, onResponded, notificationId);
}
bool TribeActions::ApplyToJoinTribe(GlobalContext& context, TribeTO& tribe) {
    PlayerTO& player = *context.player;
    const TribeBasicInfo& info = *std::as_const(tribe.tribeBasicInfo);
    if (info.tribeVisibilityType != TribeVisibilityType::Approve ||
        tribe.HasPlayerAppliedToJoinTribe(player.playerId) || !HasStarsFor(context, tribe)) {
        return false;
    }
    BeginDayWhenDue(PlayersRecord(context));
    Shared<TribeMemberTO> application = Make<TribeMemberTO>();
    application->playerId = player.playerId;
    application->playerInfo = PlayerService::CreatePlayerInfo(player);
    application->applyTime = context.serverTime->NowMs();
    tribe.tribeApplications.Put(player.playerId, std::move(application));
    player.tribeInfos.Put(tribe.tribeId, Shared<TribeTO>(&tribe));  // known from now on, when it was only searched for

    const auto change = std::make_shared<TribeApplyAuditChange>();
    change->audit.tribeId = tribe.tribeId;
    Enact(context, change);
    context.analyticsHelper->LogTribeAction("Apply", tribe.tribeId);
    return true;
}

// ---- Members

bool TribeActions::HasRoom(const GlobalContext& context, const TribeTO& ownTribe) {
    const auto coming = std::ranges::count_if(ownTribe.tribeApplications, &TribeMemberTO::accepted);
    const auto members = static_cast<int64_t>(ownTribe.tribeMembers.size()) + coming;
    if (members < context.Config().root->tribeConfig->maxMemberCapacity) return true;
    context.rootUI->ShowTopNotification(context.localisation->GetTranslation("Tribe_Full"));
    return false;
}

// A leader may remove anybody, a manager only plain members.
bool TribeActions::RemoveMemberFromTribe(GlobalContext& context, const TribeMemberTO& member) {
    const PlayerTO& player = context.Player();
    Shared<TribeTO> tribe = player.tribeInfos.Get(player.coreInfo->playerTribeInfo->tribeId);
    const protobuf::Str memberId = member.playerId;  // `member` may be the entry that goes
    if (!tribe || !tribe->IsPlayerMember(memberId)) return false;
    const bool isPlainMember = !tribe->IsPlayerLeader(memberId) && !tribe->IsPlayerManager(memberId);
    const bool mayRemove =
        tribe->IsPlayerLeader(player.playerId) || (tribe->IsPlayerManager(player.playerId) && isPlainMember);
    if (!mayRemove) return false;

    const auto change = std::make_shared<TribeRemoveMemberAuditChange>();
    change->audit.tribeId = tribe->tribeId;
    change->audit.memberPlayerId = memberId;
    Enact(context, change);
    context.playerCache->ClearPlayerProfileCache();  // the profile names the tribe
    context.analyticsHelper->LogTribeAction("Remove", tribe->tribeId);
    return true;
}

bool TribeActions::LeaveTribe(GlobalContext& context) {
    PlayerTO& player = *context.player;
    const Shared<PlayerTribeInfo> membership = player.coreInfo->playerTribeInfo;
    if (!membership || membership->tribeId.empty()) return false;
    const protobuf::Str tribeId = membership->tribeId;
    TribeTO* tribe = player.tribeInfos.Find(tribeId);
    if (tribe && !CanLeaveTribe(context, *tribe)) return false;

    const auto change = std::make_shared<TribeLeaveAuditChange>();
    change->audit.tribeId = tribeId;
    Enact(context, change);
    context.analyticsHelper->LogTribeAction("Leave", tribeId);
    return true;
}
bool TribeActions::CanLeaveTribe(const GlobalContext& context, const TribeTO& tribe) {
    const protobuf::Str& playerId = context.player->playerId;
    if (!tribe.IsPlayerLeader(playerId) || tribe.tribeMembers.empty()) return true;
    return tribe.tribeMembers.size() == 1 && tribe.IsPlayerMember(playerId);
}
