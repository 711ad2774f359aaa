#include "offline/Notifications.h"

#include "engine/core/Milliseconds.h"
#include "model/MetaGameService.h"
#include "model/PetRules.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "model/TribeHelp.h"
#include "offline/Crates.h"
#include "offline/Draws.h"
#include "offline/InventedPlayers.h"
#include "offline/InventedTribes.h"
#include "offline/Tournaments.h"
#include "offline/Unanswered.h"
#include "schema/bots.h"
#include "schema/chests.h"
#include "schema/currency_types.h"
#include "schema/friends.h"
#include "schema/land_progress.h"
#include "schema/lands.h"
#include "schema/pets.h"
#include "schema/progress.h"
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

// Notes by whom the player is attacked or raided, and when: both begin alike.
template <class Fight>
Fight& BeginFight(Shared<Fight>& fight, const OfflineGame& game) {
    fight.Ensure().attackerPlayerInfo = CreateRandomPlayerInfo();
    fight->time = game.nowMs;
    return *fight;
}

// The player's active pets that defend in this way, and can do it now.
template <class Kind>
std::vector<std::pair<const PetTO*, const Kind*>> Guards(const OfflineGame& game) {
    std::vector<std::pair<const PetTO*, const Kind*>> guards;
    for (const PetTO& pet : game.Core().activePets) {
        const auto* kind = dynamic_cast<const Kind*>(game.config.GetPetById(pet.petId));
        Shared<PetTO> now = pet.Clone();
        PetRules::RegainMana(*now, *game.config.root->petsConfig, game.nowMs);
        if (kind && now->mana >= kind->manaCostPerUsage) guards.emplace_back(&pet, kind);
    }
    return guards;
}

Shared<SentNotification> AttackBySomebody(OfflineGame& game) {
    Shared<SentNotification> notification = NewNotification(SentNotificationType::Attack);
    AttackNotificationTO& attack = BeginFight(notification->attackNotificationTO, game);
    const LandProgressTO& progress = *game.Core().landProgress;
    for (const auto& [pet, block] : Guards<BlockAttackPetTemplate>(game)) {
        const bool blocks =
            Random::Below(100) < PetRules::StatOf(*pet, block->percentageChanceToBlockAttacks, game.config);
        (blocks ? attack.usedSuccessfulPets : attack.usedFailedPets).push_back(pet->petId);
    }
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

// Takes a fifth of the coins at most, so that who saves for a building gets there. Null: there is nothing to dig for.
Shared<SentNotification> RaidBySomebody(const OfflineGame& game) {
    constexpr int64_t kParts = 5;
    const int64_t coins = AmountOf(game.Core(), CurrencyType::Standard);
    if (coins < kParts) return {};
    Shared<SentNotification> notification = NewNotification(SentNotificationType::Raid);
    RaidNotificationTO& raid = BeginFight(notification->raidNotificationTO, game);
    int64_t lost = std::min<int64_t>(Random::Between(10'000, 99'999), coins / kParts);
    for (const auto& [pet, saver] : Guards<RaidProtectionPetTemplate>(game)) {
        lost -= lost * PetRules::StatOf(*pet, saver->percentageDecreaseOfRaidLosses, game.config) / 100;
        raid.usedPets.push_back(pet->petId);
    }
    raid.lostCurrencies = ListOf(CurrencyType::Standard, lost);
    if (Random::Float() < 1.0f / 3) {
        for (const auto* pet : game.config.GetPetTemplatesOfType<RaidPetTemplate>()) {
            raid.attackersSuccessfulPets.push_back(pet->petId);
        }
    }
    return notification;
}

// The player has any place that is paid. In a bingo it is any place at all, and every second time nobody is paid.
Shared<SentNotification> EndOfATournament(const OfflineGame& game) {
    const auto tournaments = MetaGameService::GetAllTournamentMetaGames(game.config);
    if (tournaments.empty()) return {};
    const MetaGameTemplate& event = *AnyOf(tournaments);
    const auto kind = MetaGame::Of(event);
    const ITournamentMetaGame& tournament = *kind->AsTournament();
    const bool isBingo = kind->PointsOfFullCard() > 0;
    Shared<SentNotification> notification = NewNotification(SentNotificationType::TournamentRewards);
    TournamentRewardsNotificationTO& result = notification->tournamentRewardsNotificationTO.Ensure();
    result.metaGameId = event.id;
    result.position =
        Random::Between(1, isBingo ? tournament.EntriesPerLeaderboard() : tournament.GetMinPositionForRewards());
    result.metaGameInitialEndTime = game.nowMs - 1000;
    if (!isBingo || Random::Below(2) == 0) result.rewards = PrizesForPlace(game, event, result.position);
    return notification;
}

}  // namespace

Shared<SentNotification> NewNotification(SentNotificationType type) {
    Shared<SentNotification> notification = Make<SentNotification>();
    notification->notificationType = type;
    notification->notificationId = NewGuid();
    return notification;
}
Shared<SentNotification> FriendMessage(const OfflineGame& game, FriendMessageType type, Shared<PlayerInfoTO> from) {
    Shared<SentNotification> notification = NewNotification(SentNotificationType::FriendMessage);
    FriendMessageNotificationTO& message = notification->friendMessageNotificationTO.Ensure();
    message.fromInfo = std::move(from);
    message.messageType = type;
    message.time = game.nowMs;
    return notification;
}
Shared<SentNotification> TribeMessage(const OfflineGame& game, TribeMessageType type) {
    Shared<SentNotification> notification = NewNotification(SentNotificationType::Tribe);
    TribeMessageNotificationTO& message = notification->tribeMessageNotificationTO.Ensure();
    message.messageType = type;
    message.time = game.nowMs;
    return notification;
}

protobuf::Str AnyCard(const OfflineGame& game) {
    std::vector<const CardSetTemplate*> sets;
    for (const CardSetTemplate* set : game.config.GetSortedCardSets()) {
        if (sets.empty() || set->IsUnlocked(game.config, game.LandNumber())) sets.push_back(set);
    }
    return AnyOf(AnyOf(sets)->currencyTemplateIds);
}
const char* AnyChatText() {
    return AnyOf(kChatMessages);
}

// The game ignores this kind: cards come as social gifts.
static Shared<SentNotification> GiftCardOfSomebody(const OfflineGame& game) {
    Shared<SentNotification> notification = NewNotification(SentNotificationType::GiftCard);
    GiftCardNotificationTO& gift = notification->giftCardNotificationTO.Ensure();
    gift.senderInfo = CreateRandomPlayerInfo();
    gift.cardGift = Make<CurrencyAmount>(AnyCard(game), 2);
    gift.time = game.nowMs;
    return notification;
}

SentNotificationType RandomNotificationType() {
    return AnyOf(kRandomTypes);
}

Shared<SentNotification> GenerateNotification(OfflineGame& game, SentNotificationType type) {
    const bool isAtPeace = PlayerService::PlayerHasPeaceShield(game.Core(), game.nowMs);
    switch (type) {
        case SentNotificationType::Attack:
            return isAtPeace ? Shared<SentNotification>() : AttackBySomebody(game);
        case SentNotificationType::Raid:
            return isAtPeace ? Shared<SentNotification>() : RaidBySomebody(game);
        case SentNotificationType::GiftCard:
            return GiftCardOfSomebody(game);
        case SentNotificationType::FriendMessage:
            return UnlessManyWait(game, GenerateAnyFriendMessage(game));
        case SentNotificationType::TournamentRewards:
            return EndOfATournament(game);
        case SentNotificationType::SocialGift:
            return UnlessManyWait(game, GenerateSocialGiftNotification(game, Random::Float() > 0.5f));
        default:
            return {};
    }
}

// ---- In the tribe

static Shared<TribeTO> TribeOf(const OfflineGame& game) {
    return game.player.tribeInfos.Get(game.Core().playerTribeInfo->tribeId);
}

Shared<SentNotification> GenerateTribeNotification(const OfflineGame& game, TribeMessageType type) {
    constexpr const char* kOtherTribe = "tribe-7";
    if (type == TribeMessageType::WishTreeProgressUpdate) return GenerateWishTreeNotification(game, 0);
    Shared<SentNotification> notification = TribeMessage(game, type);
    TribeMessageNotificationTO& message = *notification->tribeMessageNotificationTO;
    const PlayerCoreTO& core = game.Core();
    const bool isMember = PlayerHelper::IsPlayerInTribe(core, game.config);
    message.tribeId = isMember ? core.playerTribeInfo->tribeId : protobuf::Str(kOtherTribe);
    message.fromInfo = CreateRandomPlayerInfo(30, false);
    if (type == TribeMessageType::ApplyRequest) {
        message.fromInfo = CreateRandomPlayerInfo();
        TribeMemberTO& applicant = message.joinedTribeMemberTO.Ensure();
        applicant.playerId = message.fromInfo->playerId;
        applicant.playerInfo = message.fromInfo;
        applicant.applyTime = game.nowMs;
        if (Shared<TribeTO> own = TribeOf(game)) own->tribeApplications.Put(applicant.playerId, applicant.Clone());
    }
    if (type == TribeMessageType::ChatCardDonate) {
        message.gift = ListOf(AnyCard(game), 1);
    }
    if (type == TribeMessageType::AcceptRequest) {
        message.tribeBasicInfo = FindTribe(kOtherTribe, game.config, game.nowMs, game.Core().language)->tribeBasicInfo;
    }
    if (type == TribeMessageType::AcceptRequest || type == TribeMessageType::RecruitMember) {
        game.memory.Of<TribesThatWait>().byNotification[notification->notificationId.str()] = kOtherTribe;
    }
    return notification;
}

// Empty: there is nothing of that kind to ask for.
static protobuf::Str AnythingToAskFor(TribeChatType kind, const OfflineGame& game) {
    if (kind == TribeChatType::CardRequest) return AnyCard(game);
    TribeChatTO request;
    request.tribeChatType = kind;
    const auto items = ItemsToAskFor(TribeHelpFor(request, game.config), game.config);
    return items.empty() ? protobuf::Str() : AnyOf(items)->id;
}

// What somebody asks the tribe for, or else tells it.
static void FillChat(TribeChatTO& chat, const OfflineGame& game) {
    const protobuf::Str currency = AnythingToAskFor(chat.tribeChatType, game);
    if (currency.empty()) {
        chat.tribeChatType = TribeChatType::Text;
        chat.text = AnyChatText();
        return;
    }
    const int32_t wanted = TribeHelpFor(chat, game.config).wanted;
    chat.requestedCurrency = Make<CurrencyAmount>(currency, wanted);
    chat.expirationTime = game.nowMs + HourMS;
    const bool isCard = chat.tribeChatType == TribeChatType::CardRequest;
    const bool isLotto = chat.tribeChatType == TribeChatType::LottoRequest;
    chat.text = std::string(isCard ? "[Card" : isLotto ? "[Lotto" : "[Jigsaw") + " Request should be showing]";
    chat.cardDonated = isCard && Random::Float() > 0.8f;
    chat.helpProgress = Random::Below(wanted);
}

Shared<SentNotification> GenerateTribeChatNotification(OfflineGame& game, int64_t timeMs) {
    constexpr int kThreeDaysMs = 3 * DayMS;
    constexpr TribeChatType kKinds[] = {TribeChatType::Text, TribeChatType::CardRequest, TribeChatType::LottoRequest,
                                        TribeChatType::JigsawRequest};
    Shared<TribeTO> tribe = TribeOf(game);
    if (!tribe) return {};
    Shared<SentNotification> notification = TribeMessage(game, TribeMessageType::ChatMessage);
    TribeMessageNotificationTO& message = *notification->tribeMessageNotificationTO;
    message.tribeId = tribe->tribeId;
    message.time = timeMs != 0 ? timeMs : game.nowMs - Random::Below(kThreeDaysMs);
    const bool isOwn = Random::Float() > 0.7f;
    message.fromInfo = isOwn ? PlayerService::CreatePlayerInfo(game.player) : CreateRandomPlayerInfo();
    if (!tribe->tribeMembers.Contains(message.fromInfo->playerId)) {
        TribeMemberTO& member = AddMember(*tribe, message.fromInfo, game.nowMs);
        if (message.time >= std::as_const(*tribe).tribeWishTreeTO->startTime)
            member.wishTreePoints = Random::Below(500);
        message.joinedTribeMemberTO = member.Clone();
        message.tribeBasicInfo = tribe->tribeBasicInfo->Clone();
    }
    TribeChatTO& chat = message.tribeChatTO.Ensure();
    chat.tribeChatId = NewGuid();
    chat.fromPlayerId = message.fromInfo->playerId;
    chat.tribeChatType = AnyOf(kKinds);
    FillChat(chat, game);
    message.tribeChatType = chat.tribeChatType;
    if (chat.tribeChatType == TribeChatType::Text) message.message = chat.text;
    chat.time = message.time;
    return notification;
}

Shared<SentNotification> GenerateWishTreeNotification(const OfflineGame& game, int64_t pointsGain) {
    const Shared<TribeTO> tribe = TribeOf(game);
    if (!tribe) return {};
    Shared<SentNotification> notification = TribeMessage(game, TribeMessageType::WishTreeProgressUpdate);
    TribeMessageNotificationTO& message = *notification->tribeMessageNotificationTO;
    message.tribeId = tribe->tribeId;
    message.updatedTribeWishTreeTO = tribe->tribeWishTreeTO->Clone();
    TribeWishTreeTO& tree = *message.updatedTribeWishTreeTO;
    tree.progressivePoints += pointsGain;
    message.wishTreeProgressivePoints = tree.progressivePoints;
    NoteReachedRewards(tree, game.config, game.nowMs);
    return notification;
}

Shared<SentNotification> GenerateTribeHelpNotification(const OfflineGame& game, TribeChatType asked) {
    const CurrencyTemplate* currency = game.config.GetCurrencyById(AnythingToAskFor(asked, game));
    if (!currency) return {};
    Shared<SentNotification> notification = TribeMessage(game, TribeMessageType::ChatLottoHelp);
    notification->tribeMessageNotificationTO->fromInfo = CreateRandomPlayerInfo();
    const std::vector<std::string> items{currency->bindToTemplateId.str()};
    notification->tribeMessageNotificationTO->rewardCrates.Add(MakeRewardCrate(game.config, items));
    return notification;
}
