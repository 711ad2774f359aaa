#include "offline/InventedTribes.h"

#include <charconv>
#include <numeric>

#include "codec/Codec.h"
#include "config/CardSetTemplate.h"
#include "engine/core/Milliseconds.h"
#include "model/PlayerCurrencyService.h"
#include "model/TribeHelp.h"
#include "model/TribeHelper.h"
#include "offline/Words.h"
#include "schema/chests.h"
#include "schema/config.h"
#include "schema/currency.h"
#include "schema/currency_types.h"
#include "schema/events.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "schema/profiles.h"
#include "schema/tribes.h"

using protobuf::Make;

namespace {

constexpr const char* kTribeIdStart = "tribe-";
constexpr Words kMottos[] = {{"We build, we share, we never sleep.", "Wir bauen, teilen und schlafen nie."},
                             {"Every card finds a home.", "Jede Karte findet ein Zuhause."},
                             {"Fair winds for everybody.", "Guter Wind für alle."},
                             {"Small boats, big plans.", "Kleine Boote, große Pläne."},
                             {"First the tree, then tea.", "Erst der Baum, dann der Tee."},
                             {"Ahoy! Come as you are.", "Ahoi! Komm, wie du bist."}};
constexpr Words kTalk[] = {
    {"Ahoy, everybody!", "Ahoi zusammen!"},
    {"The wish tree has grown again. Thank you all!", "Der Wunschbaum ist wieder gewachsen. Danke euch allen!"},
    {"Who's up for a raid?", "Wer kommt mit auf Beutezug?"},
    {"I finished my land! On to the next one.", "Mein Land ist fertig! Auf zum nächsten."},
    {"Does anybody have a card to spare?", "Hat jemand eine Karte übrig?"},
    {"Welcome to our new members!", "Willkommen an alle Neuen!"},
    {"The market has new goods.", "Auf dem Markt gibt es Nachschub."},
    {"Three eggs left and no lamp. Wish me luck.", "Noch drei Eier und keine Lampe. Drückt mir die Daumen."},
    {"My parrot has learnt to say \"shield\". Too late.", "Mein Papagei kann jetzt „Schild“ sagen. Zu spät."},
    {"Thanks for the card, whoever that was!", "Danke für die Karte, wer es auch war!"},
    {"Two more fights and the next gift is ours.", "Noch zwei Kämpfe, und das nächste Geschenk gehört uns."},
    {"Good morning from the crow's nest.", "Guten Morgen aus dem Krähennest."},
    {"Has anybody built the bakery yet? Is it worth it?", "Hat schon jemand die Bäckerei? Lohnt sie sich?"}};
constexpr int64_t kHurryMs = DayMS;  // all hurry to water a new wish tree: its first gift comes soon
enum TribeTrait { XpPace = 20, TreePace, Motto, Visibility, Stars, Talker = 27, Pause, Card, Helpful };

}  // namespace

InventedTribes::InventedTribes(const GameConfig& config, int64_t nowMs, Language language)
    : config(config), nowMs(nowMs), language(language), sailors(config, nowMs), members(Sailors::Tribes) {
    for (const Sailor& sailor : sailors.Everybody()) {
        if (sailor.tribe >= 0) members[static_cast<size_t>(sailor.tribe)].push_back(sailor);
    }
    const size_t capacity = static_cast<size_t>(std::max(2, config.root->tribeConfig->maxMemberCapacity));
    for (auto& tribe : members) {
        std::ranges::sort(tribe, std::greater(), &Sailor::stars);
        if (tribe.size() >= capacity) tribe.resize(capacity - 1);  // there is always room for one more
    }
}

int InventedTribes::Find(std::string_view id) const {
    if (!id.starts_with(kTribeIdStart)) return -1;
    const std::string_view digits = id.substr(std::string_view(kTribeIdStart).size());
    int number = -1;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    const bool isNumber = error == std::errc() && end == digits.data() + digits.size();
    return isNumber && number >= 0 && number < Sailors::Tribes ? number : -1;
}
int InventedTribes::FindByName(std::string_view name) const {
    for (int number = 0; number < Sailors::Tribes; ++number) {
        if (sailors.TribeName(number) == name) return number;
    }
    return -1;
}

// What somebody gathers in so many days: each has a pace of their own.
static int64_t XpIn(int64_t who, double days) {
    return static_cast<int64_t>(days * (3 + 37 * Sailors::Chance(who, XpPace)));
}
static int64_t TreePointsIn(int64_t who, double days) {
    return static_cast<int64_t>(days * (2 + 30 * Sailors::Chance(who, TreePace)));
}
int64_t InventedTribes::NumberOf(const TribeMemberTO& member) const {
    const std::optional<Sailor> sailor = sailors.Who(member.playerId);
    return sailor ? sailor->number : static_cast<uint32_t>(protobuf::TextHash(member.playerId));
}
double InventedTribes::SeasonDays() const {
    const TribeTournamentConfig& seasons = *config.root->tribeConfig->tribeTournamentConfig;
    if (!TribeHelper::IsTribeXPTournamentActive(seasons, nowMs)) return 0;
    return static_cast<double>(TribeHelper::GetCurrentTimeInTribeXPTournamentSeason(seasons, nowMs)) / DayMS;
}
int64_t InventedTribes::XpOfSeason(const TribeMemberTO& member) const {
    return std::min<int64_t>(member.xpTotal, XpIn(NumberOf(member), SeasonDays()));
}
void InventedTribes::GoOn(TribeMemberTO& member, int64_t treeStartMs) const {
    const int64_t who = NumberOf(member), midnight = nowMs - nowMs % DayMS;
    const int64_t lastSeen = std::max<int64_t>(std::as_const(member).playerInfo->lastActiveTime,
                                               Sailors::LastVisitMs(member.playerId, nowMs));
    if (const Shared<PlayerInfoTO> today = sailors.Find(member.playerId)) member.playerInfo = today;
    member.playerInfo.Ensure().lastActiveTime = lastSeen;
    const auto days = [&member](int64_t fromMs, int64_t toMs) {
        return static_cast<double>(std::max<int64_t>(0, toMs - std::max<int64_t>(fromMs, member.joinTime))) / DayMS;
    };
    member.xpTotal = XpIn(who, days(0, nowMs));
    member.xpWeek = XpIn(who, days(midnight - 6 * DayMS, nowMs));
    member.xpToday = XpIn(who, days(midnight, lastSeen));
    member.wishTreePoints = TreePointsIn(who, days(treeStartMs - kHurryMs, nowMs));
}
int64_t InventedTribes::TreeStartMs() const {
    const int64_t lengthMs = DayMS * std::max(1, config.root->tribeConfig->tribeWishTreeConfig->lengthInDays);
    return nowMs - nowMs % lengthMs;
}

Shared<TribeBasicInfo> InventedTribes::Head(int number) const {
    const TribeConfig& rules = *config.root->tribeConfig;
    const double seasonDays = SeasonDays();
    Shared<TribeBasicInfo> info = Make<TribeBasicInfo>();
    info->tribeId = kTribeIdStart + std::to_string(number);
    info->tribeName = sailors.TribeName(number);
    info->tribeIcon = sailors.CrestOf(number);
    info->tribeSlogan = kMottos[static_cast<size_t>(std::size(kMottos) * Sailors::Chance(number, Motto))].In(language);
    info->isActive = true;
    const double who = Sailors::Chance(number, Visibility);
    info->tribeVisibilityType = who < 0.6   ? TribeVisibilityType::Open
                                : who < 0.9 ? TribeVisibilityType::Approve
                                            : TribeVisibilityType::Closed;
    if (const auto& options = rules.minStarToJoinOptions; !options.empty()) {
        const double demanding = std::pow(Sailors::Chance(number, Stars), 2);
        info->minStarToJoin = options[static_cast<size_t>(static_cast<double>(options.size()) * demanding)];
    }
    info->memberAmount = static_cast<int32_t>(members[static_cast<size_t>(number)].size());
    for (const Sailor& sailor : members[static_cast<size_t>(number)]) {
        info->starSum += sailor.stars;
        info->xpSum += XpIn(sailor.number, sailor.daysPlayed);
        info->xpTournament += XpIn(sailor.number, seasonDays);
    }
    info->xpLevel = TribeHelper::LevelOf(rules, info->xpSum);
    info->xpTournamentEndTime = TribeHelper::GetTribeXPTournamentEndTime(*rules.tribeTournamentConfig, nowMs);
    return info;
}

Shared<TribeTO> InventedTribes::Whole(int number) const {
    constexpr int kManagers = 2;
    Shared<TribeTO> tribe = Make<TribeTO>();
    tribe->tribeBasicInfo = Head(number);
    tribe->tribeId = tribe->tribeBasicInfo->tribeId;
    TribeWishTreeTO& tree = tribe->tribeWishTreeTO.Ensure();
    tree.startTime = TreeStartMs();
    int place = 0;
    for (const Sailor& sailor : members[static_cast<size_t>(number)]) {
        TribeMemberTO& member = tribe->tribeMembers.Ensure(Sailors::IdOf(sailor), &TribeMemberTO::playerId);
        member.joinTime = nowMs - static_cast<int64_t>(sailor.daysPlayed * DayMS);  // from the start of their career
        GoOn(member, tree.startTime);
        tree.progressivePoints += member.wishTreePoints;
        member.isManager = place > 0 && place <= kManagers;
        if (place++ == 0) tribe->leaderPlayerInfo = member.playerInfo;
    }
    for (const WishTreeReward& reward : config.root->tribeConfig->tribeWishTreeConfig->regularRewards) {
        if (reward.progressivePointsRequired > tree.progressivePoints) continue;
        const double part = static_cast<double>(reward.progressivePointsRequired) /
                            static_cast<double>(std::max<int64_t>(tree.progressivePoints, 1));
        const int64_t since = tree.startTime - kHurryMs;
        const int64_t reached = since + static_cast<int64_t>(part * static_cast<double>(nowMs - since));
        tree.regularRewardInfos.Ensure(reward.level, &TribeWishTreeRewardInfo::level).reachedTime =
            std::max<int64_t>(tree.startTime, reached);
    }
    return tribe;
}

void InventedTribes::RenewMembers(TribeTO& tribe) const {
    const int number = Find(tribe.tribeId);
    const Shared<TribeTO> today = Whole(number);
    for (const TribeMemberTO& member : tribe.tribeMembers) {
        const std::optional<Sailor> sailor = sailors.Who(member.playerId);
        const bool hasStopped = sailor && sailor->tribe == number && !today->tribeMembers.Contains(member.playerId);
        if (hasStopped) tribe.tribeMembers.Erase(member.playerId);
    }
    for (const TribeMemberTO& member : today->tribeMembers) {
        if (!tribe.tribeMembers.Contains(member.playerId)) tribe.tribeMembers.Put(member.playerId, member.Clone());
    }
    tribe.leaderPlayerInfo = today->leaderPlayerInfo;
}

// ---- What they say

// Cards of sets that the player has open: those to spare, or all.
static std::vector<const CurrencyTemplate*> CardsToAskFor(const GameConfig& config, const PlayerTO& player,
                                                          bool spareOnes) {
    std::vector<const CurrencyTemplate*> cards;
    const CurrencyRarity rarest = config.root->tribeConfig->tribeChatConfig->maxRarityCanRequest;
    for (const CardSetTemplate* set : config.GetSortedCardSets()) {
        if (!set->IsUnlocked(config, player.coreInfo->landProgress->landNumber)) continue;
        for (const protobuf::Str& id : set->currencyTemplateIds) {
            const CurrencyTemplate* card = config.GetCurrencyById(id);
            if (!card || card->rarity > rarest) continue;
            if (!spareOnes || AmountOf(player.coreInfo->lessUsedCurrencies, id) > 1) cards.push_back(card);
        }
    }
    return cards;
}

// A request for each thing that the events of that time let members ask for.
static std::vector<Shared<TribeChatTO>> EventRequestsAt(int64_t timeMs, const GameConfig& config) {
    std::vector<Shared<TribeChatTO>> all;
    const auto add = [&](TribeChatType type, const protobuf::Str& eventId) {
        TribeChatTO request;
        request.tribeChatType = type;
        request.helpMetaId = eventId;
        if (IsRequestOver(request, config, timeMs)) return;
        const TribeHelp help = TribeHelpFor(request, config);
        for (const CurrencyTemplate* item : ItemsToAskFor(help, config)) {
            request.requestedCurrency = Make<CurrencyAmount>(item->id, help.wanted);
            all.push_back(request.Clone());
        }
    };
    using enum TribeChatType;
    for (const TribeChatType type : {LottoRequest, ChristmasRequest, JigsawRequest}) add(type, {});
    for (const MetaGameTemplate& event : config.metaGames) {
        if (event.tribeHelpForMetaGameConfig) add(MetaRequest, event.id);
    }
    return all;
}

// Somebody speaks about every two hours. Each fourth time it is for a card, and between two of those for an event.
void InventedTribes::AddTalk(TribeTO& tribe, int64_t sinceMs, const PlayerTO& player) const {
    constexpr int64_t kPauseMs = 2 * HourMS;
    constexpr int kAsks = 4, kStep = 5;  // through what there is to say: nobody repeats what was said last
    const auto oneOf = [](const auto& all, double chance) {
        return all[static_cast<size_t>(static_cast<double>(std::size(all)) * chance)];
    };
    std::vector<protobuf::Str> speakers;
    for (const TribeMemberTO& member : std::as_const(tribe).tribeMembers) {
        if (member.playerId != player.playerId) speakers.push_back(member.playerId);
    }
    if (speakers.empty()) return;
    const auto cards = CardsToAskFor(config, player, false), spareCards = CardsToAskFor(config, player, true);
    for (int64_t turn = sinceMs / kPauseMs; turn <= nowMs / kPauseMs; ++turn) {
        const int64_t who = turn * 1000 + static_cast<uint32_t>(protobuf::TextHash(tribe.tribeId)) % 1000;
        const int64_t time =
            turn * kPauseMs + static_cast<int64_t>(static_cast<double>(kPauseMs) * Sailors::Chance(who, Pause));
        if (time <= sinceMs || time > nowMs) continue;
        const auto wishes =
            turn % (2 * kAsks) == kAsks / 2 ? EventRequestsAt(time, config) : std::vector<Shared<TribeChatTO>>();
        Shared<TribeChatTO> chat = wishes.empty() ? Make<TribeChatTO>() : oneOf(wishes, Sailors::Chance(who, Card));
        chat->tribeChatId = tribe.tribeId + "-" + std::to_string(turn);
        chat->fromPlayerId = oneOf(speakers, Sailors::Chance(who, Talker));
        chat->time = time;
        if (!wishes.empty()) {
            chat->helpProgress = static_cast<int32_t>(chat->requestedCurrency->amount * Sailors::Chance(who, Helpful));
        } else if (turn % kAsks == 0 && !cards.empty()) {
            const bool canHelp = !spareCards.empty() && Sailors::Chance(who, Helpful) < 0.7;
            const CurrencyTemplate* card = oneOf(canHelp ? spareCards : cards, Sailors::Chance(who, Card));
            chat->tribeChatType = TribeChatType::CardRequest;
            chat->requestedCurrency = Make<CurrencyAmount>(card->id, 1);
        } else {
            chat->text = kTalk[static_cast<size_t>(turn * kStep) % std::size(kTalk)].In(player.coreInfo->language);
        }
        if (chat->requestedCurrency) chat->expirationTime = time + HourMS * TribeHelpFor(*chat, config).lifetimeHours;
        tribe.tribeChatList.Put(chat->tribeChatId, chat);
        int64_t& lastSeen = tribe.tribeMembers.Find(chat->fromPlayerId)->playerInfo.Ensure().lastActiveTime;
        lastSeen = std::max(lastSeen, time);
    }
}

static void NoteReached(const protobuf::Table<int32_t, WishTreeReward>& rewards, int64_t points, int64_t nowMs,
                        protobuf::Table<int32_t, TribeWishTreeRewardInfo>& reached) {
    for (const WishTreeReward& reward : rewards) {
        if (reward.progressivePointsRequired > points) continue;
        int64_t& time = reached.Ensure(reward.level, &TribeWishTreeRewardInfo::level).reachedTime;
        if (time == 0) time = nowMs;
    }
}
void NoteReachedRewards(TribeWishTreeTO& tree, const GameConfig& config, int64_t nowMs) {
    const TribeWishTreeConfig& rules = *config.root->tribeConfig->tribeWishTreeConfig;
    NoteReached(rules.regularRewards, tree.progressivePoints, nowMs, tree.regularRewardInfos);
    NoteReached(rules.additionalRewards, tree.progressivePoints, nowMs, tree.additionalRewardInfos);
}

void CountMembers(TribeTO& tribe) {
    TribeBasicInfo& head = tribe.tribeBasicInfo.Ensure();
    head.memberAmount = static_cast<int32_t>(tribe.tribeMembers.size());
    head.starSum = 0;
    for (const TribeMemberTO& member : std::as_const(tribe.tribeMembers)) {
        head.starSum += AmountOf(member.playerInfo->currencies, CurrencyType::Stars);
    }
}
TribeMemberTO& AddMember(TribeTO& tribe, const Shared<PlayerInfoTO>& player, int64_t joinTimeMs) {
    TribeMemberTO& member = tribe.tribeMembers.Ensure(player->playerId, &TribeMemberTO::playerId);
    member.playerInfo = player;
    member.joinTime = joinTimeMs;
    CountMembers(tribe);
    return member;
}

Shared<TribeTO> FindTribe(std::string_view id, const GameConfig& config, int64_t nowMs, Language language) {
    const InventedTribes tribes(config, nowMs, language);
    const int known = tribes.Find(id);
    const int64_t letters = std::accumulate(id.begin(), id.end(), int64_t{0});
    Shared<TribeTO> tribe = tribes.Whole(known >= 0 ? known : static_cast<int>(letters % Sailors::Tribes));
    tribe->tribeId = tribe->tribeBasicInfo->tribeId = id;
    return tribe;
}
