#include "offline/InventedTribes.h"

#include <charconv>
#include <numeric>

#include "model/TribeHelper.h"
#include "schema/currency.h"
#include "schema/model_types.h"
#include "schema/tribes.h"

using protobuf::Make;

namespace {

constexpr double kMsInDay = 86'400'000;
constexpr const char* kIdStart = "tribe-";
constexpr const char* kMottos[] = {"We build, we share, we never sleep.", "Every card finds a home.",
                                   "Fair winds for everybody.",           "Small boats, big plans.",
                                   "First the tree, then tea.",           "Ahoy! Come as you are."};
constexpr const char* kTalk[] = {"Ahoy, everybody!",
                                 "The wish tree has grown again. Thank you all!",
                                 "Who joins me for a raid?",
                                 "I finished my land! On to the next one.",
                                 "Does anybody have a card to spare?",
                                 "Welcome to our new members!",
                                 "The market has new goods.",
                                 "Three eggs left and no hint. Wish me luck."};
enum Trait { Pace = 20, TreePace, Motto, Visibility, Stars, LastSeen, Joined, Talker, Pause, Card };

double PartOfDay(int64_t nowMs) {
    return std::fmod(static_cast<double>(nowMs) / kMsInDay, 1.);
}

}  // namespace

InventedTribes::InventedTribes(const GameConfig& config, int64_t nowMs)
    : config(config), nowMs(nowMs), sailors(config, nowMs), members(Sailors::Tribes) {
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
    if (!id.starts_with(kIdStart)) return -1;
    const std::string_view digits = id.substr(std::string_view(kIdStart).size());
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

int64_t InventedTribes::Xp(const Sailor& sailor, double days) const {
    return static_cast<int64_t>(days * (3 + 37 * Sailors::Chance(sailor.number, Pace)));
}
double InventedTribes::TreeDays() const {
    const int length = std::max(1, config.root->tribeConfig->tribeWishTreeConfig->lengthInDays);
    return std::fmod(static_cast<double>(nowMs) / kMsInDay, length);
}

Shared<TribeBasicInfo> InventedTribes::Head(int number) const {
    const TribeConfig& rules = *config.root->tribeConfig;
    const TribeTournamentConfig& seasons = *rules.tribeTournamentConfig;
    const bool isSeason = TribeHelper::IsTribeXPTournamentActive(seasons, nowMs);
    const double seasonDays =
        isSeason ? static_cast<double>(TribeHelper::GetCurrentTimeInTribeXPTournamentSeason(seasons, nowMs)) / kMsInDay
                 : 0;
    Shared<TribeBasicInfo> info = Make<TribeBasicInfo>();
    info->tribeId = kIdStart + std::to_string(number);
    info->tribeName = sailors.TribeName(number);
    info->tribeIcon = sailors.CrestOf(number);
    info->tribeSlogan = kMottos[static_cast<size_t>(std::size(kMottos) * Sailors::Chance(number, Motto))];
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
        info->xpSum += Xp(sailor, sailor.daysPlayed);
        info->xpTournament += Xp(sailor, seasonDays);
    }
    info->xpLevel = 1;
    for (const TribeLevel& level : rules.tribeLevels) {
        if (level.totalXpsToLevelUp <= info->xpSum) info->xpLevel = std::max<int64_t>(info->xpLevel, level.level);
    }
    info->xpTournamentEndTime = TribeHelper::GetTribeXPTournamentEndTime(seasons, nowMs);
    return info;
}

Shared<TribeTO> InventedTribes::Whole(int number) const {
    constexpr int kManagers = 2;
    Shared<TribeTO> tribe = Make<TribeTO>();
    tribe->tribeBasicInfo = Head(number);
    tribe->tribeId = tribe->tribeBasicInfo->tribeId;
    const double today = PartOfDay(nowMs), treeDays = TreeDays();
    TribeWishTreeTO& tree = tribe->tribeWishTreeTO.Ensure();
    tree.startTime = nowMs - static_cast<int64_t>(treeDays * kMsInDay);
    int place = 0;
    for (const Sailor& sailor : members[static_cast<size_t>(number)]) {
        Shared<PlayerInfoTO> player = sailors.ProfileOf(sailor);
        player->lastActiveTime =
            nowMs - static_cast<int64_t>(2 * kMsInDay * std::pow(Sailors::Chance(sailor.number, LastSeen), 3));
        const double daysHere = sailor.daysPlayed * Sailors::Chance(sailor.number, Joined);
        TribeMemberTO& member = AddMember(*tribe, player, nowMs - static_cast<int64_t>(daysHere * kMsInDay));
        member.xpToday = Xp(sailor, today);
        member.xpWeek = Xp(sailor, 6 + today);
        member.xpTotal = Xp(sailor, sailor.daysPlayed);
        member.wishTreePoints = static_cast<int64_t>(treeDays * (2 + 30 * Sailors::Chance(sailor.number, TreePace)));
        tree.progressivePoints += member.wishTreePoints;
        member.isManager = place > 0 && place <= kManagers;
        if (place++ == 0) tribe->leaderPlayerInfo = player;
    }
    AddTalk(*tribe, number);
    for (const WishTreeReward& reward : config.root->tribeConfig->tribeWishTreeConfig->regularRewards) {
        if (reward.progressivePointsRequired > tree.progressivePoints) continue;
        const double part = static_cast<double>(reward.progressivePointsRequired) /
                            static_cast<double>(std::max<int64_t>(tree.progressivePoints, 1));
        Shared<TribeWishTreeRewardInfo> reached = Make<TribeWishTreeRewardInfo>();
        reached->level = reward.level;
        reached->reachedTime = tree.startTime + static_cast<int64_t>(part * treeDays * kMsInDay);
        tree.regularRewardInfos.Put(reward.level, reached);
    }
    return tribe;
}

// Words, and one who asks for a card.
void InventedTribes::AddTalk(TribeTO& tribe, int number) const {
    constexpr int kMessages = 6, kAsks = 4;
    constexpr int64_t kMsInHour = 3'600'000;
    const std::vector<Sailor>& all = members[static_cast<size_t>(number)];
    std::vector<const CurrencyTemplate*> cards;
    for (const CurrencyTemplate& currency : config.currencies) {
        if (currency.currencyType == CurrencyType::Cards && currency.rarity == CurrencyRarity::Common) {
            cards.push_back(&currency);
        }
    }
    const int64_t day = nowMs / static_cast<int64_t>(kMsInDay);
    int64_t time = nowMs;
    for (int i = kMessages; i > 0 && !all.empty(); --i) {
        const int64_t who = (day * Sailors::Tribes + number) * kMessages + i;
        time -= static_cast<int64_t>(static_cast<double>(kMsInHour) * (0.1 + 2 * Sailors::Chance(who, Pause)));
        Shared<TribeChatTO> chat = Make<TribeChatTO>();
        chat->tribeChatId = tribe.tribeId.str() + "-" + std::to_string(who);
        chat->fromPlayerId =
            sailors.ProfileOf(all[static_cast<size_t>(static_cast<double>(all.size()) * Sailors::Chance(who, Talker))])
                ->playerId;
        chat->time = time;
        if (i == kAsks && !cards.empty()) {
            const CurrencyTemplate* card =
                cards[static_cast<size_t>(static_cast<double>(cards.size()) * Sailors::Chance(who, Card))];
            chat->tribeChatType = TribeChatType::CardRequest;
            chat->requestedCurrency = Make<CurrencyAmount>(card->id, 1);
            chat->expirationTime = nowMs + 12 * kMsInHour;
        } else {
            chat->text = kTalk[static_cast<size_t>(who) % std::size(kTalk)];
        }
        tribe.tribeChatList.Put(chat->tribeChatId, chat);
    }
}

TribeMemberTO& AddMember(TribeTO& tribe, const Shared<PlayerInfoTO>& player, int64_t joinTimeMs) {
    Shared<TribeMemberTO> member = Make<TribeMemberTO>();
    member->playerId = player->playerId;
    member->playerInfo = player;
    member->joinTime = joinTimeMs;
    tribe.tribeMembers.Put(member->playerId, member);
    return *member;
}

Shared<TribeTO> FindTribe(std::string_view id, const GameConfig& config, int64_t nowMs) {
    const InventedTribes tribes(config, nowMs);
    const int known = tribes.Find(id);
    const int64_t letters = std::accumulate(id.begin(), id.end(), int64_t{0});
    Shared<TribeTO> tribe = tribes.Whole(known >= 0 ? known : static_cast<int>(letters % Sailors::Tribes));
    tribe->tribeId = tribe->tribeBasicInfo->tribeId = id;
    return tribe;
}
