// Finding a tribe, founding one, joining, and talking in it.
#include <set>

#include "engine/core/LowerCase.h"
#include "engine/core/Milliseconds.h"
#include "model/Days.h"
#include "model/Effects.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "model/TribeHelp.h"
#include "model/TribeHelper.h"
#include "offline/Answers.h"
#include "offline/Audits.h"
#include "offline/Crates.h"
#include "offline/Draws.h"
#include "offline/InventedTribes.h"
#include "offline/Replies.h"
#include "offline/TribeDays.h"
#include "offline/Unanswered.h"
#include "offline/Words.h"
#include "schema/currency.h"
#include "schema/currency_types.h"
#include "schema/device_files.h"
#include "schema/events.h"
#include "schema/model_types.h"
#include "schema/profiles.h"
#include "schema/tribe.h"
#include "schema/tribe_audits.h"
#include "schema/tribe_requests.h"
#include "schema/tribes.h"

using protobuf::Make;

static void OnLeave(const TribeLeaveAudit& audit, OfflineGame& game) {
    const TribeTO* tribe = std::as_const(game.player).tribeInfos.Find(audit.tribeId);
    if (tribe) game.memory.Of<LastingServerMemory>().leftTribes.Put(audit.tribeId, tribe->tribeBasicInfo->Clone());
}
OFFLINE_AUDIT(TribeLeave, OnLeave)

// A player who comes back to a tribe finds it no smaller than they have left it.
static Shared<TribeTO> AsItWasLeft(Shared<TribeTO> tribe, OfflineGame& game) {
    const TribeBasicInfo* left = game.memory.Of<LastingServerMemory>().leftTribes.Find(tribe->tribeId);
    if (!left) return tribe;
    TribeBasicInfo& head = *tribe->tribeBasicInfo;
    head.xpSum = std::max<int64_t>(head.xpSum, left->xpSum);
    head.xpLevel = std::max(head.xpLevel, left->xpLevel);
    if (head.xpTournamentEndTime == left->xpTournamentEndTime) {
        head.xpTournament = std::max<int64_t>(head.xpTournament, left->xpTournament);
    }
    return tribe;
}

// Players whom the tribe has accepted may join, whatever it asks of others, while there is room.
static bool MayJoin(const ReqJoinTribe& request, const TribeTO& tribe, OfflineGame& game) {
    const TribeBasicInfo& head = *tribe.tribeBasicInfo;
    if (static_cast<int>(tribe.tribeMembers.size()) >= game.config.root->tribeConfig->maxMemberCapacity) return false;
    if (request.joinTribeType == JoinTribeType::JoinOpen) {
        return head.tribeVisibilityType == TribeVisibilityType::Open &&
               AmountOf(game.Core(), CurrencyType::Stars) >= head.minStarToJoin;
    }
    const auto& waiting = game.memory.Of<TribesThatWait>().byNotification;
    const auto letIn = waiting.find(request.notificationId.str());
    return letIn != waiting.end() && letIn->second == request.tribeId;
}

static void BecomeMember(const Shared<TribeTO>& tribe, OfflineGame& game, bool isFounder = false) {
    game.memory.Of<TribesThatWait>().askedByPlayer.clear();
    game.Owe([tribe, isFounder](const RecordNow& now) {
        PlayerTO& record = now.player;
        // A tribe that the player founds before the answer is there counts for more than an accepted application.
        if (!isFounder && PlayerHelper::IsPlayerInTribe(*record.coreInfo, now.config)) return;
        TribeHelper::Join(record, tribe->Clone());
    });
}

static Shared<RespJoinTribe> AnswerJoinTribe(const ReqJoinTribe& request, OfflineGame& game) {
    constexpr int64_t kTalkHours = 12;  // a new member can read what was said in that time
    const PlayerTO& player = game.player;
    if (PlayerHelper::IsPlayerInTribe(*player.coreInfo, game.config)) return Refused(JoinTribeStatus::Error);
    const TribeTO* known = player.tribeInfos.Find(request.tribeId);  // from the list in which the player chose it
    Shared<TribeTO> tribe =
        known ? known->Clone()
              : AsItWasLeft(FindTribe(request.tribeId, game.config, game.nowMs, player.coreInfo->language), game);
    if (!MayJoin(request, *tribe, game)) return Refused(JoinTribeStatus::Error);
    game.memory.Of<TribesThatWait>().byNotification.erase(request.notificationId.str());
    tribe->tribeApplications.Erase(player.playerId);
    AddMember(*tribe, PlayerService::CreatePlayerInfo(player)->Clone(), game.nowMs).lastDailyResetTime =
        EndOfDay(game.nowMs);
    InventedTribes(game.config, game.nowMs).AddTalk(*tribe, game.nowMs - kTalkHours * HourMS, player);
    auto response = Make<RespJoinTribe>();
    response->jointedTribeTO = tribe;
    BecomeMember(tribe, game);
    return response;
}
OFFLINE_ANSWER(JoinTribe, AnswerJoinTribe)

// ---- Finding one

namespace {

struct TribesShown {
    int next = 0;  // another refresh shows others
};

void Suggest(RespGetOrSearchTribes& response, const InventedTribes& tribes, OfflineGame& game) {
    constexpr int kStep = 17;  // has no divisor in common with their number: all have their turn
    const int64_t stars = AmountOf(game.Core(), CurrencyType::Stars);
    int& next = game.memory.Of<TribesShown>().next;
    std::vector<Shared<TribeTO>> suggested;
    const auto most = static_cast<size_t>(game.config.root->tribeServerConfig->suggestionSize);
    for (int tried = 0; suggested.size() < most && tried < Sailors::Tribes; ++tried) {
        const Shared<TribeTO> tribe = AsItWasLeft(tribes.Whole(next), game);
        next = (next + kStep) % Sailors::Tribes;
        if (tribe->tribeBasicInfo->tribeVisibilityType != TribeVisibilityType::Closed) suggested.push_back(tribe);
    }
    std::ranges::stable_partition(
        suggested, [&](const Shared<TribeTO>& tribe) { return tribe->tribeBasicInfo->minStarToJoin <= stars; });
    for (const Shared<TribeTO>& tribe : suggested) response.tribeInfos.Add(tribe);
}
void Search(RespGetOrSearchTribes& response, const InventedTribes& tribes, std::string_view name, OfflineGame& game) {
    const Sailors sailors(game.config, game.nowMs);
    const auto most = static_cast<size_t>(game.config.root->tribeServerConfig->searchResultMaxSize);
    for (int number = 0; number < Sailors::Tribes && response.tribeInfos.size() < most; ++number) {
        if (LowerCase(sailors.TribeName(number)).find(LowerCase(name)) != std::string::npos) {
            response.tribeInfos.Add(AsItWasLeft(tribes.Whole(number), game));
        }
    }
}

Shared<RespGetOrSearchTribes> AnswerSearch(const ReqGetOrSearchTribes& request, OfflineGame& game) {
    Shared<RespGetOrSearchTribes> response = Make<RespGetOrSearchTribes>();
    const InventedTribes tribes(game.config, game.nowMs, game.Core().language);
    if (!request.tribeName.empty()) {
        Search(*response, tribes, request.tribeName, game);
    } else if (request.tribeId.empty()) {
        Suggest(*response, tribes, game);
    } else if (const int number = tribes.Find(request.tribeId); number >= 0) {
        response->tribeInfos.Add(AsItWasLeft(tribes.Whole(number), game));
    } else {
        response->status = GetOrSearchTribesStatus::TribeNotFound;
    }
    return response;
}
OFFLINE_ANSWER(GetOrSearchTribes, AnswerSearch)

// ---- A new one

Shared<TribeTO> Found(const ReqCreateTribe& request, const OfflineGame& game) {
    Shared<TribeTO> tribe = Make<TribeTO>();
    tribe->tribeId = NewGuid();
    TribeBasicInfo& head = tribe->tribeBasicInfo.Ensure();
    head.tribeId = tribe->tribeId;
    head.tribeName = request.tribeName;
    head.tribeSlogan = request.tribeSlogan;
    head.tribeIcon = request.tribeIcon;
    head.tribeVisibilityType = request.tribeVisibilityType;
    head.minStarToJoin = request.minStarToJoin;
    head.createTime = game.nowMs;
    head.isActive = true;
    head.xpLevel = 1;
    head.xpTournamentEndTime =
        TribeHelper::GetTribeXPTournamentEndTime(*game.config.root->tribeConfig->tribeTournamentConfig, game.nowMs);
    tribe->leaderPlayerInfo = PlayerService::CreatePlayerInfo(game.player)->Clone();
    TribeMemberTO& founder = AddMember(*tribe, tribe->leaderPlayerInfo, game.nowMs);
    founder.applyTime = game.nowMs;
    founder.lastDailyResetTime = EndOfDay(game.nowMs);
    TribeWishTreeTO& tree = tribe->tribeWishTreeTO.Ensure();
    tree.startTime = InventedTribes(game.config, game.nowMs).TreeStartMs();
    tree.progressivePoints = 50;  // a gift to begin with
    for (const WishTreeReward& reward : game.config.root->tribeConfig->tribeWishTreeConfig->regularRewards) {
        tree.regularRewardInfos.Ensure(reward.level, &TribeWishTreeRewardInfo::level);
    }
    return tribe;
}

Shared<RespCreateTribe> AnswerCreateTribe(const ReqCreateTribe& request, OfflineGame& game) {
    Shared<RespCreateTribe> response = Make<RespCreateTribe>();
    if (request.tribeName.empty() || PlayerHelper::IsPlayerInTribe(*game.player.coreInfo, game.config)) {
        response->status = CreateTribeStatus::Error;
    } else if (InventedTribes(game.config, game.nowMs).FindByName(request.tribeName) >= 0) {
        response->status = CreateTribeStatus::TribeNameExist;
        response->tribeNameSuggestion = request.tribeName + " 2";
    } else if (!game.TakePrice(ListOf(*game.config.root->tribeConfig->createCost))) {
        response->status = CreateTribeStatus::NotEnoughCurrency;
    } else {
        response->tribeTO = Found(request, game);
        BecomeMember(response->tribeTO, game, true);
    }
    return response;
}
OFFLINE_ANSWER(CreateTribe, AnswerCreateTribe)

}  // namespace

// A tribe that chooses its members lets the player in after a while.
static void LetPlayerIn(const protobuf::Str& tribeId, OfflineGame& game) {
    game.memory.Of<TribesThatWait>().askedByPlayer.insert(tribeId.str());
    TellLater(game, Random::Between(10, 30), [id = tribeId](OfflineGame& later) {
        if (!later.memory.Of<TribesThatWait>().askedByPlayer.erase(id.str())) return Shared<SentNotification>();
        Shared<SentNotification> notification = GenerateTribeNotification(later, TribeMessageType::AcceptRequest);
        TribeMessageNotificationTO& message = *notification->tribeMessageNotificationTO;
        const Shared<TribeTO> tribe = FindTribe(id, later.config, later.nowMs, later.Core().language);
        message.tribeId = id;
        message.tribeBasicInfo = tribe->tribeBasicInfo;
        message.fromInfo = tribe->leaderPlayerInfo;
        later.memory.Of<TribesThatWait>().byNotification[notification->notificationId.str()] = id;
        return notification;
    });
}
static void OnApply(const TribeApplyAudit& application, OfflineGame& game) {
    LetPlayerIn(application.tribeId, game);
}
OFFLINE_AUDIT(TribeApply, OnApply)

void AnswerApplications(OfflineGame& game) {
    for (const TribeTO& tribe : std::as_const(game.player).tribeInfos) {
        if (tribe.HasPlayerAppliedToJoinTribe(game.player.playerId)) LetPlayerIn(tribe.tribeId, game);
    }
}

// ---- In it

static TribeMessageType KindOfAnswer(TribeChatType asked) {
    switch (asked) {
        case TribeChatType::CardRequest:
            return TribeMessageType::ChatCardDonate;
        case TribeChatType::LottoRequest:
            return TribeMessageType::ChatLottoHelp;
        case TribeChatType::ChristmasRequest:
            return TribeMessageType::ChatChristmasHelp;
        case TribeChatType::JigsawRequest:
            return TribeMessageType::ChatJigsawHelp;
        case TribeChatType::MetaRequest:
            return TribeMessageType::ChatMetaHelp;
        default:
            return TribeMessageType::ChatMessage;
    }
}

// The other members; none when the player is alone in the tribe, or has left it.
static std::vector<const TribeMemberTO*> OthersIn(const protobuf::Str& tribeId, const OfflineGame& game) {
    const bool isMember = game.Core().playerTribeInfo->tribeId == tribeId;
    const TribeTO* tribe = isMember ? std::as_const(game.player).tribeInfos.Find(tribeId) : nullptr;
    std::vector<const TribeMemberTO*> others;
    if (!tribe) return others;
    for (const TribeMemberTO& member : tribe->tribeMembers) {
        if (member.playerId != game.player.playerId) others.push_back(&member);
    }
    return others;
}

namespace {
struct MembersSaid {
    size_t lines = 0;  // one after the other: nobody repeats what has just been said
};
}  // namespace

// Somebody in the tribe answers what the player has said or asked for there.
static Shared<SentNotification> AnswerOfMember(OfflineGame& game, const protobuf::Str& tribeId,
                                               const TribeChatTO& said) {
    constexpr Words kAnswers[] = {{"Ahoy!", "Ahoi!"},
                                  {"Well said.", "Gut gesagt."},
                                  {"Fair winds to you!", "Guten Wind dir!"},
                                  {"Haha!", "Haha!"},
                                  {"See you at the Harbour Race.", "Wir sehen uns beim Hafenrennen."}};
    const std::vector<const TribeMemberTO*> others = OthersIn(tribeId, game);
    if (others.empty()) return {};
    const TribeMemberTO& from = *AnyOf(others);
    Shared<SentNotification> notification = TribeMessage(game, KindOfAnswer(said.tribeChatType));
    TribeMessageNotificationTO& message = *notification->tribeMessageNotificationTO;
    message.tribeId = tribeId;
    message.fromInfo = from.playerInfo->Clone();
    if (message.messageType == TribeMessageType::ChatCardDonate) {
        message.gift.Add(said.requestedCurrency->Clone());
        return notification;
    }
    if (message.messageType != TribeMessageType::ChatMessage) {
        const CurrencyTemplate* wanted = game.config.GetCurrencyById(said.requestedCurrency->currencyTemplateId);
        if (!wanted) return {};
        const std::vector<std::string> items{wanted->bindToTemplateId.str()};
        message.rewardCrates.Add(MakeRewardCrate(game.config, items));
        return notification;
    }
    TribeChatTO& answer = message.tribeChatTO.Ensure();
    answer.tribeChatId = NewGuid();
    answer.fromPlayerId = from.playerId;
    answer.time = game.nowMs;
    answer.text = kAnswers[game.memory.Of<MembersSaid>().lines++ % std::size(kAnswers)].In(game.Core().language);
    return notification;
}

namespace {
struct RequestsHeard {
    std::set<std::string> ids;
};
}  // namespace

// False: the request was heard before, and those who help are on their way.
static bool Hear(const TribeChatTO& asked, OfflineGame& game) {
    return game.memory.Of<RequestsHeard>().ids.insert(asked.tribeChatId.str()).second;
}

// A card from one member, an event's item from each of several; the request shows how many have helped.
static void Help(const Shared<TribeChatTO>& asked, const protobuf::Str& tribeId, OfflineGame& game) {
    if (OthersIn(tribeId, game).empty() || !Hear(*asked, game)) return;
    double seconds = 0;
    for (int32_t helped = 1; helped <= asked->requestedCurrency->amount; ++helped) {
        seconds += Random::Between(6, 20);
        TellLater(game, seconds,
                  [asked, tribeId](OfflineGame& later) { return AnswerOfMember(later, tribeId, *asked); });
        TellLater(game, seconds, [asked, tribeId, helped](OfflineGame& later) {
            if (later.Core().playerTribeInfo->tribeId != tribeId) return Shared<SentNotification>();
            Shared<SentNotification> notification = GenerateTribeNotification(later, TribeMessageType::ChatMessage);
            TribeMessageNotificationTO& message = *notification->tribeMessageNotificationTO;
            message.tribeChatTO = asked->Clone();
            message.tribeChatTO->helpProgress = helped;
            message.tribeChatTO->cardDonated = asked->tribeChatType == TribeChatType::CardRequest;
            return notification;
        });
    }
}

// All help that was due when the game was closed has arrived, also for a request whose time has run out. It is kept at
// once: the game may be closed again.
void AnswerRequestsToTribe(const TribeTO& tribe, OfflineGame& game) {
    const TribeMemberTO* own = tribe.tribeMembers.Find(game.player.playerId);
    const int64_t lastHere = own && own->playerInfo ? own->playerInfo->lastActiveTime : 0;
    for (const TribeChatTO& asked : tribe.tribeChatList) {
        const int64_t time = std::max<int64_t>(asked.time, lastHere);
        const bool isOpen = asked.fromPlayerId == game.player.playerId && !IsRequestOver(asked, game.config, time);
        if (!isOpen || OthersIn(tribe.tribeId, game).empty() || !Hear(asked, game)) continue;
        const auto wanted = static_cast<int32_t>(asked.requestedCurrency->amount);
        for (int32_t helped = asked.helpProgress; helped < wanted; ++helped) {
            const Shared<SentNotification> help = AnswerOfMember(game, tribe.tribeId, asked);
            if (help) KeepUntilAnswered(game, help);
        }
        TribeChatTO* shown = game.player.tribeInfos.Find(tribe.tribeId)->tribeChatList.Find(asked.tribeChatId);
        if (!shown) continue;
        shown->helpProgress = wanted;
        shown->cardDonated = asked.tribeChatType == TribeChatType::CardRequest;
    }
}

static bool MayAsk(const TribeChatTO& asked, OfflineGame& game) {
    const TribeHelp rules = TribeHelpFor(asked, game.config);
    const int32_t before = RequestedFromTribe(game.player, asked.tribeChatType, asked.helpMetaId, game.nowMs);
    return asked.requestedCurrency && asked.requestedCurrency->amount <= rules.wanted && before < rules.perDay;
}

static Shared<RespTribeSendChatMessage> SendChatMessage(const ReqTribeSendChatMessage& request, OfflineGame& game) {
    const auto isAllowed = [&game](const TribeChatTO& asked) {
        if (!asked.text.IsNull() && asked.text.empty()) return false;
        return KindOfAnswer(asked.tribeChatType) == TribeMessageType::ChatMessage || MayAsk(asked, game);
    };
    if (!request.tribeChatInfo || !isAllowed(*request.tribeChatInfo)) {
        return Refused(TribeSendChatMessageStatus::Error);
    }
    auto response = Make<RespTribeSendChatMessage>();
    response->tribeChatInfo = request.tribeChatInfo->Clone();
    response->tribeChatInfo->tribeChatId = NewGuid();
    response->tribeChatInfo->fromPlayerId = game.player.playerId;
    const TribeMessageType answer = KindOfAnswer(request.tribeChatInfo->tribeChatType);
    if (answer != TribeMessageType::ChatMessage) {
        const TribeChatTO& asked = *request.tribeChatInfo;
        game.Owe([kind = asked.tribeChatType, eventId = asked.helpMetaId](const RecordNow& now) {
            ++RequestsToTribe(now.player, kind, eventId, now.nowMs).done;
        });
        response->tribeChatInfo->expirationTime =
            game.nowMs + TribeHelpFor(*request.tribeChatInfo, game.config).lifetimeHours * HourMS;
    }
    game.Owe([said = response->tribeChatInfo->Clone(), to = request.tribeId](PlayerTO& record) {
        if (std::as_const(record).coreInfo->playerTribeInfo->tribeId != to) return;
        const TribeTO* tribe = record.tribeInfos.Find(to);
        const bool isKnown = tribe && tribe->tribeChatList.Contains(said->tribeChatId);  // and perhaps answered
        if (!isKnown) KeepTalk(*said, record);
    });
    if (answer != TribeMessageType::ChatMessage) {
        Help(response->tribeChatInfo, request.tribeId, game);
        return response;
    }
    TellLater(game, Random::Between(6, 20), [said = response->tribeChatInfo, to = request.tribeId](OfflineGame& later) {
        return AnswerOfMember(later, to, *said);
    });
    return response;
}
OFFLINE_ANSWER(TribeSendChatMessage, SendChatMessage)
