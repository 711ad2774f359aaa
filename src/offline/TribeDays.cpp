#include "offline/TribeDays.h"

#include "engine/core/Milliseconds.h"
#include "engine/device/Random.h"
#include "model/Days.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "model/TribeHelper.h"
#include "model/WishTree.h"
#include "offline/Audits.h"
#include "offline/InventedPlayers.h"
#include "offline/InventedTribes.h"
#include "offline/Replies.h"
#include "schema/currency.h"
#include "schema/lands.h"
#include "schema/model_types.h"
#include "schema/profiles.h"
#include "schema/tribe_audits.h"
#include "schema/tribe_requests.h"
#include "schema/tribes.h"

using protobuf::Make;

namespace {

Shared<TribeTO> OwnTribe(const OfflineGame& game) {
    if (!PlayerHelper::IsPlayerInTribe(game.Core(), game.config)) return {};
    return game.player.tribeInfos.Get(game.Core().playerTribeInfo->tribeId);
}

// ---- Who is in it

bool HasRoom(const TribeTO& tribe, const GameConfig& config) {
    return static_cast<int32_t>(tribe.tribeMembers.size()) < config.root->tribeConfig->maxMemberCapacity;
}

// An accepted applicant comes after a while, or before the next login.
Shared<TribeMemberTO> LetIn(TribeTO& tribe, const protobuf::Str& playerId, const OfflineGame& game) {
    const Shared<TribeMemberTO> application = tribe.tribeApplications.Get(playerId);
    if (!application || !application->accepted || !HasRoom(tribe, game.config)) return {};
    AddMember(tribe, application->playerInfo->Clone(), game.nowMs);
    tribe.tribeApplications.Erase(playerId);
    return tribe.tribeMembers.Get(playerId);
}
void LetInLater(OfflineGame& game, const protobuf::Str& playerId) {
    TellLater(game, Random::Between(10, 40), [playerId](OfflineGame& later) {
        Shared<TribeTO> tribe = OwnTribe(later);
        const Shared<TribeMemberTO> member = tribe ? LetIn(*tribe, playerId, later) : Shared<TribeMemberTO>();
        if (!member) return Shared<SentNotification>();
        Shared<SentNotification> notification = GenerateTribeNotification(later, TribeMessageType::MemberJoin);
        TribeMessageNotificationTO& message = *notification->tribeMessageNotificationTO;
        message.fromInfo = member->playerInfo;
        message.joinedTribeMemberTO = member->Clone();
        message.tribeBasicInfo = tribe->tribeBasicInfo->Clone();
        return notification;
    });
}

void OnAccept(const TribeAcceptAudit& audit, OfflineGame& game) {
    LetInLater(game, audit.memberPlayerId);
}
OFFLINE_AUDIT(TribeAccept, OnAccept)

// Friends are glad to come.
void OnRecruit(const TribeRecruitMemberAudit& audit, OfflineGame& game) {
    Shared<TribeTO> tribe = OwnTribe(game);
    if (!tribe || tribe->tribeMembers.Contains(audit.targetPlayerId)) return;
    TribeMemberTO& invited = tribe->tribeApplications.Ensure(audit.targetPlayerId, &TribeMemberTO::playerId);
    invited.playerInfo = FindPlayer(game, audit.targetPlayerId);
    invited.accepted = true;
    LetInLater(game, audit.targetPlayerId);
}
OFFLINE_AUDIT(TribeRecruitMember, OnRecruit)

// Sailors without a tribe find one that somebody has founded: about one a day, as long as it is not closed.
void BringStrangers(TribeTO& tribe, int days, const OfflineGame& game) {
    constexpr int kMostAtOnce = 4, kTries = 200;
    const TribeBasicInfo& head = *std::as_const(tribe.tribeBasicInfo);
    if (head.tribeVisibilityType == TribeVisibilityType::Closed) return;
    const Sailors sailors(game.config, game.nowMs);
    // Nobody asks for a place that others wait for, and the last one is kept for a friend.
    const int free = game.config.root->tribeConfig->maxMemberCapacity - 1 -
                     static_cast<int>(tribe.tribeMembers.size() + tribe.tribeApplications.size());
    int expected = std::min({days, kMostAtOnce, free});
    for (int tried = 0; tried < kTries && expected > 0; ++tried) {
        const Sailor sailor = sailors.At(Random::Below(Sailors::Count));
        if (sailor.tribe >= 0 || sailor.stars < head.minStarToJoin) continue;
        const Shared<PlayerInfoTO> player = sailors.ProfileOf(sailor);
        if (tribe.tribeMembers.Contains(player->playerId)) continue;
        --expected;
        if (head.tribeVisibilityType == TribeVisibilityType::Open) {
            AddMember(tribe, player, game.nowMs - Random::Below(DayMS));
        } else {
            TribeMemberTO& application = tribe.tribeApplications.Ensure(player->playerId, &TribeMemberTO::playerId);
            application.playerInfo = player;
            application.applyTime = game.nowMs;
        }
    }
}

// ---- The wish tree

// The points for a double attack are for both of its shots: each brings half of them.
int64_t PointsFor(GameState fight, bool isBlocked, const GameConfig& config) {
    const TribeWishTreeConfig& rules = *config.root->tribeConfig->tribeWishTreeConfig;
    if (isBlocked) return rules.progressivePointsRewardForBlockedAttack;
    const auto* reward = rules.progressivePointsRewardForNewGameState.Find(protobuf::NameOf(fight));
    const bool isOneOfTwo = fight == GameState::DoubleAttackOne || fight == GameState::DoubleAttackTwo;
    return reward ? reward->progressivePointsReward / (isOneOfTwo ? 2 : 1) : 0;
}

}  // namespace

void WaterWishTree(OfflineGame& game, GameState fight, bool isBlocked, int multiplier) {
    Shared<TribeTO> tribe = OwnTribe(game);
    const int64_t points = PointsFor(fight, isBlocked, game.config) * multiplier;
    if (!tribe || points <= 0) return;
    Shared<SentNotification> notification = GenerateWishTreeNotification(game, points);
    TribeMessageNotificationTO& message = *notification->tribeMessageNotificationTO;
    tribe->tribeWishTreeTO = message.updatedTribeWishTreeTO->Clone();
    if (TribeMemberTO* own = tribe->tribeMembers.Find(game.player.playerId)) {
        own->wishTreePoints += points;
        message.joinedTribeMemberTO = own->Clone();
    }
    TellLater(game, 0, [notification](OfflineGame&) { return notification; });
}

// ---- Day by day

namespace {

void ForgetOldTalk(TribeTO& tribe, const OfflineGame& game) {
    const TribeChatConfig& rules = *game.config.root->tribeConfig->tribeChatConfig;
    for (const TribeChatTO& chat : tribe.tribeChatList) {
        const int64_t end = chat.time + rules.textMessageLifetimeHours * HourMS;
        if (std::max(end, chat.expirationTime) < game.nowMs) tribe.tribeChatList.Erase(chat.tribeChatId);
    }
}

}  // namespace

// The tribe as it was known, with what its members have done since.
static Shared<TribeTO> UpToDate(const Shared<TribeTO>& known, const OfflineGame& game) {
    constexpr int64_t kLongestTalkMs = DayMS;
    if (!known->tribeMembers.Contains(game.player.playerId)) return known;
    const InventedTribes tribes(game.config, game.nowMs);
    Shared<TribeTO> tribe = known->Clone();
    TribeMemberTO& own = *tribe->tribeMembers.Find(game.player.playerId);
    BeginCounts(own, game.nowMs);
    const int64_t before = std::max<int64_t>(own.joinTime, own.playerInfo.Ensure().lastActiveTime);
    if (tribes.Find(known->tribeId) >= 0) {
        tribes.RenewMembers(*tribe);
    } else {
        const auto day = [&own](int64_t timeMs) { return static_cast<int>((timeMs - own.joinTime) / DayMS); };
        BringStrangers(*tribe, day(game.nowMs) - day(before), game);  // the player may look in each hour
    }
    for (const TribeMemberTO& application : tribe->tribeApplications) LetIn(*tribe, application.playerId, game);
    TribeBasicInfo& head = tribe->tribeBasicInfo.Ensure();
    TribeWishTreeTO& tree = tribe->tribeWishTreeTO.Ensure();
    for (TribeMemberTO& member : tribe->tribeMembers) {
        if (&member == &own) continue;
        const int64_t xp = member.xpTotal, points = member.wishTreePoints;
        tribes.GoOn(member, tree.startTime);
        const int64_t gain = std::max<int64_t>(0, member.xpTotal - xp);
        head.xpSum += gain;
        head.xpTournament += std::min(gain, tribes.XpOfSeason(member));
        tree.progressivePoints += std::max<int64_t>(0, member.wishTreePoints - points);
    }
    own.playerInfo = PlayerService::CreatePlayerInfo(game.player)->Clone();
    own.playerInfo->lastActiveTime = game.nowMs;
    CountMembers(*tribe);
    NoteReachedRewards(tree, game.config, game.nowMs);
    head.xpLevel = std::max(head.xpLevel, TribeHelper::LevelOf(*game.config.root->tribeConfig, head.xpSum));
    ForgetOldTalk(*tribe, game);
    tribes.AddTalk(*tribe, std::max(before, game.nowMs - kLongestTalkMs), game.player);
    return tribe;
}

// ---- What the last wish tree still held

namespace {

struct LastWishTree {
    std::vector<const WishTreeReward*> unclaimed;
    CurrencyList paid;  // and not told yet
};

void PayLastWishTree(OfflineGame& game) {
    auto& [unclaimed, paid] = game.memory.Of<LastWishTree>();
    for (const WishTreeReward* gift : std::exchange(unclaimed, {})) {
        const CurrencyList held = game.config.GetRewardKeyCurrencyAmounts(gift->rewardKeys, game.LandNumber());
        PlayerCurrencyService().TopUpCurrency(*game.player.coreInfo, held);
        PlayerService::AddChests(*game.player.gameData, gift->chestIds);
        paid = PlayerCurrencyService::CombineCurrencyLists(paid, held);
    }
}

// The game claims the last gifts as a tree ends: for the server, the next one has begun.
void OnClaimed(const TribeClaimWishTreeRewardAudit& audit, OfflineGame& game) {
    if (audit.time >= game.Core().playerTribeInfo->wishTreeProgress->startTime) return;
    const TribeWishTreeConfig& gifts = *game.config.root->tribeConfig->tribeWishTreeConfig;
    auto& unclaimed = game.memory.Of<LastWishTree>().unclaimed;
    for (const int32_t level : audit.regularRewardLevels) std::erase(unclaimed, gifts.regularRewards.Find(level));
    for (const int32_t level : audit.additionalRewardLevels) std::erase(unclaimed, gifts.additionalRewards.Find(level));
}
OFFLINE_AUDIT(TribeClaimWishTreeReward, OnClaimed)

}  // namespace

void NoteWhenWishTreeIsOver(OfflineGame& game) {
    const Shared<TribeTO> tribe = OwnTribe(game);
    if (!tribe || std::as_const(*tribe).tribeWishTreeTO->startTime == 0) return;
    const int64_t end = EndOfWishTree(*tribe, game.config);
    if (end > game.nowMs) return;
    OfflineGame then = game;
    then.nowMs = end - HourMS;  // the others have gone on until then. A game that runs begins its tree a little late
    const Shared<TribeTO> grown = UpToDate(tribe, then);
    auto& unclaimed = game.memory.Of<LastWishTree>().unclaimed;
    for (const WishTreeLevel& level : WishTree::LevelsOf(game.player, *grown, game.config)) {
        if (level.regularState == TreeRewardState::Open) unclaimed.push_back(level.regular);
        if (level.additionalState == TreeRewardState::Open) unclaimed.push_back(level.additional);
    }
}
CurrencyList TakeGiftsOfLastWishTree(OfflineGame& game) {
    return std::exchange(game.memory.Of<LastWishTree>().paid, {});
}

void BringTribeUpToDate(OfflineGame& game) {
    NoteWhenWishTreeIsOver(game);
    PayLastWishTree(game);
    BeginDayWhenDue(game.Record());
    const Shared<TribeTO> known = OwnTribe(game);
    if (!known) {
        // Others are suggested at each start: one that was left would be the only one to choose from.
        for (const TribeTO& tribe : game.player.tribeInfos) {
            if (!tribe.HasPlayerAppliedToJoinTribe(game.player.playerId)) game.player.tribeInfos.Erase(tribe.tribeId);
        }
        return AnswerApplications(game);
    }
    game.player.tribeInfos.Put(known->tribeId, UpToDate(known, game));
    AnswerRequestsToTribe(*known, game);
}

static Shared<RespGetTribeUpdate> AnswerTribeUpdate(const ReqGetTribeUpdate& request, OfflineGame& game) {
    const Shared<TribeTO> known = game.player.tribeInfos.Get(request.tribeId);
    if (!known) return Refused(GetTribeUpdateStatus::NotFound);
    auto response = Make<RespGetTribeUpdate>();
    response->tribeTO = UpToDate(known, game);
    game.Owe([tribe = response->tribeTO->Clone()](PlayerTO& record) { record.tribeInfos.Put(tribe->tribeId, tribe); });
    return response;
}
OFFLINE_ANSWER(GetTribeUpdate, AnswerTribeUpdate)
