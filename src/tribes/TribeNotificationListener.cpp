#include "tribes/TribeNotificationListener.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GameLogger.h"
#include "app/PlayerCache.h"
#include "app/ServerTime.h"
#include "model/Days.h"
#include "model/News.h"
#include "model/PlayerCurrencyService.h"
#include "model/TribeHelper.h"
#include "net/Enact.h"
#include "schema/currency_types.h"
#include "schema/friends.h"
#include "schema/model_types.h"
#include "schema/profiles.h"
#include "social/base/FriendsService.h"
#include "social/base/PromptNews.h"
#include "tribes/TribeDialog.h"
#include "tribes/TribeInfoPopup.h"
#include "tribes/TribeReplies.h"
#include "tribes/base/ChatCache.h"
#include "tribes/base/TribeActions.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

void TribeNotificationListener::OnNotificationReceived(const ReceivedNotification& notification) {
    const std::string id = notification.notificationId.str();
    const Shared<const Message> message = notification.tribeMessageNotificationTO;
    if (!message) return GameLogger::Error(GameLogger::GeneralError, "a notification of the tribe says nothing: " + id);
    const Action process(this, [this, id, message] { ProcessNotification(id, *message); });
    if (globalContext.player) return process();
    globalContext.coroutineRepository->StartRoutine(globalContext.WaitForLocalPlayerToBeSet(process));
}

void TribeNotificationListener::ProcessNotification(const std::string& id, const Message& message) {
    BeginDayWhenDue(PlayersRecord(globalContext));  // news of the next wish tree would hide that the last one is over
    if (message.fromInfo) globalContext.friendsService->NoteVisit(message.fromInfo->playerId, message.time);
    Handle(id, message);
    UpdateTribeFromNotification(message);
    const bool isOnlyTalk = message.messageType == TribeMessageType::ChatMessage && !message.tribeBasicInfo &&
                            !message.joinedTribeMemberTO && !message.leftTribeMemberTO;
    if (!isOnlyTalk) ShowChanges();  // the chat shows talk by itself
}

void TribeNotificationListener::ShowChanges() {
    MainDialog* main = globalContext.rootUI ? globalContext.rootUI->GetMainDialog() : nullptr;
    if (!main) return;
    main->RefreshNotifications();
    if (auto* popup = globalContext.rootUI->GetPopup<TribeInfoPopup>()) popup->Refresh();
    if (auto* page = main->GetPage<TribeDialog>()) page->RefreshPages();
}

// Such news come late, when the next wish tree grows already: that one begins at nothing, whatever the last one had.
static bool IsOfLastWishTree(const TribeMessageNotificationTO& message, const TribeTO& tribe) {
    return tribe.tribeWishTreeTO && message.time > 0 && message.time < tribe.tribeWishTreeTO->startTime;
}

void TribeNotificationListener::Handle(const std::string& id, const Message& message) {
    PlayerTO& player = *globalContext.player;
    switch (message.messageType) {
        case TribeMessageType::ChatMessage:
            return globalContext.chatCache->OnNotificationReceived(message);
        case TribeMessageType::RecruitMember:
            return globalContext.friendsService->CacheNewNotification(TribeFriendNotification{
                id, message.Clone(), globalContext.friendsService->HasSeenRequestOf(message.time)});
        case TribeMessageType::AcceptRequest:
            return JoinAfterApplication(id, message);
        case TribeMessageType::RejectRequest:
            if (TribeTO* tribe = player.tribeInfos.Find(message.tribeId))
                tribe->tribeApplications.Erase(player.playerId);
            return;
        case TribeMessageType::ApplyRequest: {
            TribeTO* tribe = player.tribeInfos.Find(message.tribeId);
            const Shared<TribeMemberTO> applicant =
                message.joinedTribeMemberTO ? message.joinedTribeMemberTO->Clone() : Shared<TribeMemberTO>();
            if (tribe && applicant && !applicant->playerId.empty()) {
                tribe->tribeApplications.Put(applicant->playerId, applicant);
            }
            return;
        }
        case TribeMessageType::RemoveMember:
            if (const TribeTO* tribe = TribeHelper::Remove(player, message.tribeId)) TellRemoved(*tribe);
            return;
        case TribeMessageType::WishTreeProgressUpdate: {
            TribeTO* tribe = globalContext.chatCache->tribeTO();  // the player's own, whether it is named or not
            const bool isOfLeftOne = tribe && !message.tribeId.empty() && message.tribeId != tribe->tribeId;
            if (!tribe || isOfLeftOne || IsOfLastWishTree(message, *tribe)) return;
            tribe->tribeWishTreeTO.Ensure().progressivePoints = message.wishTreeProgressivePoints;
            return;
        }
        case TribeMessageType::ChatCardDonate:
            // The news tell of it, too: the popup comes only on the merge board, and never when the game ends before.
            if (const auto news = NewsOf(id, message, PlayersRecord(globalContext))) AddNews(player, news);
            return TribeReplies::ReceiveCards(globalContext, id, message);
        case TribeMessageType::ChatLottoHelp:
        case TribeMessageType::ChatChristmasHelp:
        case TribeMessageType::ChatJigsawHelp:
        case TribeMessageType::ChatMetaHelp:
            return TribeReplies::ReceiveHelp(globalContext, id, message);
        default:
            return;
    }
}

void TribeNotificationListener::TellRemoved(const TribeTO& tribe) {
    const RootUI* rootUI = globalContext.rootUI.get();
    // The popup shows what only members can do.
    if (auto* popup = rootUI ? rootUI->GetPopup<TribeInfoPopup>() : nullptr) popup->Close();
    auto news = protobuf::Make<EventInfo>();
    news->tribeBasicInfo = tribe.tribeBasicInfo->Clone();
    news->eventType = EventType::RemovedFromTribe;
    news->time = globalContext.serverTime->NowMs();
    PromptNews(globalContext, *news);
}

// For a player who is an officer, and chooses how the tribe presents itself and who is in it. What other officers
// choose comes with InfoUpdate. All other news may be older than the player's own choice: of them only who comes and
// who goes is counted.
static void KeepOfficersDeeds(const TribeBasicInfo& known, const TribeMessageNotificationTO& news, TribeTO& tribe) {
    TribeBasicInfo& head = *tribe.tribeBasicInfo;
    head.tribeIcon = known.tribeIcon;
    head.tribeSlogan = known.tribeSlogan;
    head.tribeVisibilityType = known.tribeVisibilityType;
    head.minStarToJoin = known.minStarToJoin;
    head.memberAmount = known.memberAmount;
    head.starSum = known.starSum;
    const auto count = [&head](const TribeMemberTO& member, int by) {
        head.memberAmount += by;
        head.starSum += by * AmountOf(member.playerInfo->currencies, CurrencyType::Stars);
    };
    const auto &joined = news.joinedTribeMemberTO, &left = news.leftTribeMemberTO;
    const bool isApplicant = news.messageType == TribeMessageType::ApplyRequest;
    if (joined && !isApplicant && !tribe.IsPlayerMember(joined->playerId)) count(*joined, 1);
    if (left && tribe.IsPlayerMember(left->playerId)) count(*left, -1);
}

// A member's gains for the tribe only grow: the player may have added to them since the message was written.
static void KeepGains(const TribeMemberTO* known, TribeMemberTO& told) {
    if (!known || known->xpTotal <= told.xpTotal) return;
    told.xpToday = known->xpToday;
    told.xpWeek = known->xpWeek;
    told.xpTotal = known->xpTotal;
}

// Takes over what the message says of the tribe itself.
void TribeNotificationListener::UpdateTribeFromNotification(const Message& message) {
    TribeTO* tribe = globalContext.player->tribeInfos.Find(message.tribeId);
    if (!tribe) return;
    if (message.tribeBasicInfo) {
        TribeBasicInfo& known = tribe->tribeBasicInfo.Ensure();
        if (known.xpLevel < message.tribeBasicInfo->xpLevel) {
            globalContext.analyticsHelper->LogTribeLevelUp(message.tribeId, known.xpLevel,
                                                           message.tribeBasicInfo->xpLevel);
        }
        const Shared<TribeBasicInfo> before = known.Clone();
        known.MergeFrom(*message.tribeBasicInfo);
        known.xpSum = std::max(known.xpSum, before->xpSum);  // it only grows: the player may have added to it since
        known.xpLevel = std::max(known.xpLevel, before->xpLevel);
        const protobuf::Str& playerId = globalContext.player->playerId;
        const bool isOfficer = tribe->IsPlayerLeader(playerId) || tribe->IsPlayerManager(playerId);
        if (isOfficer && message.messageType != TribeMessageType::InfoUpdate) {
            KeepOfficersDeeds(*before, message, *tribe);
        }
    }
    if (message.joinedTribeMemberTO && message.messageType != TribeMessageType::ApplyRequest) {
        const protobuf::Str& playerId = message.joinedTribeMemberTO->playerId;
        Shared<TribeMemberTO> member = message.joinedTribeMemberTO->Clone();
        if (IsOfLastWishTree(message, *tribe)) member->wishTreePoints = 0;
        KeepGains(std::as_const(tribe->tribeMembers).Find(playerId), *member);
        tribe->tribeMembers.Put(playerId, member);
        tribe->tribeApplications.Erase(playerId);
    }
    if (message.leftTribeMemberTO) tribe->tribeMembers.Erase(message.leftTribeMemberTO->playerId);
    // Profiles that were fetched before name the tribe of then.
    if (message.joinedTribeMemberTO || message.leftTribeMemberTO) globalContext.playerCache->ClearPlayerProfileCache();
    if (message.updatedTribeWishTreeTO && !IsOfLastWishTree(message, *tribe)) {
        tribe->tribeWishTreeTO.Ensure().MergeFrom(*message.updatedTribeWishTreeTO);
    }
}

void TribeNotificationListener::JoinAfterApplication(const std::string& id, const Message& message) {
    if (!message.tribeBasicInfo) return;
    auto news = protobuf::Make<EventInfo>();
    news->playerInfo = message.fromInfo;
    news->tribeBasicInfo = message.tribeBasicInfo;
    news->eventType = EventType::TribeApplicationAccepted;
    news->time = message.time;
    const auto joined = [this, news](bool hasWorked) {
        if (!hasWorked) return;
        PromptNews(globalContext, *news);
        ShowChanges();
    };
    TribeActions::JoinTribeAfterSuccessfulApplication(globalContext, id, message.tribeBasicInfo->tribeId.str(),
                                                      {this, joined});
}
