#include "offline/Notifications.h"

#include "config/CardSetTemplate.h"
#include "model/MetaGame.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "offline/Crates.h"
#include "offline/Draws.h"
#include "offline/Gifts.h"
#include "offline/InventedPlayers.h"
#include "offline/InventedTribes.h"
#include "offline/Unanswered.h"
#include "schema/chests.h"
#include "schema/currency_types.h"
#include "schema/event_games.h"
#include "schema/friends.h"
#include "schema/land_progress.h"
#include "schema/lands.h"
#include "schema/pets.h"
#include "schema/progress.h"
#include "schema/tournaments.h"
#include "schema/tribes.h"

using protobuf::Make;

namespace {

constexpr SentNotificationType kRandomTypes[] = {SentNotificationType::Attack, SentNotificationType::Raid,
                                                 SentNotificationType::FriendMessage, SentNotificationType::SocialGift};
constexpr const char* kChatMessages[] = {
    "Hey there!",
    "Whats up?",
    "Nam quis nulla. Integer malesuada. In in enim a arcu imperdiet malesuada. Sed vel lectus. Donec odio urna, tempus "
    "molestie, port",
    "Message with two lines.\nLine two",
    "1\n2\n3",
    "こんにちは!",
    "Hola!",
    "Allô!"};

Shared<SentNotification> OfType(SentNotificationType type) {
    Shared<SentNotification> notification = Make<SentNotification>();
    notification->notificationType = type;
    return notification;
}

// By whom, and when: an attack and a raid begin alike. Both have an id: without one there is no revenge for them.
template <class Fight>
Fight& BeginFight(SentNotification& notification, Fight& fight, const OfflineGame& game) {
    notification.notificationId = NewGuid();
    fight.attackerPlayerInfo = CreateRandomPlayerInfo(0, true);
    fight.time = game.nowMs;
    return fight;
}

Shared<SentNotification> AttackBySomebody(OfflineGame& game) {
    Shared<SentNotification> notification = OfType(SentNotificationType::Attack);
    AttackNotificationTO& attack = BeginFight(*notification, notification->attackNotificationTO.Ensure(), game);
    const PlayerCoreTO& core = *std::as_const(game.player).coreInfo;
    const LandProgressTO& progress = *core.landProgress;
    const bool isShielded = PlayerCurrencyService().HasEnoughCurrency(core, CurrencyType::Shields, 1);
    if (isShielded && progress.IsLandUpgraded()) game.Count(StatType::Defend);
    const LandTemplate* land = game.config.GetLandById(progress.landNumber);
    if (!land || progress.featureProgress.empty()) return notification;
    const int32_t order = AnyOf(progress.featureProgress).featureOrderNumber;
    for (size_t i = 0; i < land->landFeatures.size(); ++i) {
        if (land->landFeatures[i].featureOrder != order) continue;
        attack.destroyedFeatureIndex = static_cast<int32_t>(i);
        break;
    }
    return notification;
}

// A fifth at most: who saves for a building gets there. Nobody digs where there is nothing.
Shared<SentNotification> RaidBySomebody(const OfflineGame& game) {
    constexpr int64_t kParts = 5;
    const CurrencyAmount* balance = std::as_const(game.player).coreInfo->currencies.Find("Standard");
    const int64_t coins = balance ? balance->amount : 0;
    if (coins < kParts) return {};
    Shared<SentNotification> notification = OfType(SentNotificationType::Raid);
    RaidNotificationTO& raid = BeginFight(*notification, notification->raidNotificationTO.Ensure(), game);
    const int64_t lost = std::min<int64_t>(Random::Between(10'000, 99'999), coins / kParts);
    raid.lostCurrencies.Add(Make<CurrencyAmount>("Standard", lost));
    for (const PetTO& pet : std::as_const(game.player).coreInfo->activePets) {
        if (dynamic_cast<const RaidProtectionPetTemplate*>(game.config.GetPetById(pet.petId))) {
            raid.usedPets.push_back(pet.petId);
        }
    }
    if (Random::Float() < 1.0f / 3) {
        for (const auto* pet : game.config.GetPetTemplatesOfType<RaidPetTemplate>()) {
            raid.attackersSuccessfulPets.push_back(pet->petId);
        }
    }
    return notification;
}

struct Ranking {
    int lastRewarded = 0;  // a place
    int position = 0;
    const protobuf::MessageList<TournamentRewards>* rewards = nullptr;  // null: none this time
};
template <class Bingo>
bool RankInBingo(const MetaGameTemplate& event, Ranking& ranking) {
    const auto* bingo = dynamic_cast<const Bingo*>(&event);
    if (!bingo) return false;
    ranking = {.lastRewarded = bingo->playersPerLeaderboard,
               .position = Random::Between(1, bingo->playersPerLeaderboard)};
    if (Random::Below(2) == 0) ranking.rewards = &bingo->tournamentRewards;
    return true;
}
Ranking Rank(const MetaGameTemplate& event, const ITournamentMetaGame& tournament) {
    Ranking ranking;
    if (RankInBingo<BingoTournamentMetaGameTemplate>(event, ranking) ||
        RankInBingo<BingoTournamentVersion2MetaGameTemplate>(event, ranking)) {
        return ranking;
    }
    const int last = tournament.GetMinPositionForRewards();
    return {.lastRewarded = last, .position = Random::Between(1, last), .rewards = &tournament.GetTournamentRewards()};
}

Shared<SentNotification> EndOfATournament(const OfflineGame& game) {
    const auto tournaments = MetaGameService::GetAllTournamentMetaGames(game.config);
    if (tournaments.empty()) return {};
    const MetaGameTemplate& event = *AnyOf(tournaments);
    const auto kind = MetaGame::Of(event);
    const Ranking ranking = Rank(event, *kind->AsTournament());
    Shared<SentNotification> notification = OfType(SentNotificationType::TournamentRewards);
    notification->notificationId = NewGuid();
    TournamentRewardsNotificationTO& result = notification->tournamentRewardsNotificationTO.Ensure();
    result.metaGameId = event.id;
    result.position = ranking.position;
    result.metaGameInitialEndTime = game.nowMs - 1000;
    if (!ranking.rewards) return notification;
    const TournamentRewards* earned = nullptr;  // the row with the best place that the player has still reached
    for (const TournamentRewards& row : *ranking.rewards) {
        const int limit = earned ? earned->minPosition : ranking.lastRewarded;
        if (row.minPosition >= ranking.position && row.minPosition <= limit) earned = &row;
    }
    if (earned) {
        const int32_t land = MetaGameService::GetRewardLandNumber(event.id, *std::as_const(game.player).coreInfo);
        result.rewards = game.config.GetRewardKeyCurrencyAmounts(earned->rewardKeys, land);
    }
    return notification;
}

}  // namespace

protobuf::Str AnyCard(const GameConfig& config) {
    return AnyOf(AnyOf(config.GetSortedCardSets())->currencyTemplateIds);
}
const char* AnyChatText() {
    return AnyOf(kChatMessages);
}

SentNotificationType RandomNotificationType() {
    return AnyOf(kRandomTypes);
}

Shared<SentNotification> GenerateNotification(OfflineGame& game, SentNotificationType type) {
    constexpr size_t kMostUnanswered = 30;  // nobody goes on writing to who never answers
    const bool isFromFriends = type == SentNotificationType::FriendMessage || type == SentNotificationType::SocialGift;
    if (isFromFriends && UnansweredNotifications(game).size() >= kMostUnanswered) return {};
    const bool isAtPeace = PlayerService::PlayerHasPeaceShield(*std::as_const(game.player).coreInfo, game.nowMs);
    switch (type) {
        case SentNotificationType::Attack:
            return isAtPeace ? Shared<SentNotification>() : AttackBySomebody(game);
        case SentNotificationType::Raid:
            return isAtPeace ? Shared<SentNotification>() : RaidBySomebody(game);
        case SentNotificationType::FriendMessage:
            return GenerateAnyFriendMessage(game);
        case SentNotificationType::TournamentRewards:
            return EndOfATournament(game);
        case SentNotificationType::SocialGift:
            return GenerateSocialGiftNotification(game, Random::Float() > 0.5f);
        default:
            return {};
    }
}

// ---- In the tribe

static Shared<TribeTO> TribeOf(const OfflineGame& game) {
    return game.player.tribeInfos.Get(std::as_const(game.player).coreInfo->playerTribeInfo->tribeId);
}

static Shared<SentNotification> TribeMessage(TribeMessageType type, const OfflineGame& game) {
    Shared<SentNotification> notification = OfType(SentNotificationType::Tribe);
    notification->notificationId = NewGuid();
    TribeMessageNotificationTO& message = notification->tribeMessageNotificationTO.Ensure();
    message.messageType = type;
    message.time = game.nowMs;
    return notification;
}

Shared<SentNotification> GenerateTribeNotification(const OfflineGame& game, TribeMessageType type) {
    constexpr const char* kOtherTribe = "tribe-7";
    Shared<SentNotification> notification = TribeMessage(type, game);
    TribeMessageNotificationTO& message = *notification->tribeMessageNotificationTO;
    const PlayerCoreTO& core = *std::as_const(game.player).coreInfo;
    const bool isMember = PlayerHelper::IsPlayerInTribe(core, game.config);
    message.tribeId = isMember ? core.playerTribeInfo->tribeId : protobuf::Str(kOtherTribe);
    message.fromInfo = CreateRandomPlayerInfo(30, false);
    if (type == TribeMessageType::ApplyRequest) {
        message.fromInfo = CreateRandomPlayerInfo(0, true);
        TribeMemberTO& applicant = message.joinedTribeMemberTO.Ensure();
        applicant.playerId = message.fromInfo->playerId;
        applicant.playerInfo = message.fromInfo;
        applicant.applyTime = game.nowMs;
        if (const Shared<TribeTO> own = TribeOf(game)) {
            Shared<TribeTO>(own)->tribeApplications.Put(applicant.playerId, applicant.Clone());
        }
    }
    if (type == TribeMessageType::ChatCardDonate) {
        message.gift.Add(Make<CurrencyAmount>(AnyCard(game.config), 1));
        game.memory.Of<SentGifts>().byNotification[notification->notificationId.str()] = message.gift;
    }
    if (type == TribeMessageType::AcceptRequest) {
        message.tribeBasicInfo = FindTribe(kOtherTribe, game.config, game.nowMs)->tribeBasicInfo;
    }
    if (type == TribeMessageType::AcceptRequest || type == TribeMessageType::RecruitMember) {
        game.memory.Of<TribesThatWait>().byNotification[notification->notificationId.str()] = kOtherTribe;
    }
    return notification;
}

template <class Lotto>
static const Lotto* EventThatAsks(const GameConfig& config) {
    return MetaGameService::GetFirstMetaGameTemplateOfType<Lotto>(config);
}

// What somebody asks the tribe for; nothing when it is but a message.
static void FillRequest(TribeChatTO& chat, const OfflineGame& game) {
    constexpr int64_t kMsInHour = 3'600'000;
    const TribeChatConfig& rules = *game.config.root->tribeConfig->tribeChatConfig;
    const auto ask = [&](const protobuf::Str& currency, int amount, const char* text) {
        chat.requestedCurrency = Make<CurrencyAmount>(currency, amount);
        chat.expirationTime = game.nowMs + kMsInHour;
        chat.text = text;
    };
    const auto* lotto = EventThatAsks<FruitLottoTournamentMetaGameTemplate>(game.config);
    const auto* jigsaw = EventThatAsks<JigsawLottoTournamentMetaGameTemplate>(game.config);
    if (chat.tribeChatType == TribeChatType::CardRequest) {
        ask(AnyCard(game.config), 1, "[Card Request should be showing]");
        chat.cardDonated = Random::Float() > 0.8f;
    } else if (chat.tribeChatType == TribeChatType::LottoRequest && lotto) {
        ask(AnyOf(lotto->associatedCurrencies), rules.lottoAmountPerRequest, "[Lotto Request should be showing]");
        chat.helpProgress = Random::Below(rules.lottoAmountPerRequest);
    } else if (chat.tribeChatType == TribeChatType::JigsawRequest && jigsaw) {
        ask(jigsaw->associatedCurrency, rules.jigsawAmountPerRequest, "[Jigsaw Request should be showing]");
        chat.helpProgress = Random::Below(rules.jigsawAmountPerRequest);
    } else {
        chat.tribeChatType = TribeChatType::Text;
        chat.text = AnyChatText();
    }
}

Shared<SentNotification> GenerateTribeChatNotification(OfflineGame& game, int64_t timeMs) {
    constexpr int kThreeDaysMs = 3 * 24 * 3'600'000;
    constexpr TribeChatType kKinds[] = {TribeChatType::Text, TribeChatType::CardRequest, TribeChatType::LottoRequest,
                                        TribeChatType::JigsawRequest};
    Shared<TribeTO> tribe = TribeOf(game);
    if (!tribe) return {};
    Shared<SentNotification> notification = TribeMessage(TribeMessageType::ChatMessage, game);
    TribeMessageNotificationTO& message = *notification->tribeMessageNotificationTO;
    message.tribeId = tribe->tribeId;
    const bool isOwn = Random::Float() > 0.7f;
    message.fromInfo = isOwn ? PlayerService::CreatePlayerInfo(game.player) : CreateRandomPlayerInfo(0, true);
    if (!tribe->tribeMembers.Contains(message.fromInfo->playerId)) {
        TribeMemberTO& member = AddMember(*tribe, message.fromInfo, game.nowMs);
        member.wishTreePoints = Random::Below(500);
        message.joinedTribeMemberTO = member.Clone();
        tribe->tribeBasicInfo->memberAmount = static_cast<int32_t>(tribe->tribeMembers.size());
        message.tribeBasicInfo = tribe->tribeBasicInfo->Clone();
    }
    TribeChatTO& chat = message.tribeChatTO.Ensure();
    chat.tribeChatId = NewGuid();
    chat.fromPlayerId = message.fromInfo->playerId;
    chat.tribeChatType = AnyOf(kKinds);
    FillRequest(chat, game);
    message.tribeChatType = chat.tribeChatType;
    if (chat.tribeChatType == TribeChatType::Text) message.message = chat.text;
    message.time = chat.time = timeMs != 0 ? timeMs : game.nowMs - Random::Below(kThreeDaysMs);
    return notification;
}

Shared<SentNotification> GenerateWishTreeNotification(const OfflineGame& game, int64_t pointsGain) {
    const Shared<TribeTO> tribe = TribeOf(game);
    if (!tribe) return {};
    Shared<SentNotification> notification = TribeMessage(TribeMessageType::WishTreeProgressUpdate, game);
    TribeMessageNotificationTO& message = *notification->tribeMessageNotificationTO;
    message.tribeId = tribe->tribeId;
    message.updatedTribeWishTreeTO = tribe->tribeWishTreeTO->Clone();
    TribeWishTreeTO& tree = *message.updatedTribeWishTreeTO;
    tree.progressivePoints += pointsGain;
    message.wishTreeProgressivePoints = tree.progressivePoints;
    NoteReachedRewards(tree, game.config, game.nowMs);
    return notification;
}

Shared<SentNotification> GenerateTribeHelpNotification(const OfflineGame& game, TribeHelp what) {
    const auto* lotto = EventThatAsks<FruitLottoTournamentMetaGameTemplate>(game.config);
    const auto* jigsaw = EventThatAsks<JigsawLottoTournamentMetaGameTemplate>(game.config);
    const bool isLotto = what == TribeHelp::Lotto;
    if (isLotto ? !lotto : !jigsaw) return {};
    const protobuf::Str currency = isLotto ? AnyOf(lotto->associatedCurrencies) : jigsaw->associatedCurrency;
    const CurrencyTemplate* known = game.config.GetCurrencyById(currency);
    if (!known) return {};
    Shared<SentNotification> notification = TribeMessage(TribeMessageType::ChatLottoHelp, game);
    notification->tribeMessageNotificationTO->fromInfo = CreateRandomPlayerInfo(0, true);
    const std::vector<std::string> items{known->bindToTemplateId.str()};
    notification->tribeMessageNotificationTO->rewardCrates.Add(MakeRewardCrate(game.config, items, "crate"));
    return notification;
}
