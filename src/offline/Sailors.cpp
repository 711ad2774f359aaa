#include "offline/Sailors.h"

#include <charconv>

#include "codec/Codec.h"
#include "engine/core/Milliseconds.h"
#include "model/PlayerCurrencyService.h"
#include "offline/InventedPlayers.h"
#include "schema/currency_types.h"
#include "schema/lands.h"
#include "schema/rewards.h"
#include "schema/tribes.h"

namespace {

constexpr const char* kFirstNames[] = {"Anna",  "Bodo",  "Carla", "Dario", "Elif",  "Fumi",  "Greta", "Hugo",
                                       "Ines",  "Jonas", "Kaito", "Lena",  "Mateo", "Nora",  "Oskar", "Paula",
                                       "Ravi",  "Sofia", "Tom",   "Yara",  "Aiko",  "Björn", "Chloé", "Dev",
                                       "Emma",  "Farid", "Gwen",  "Henry", "Ida",   "João",  "Kofi",  "Lucía",
                                       "Milan", "Nuria", "Omar",  "Petra", "Rosa",  "Sam",   "Tilda", "Viktor"};
constexpr const char* kLastNames[] = {"Lind",    "Quick",     "Fairwind", "Marlow", "Seabright", "Hook",    "Sandor",
                                      "Núñez",   "Harbour",   "Winter",   "Okoye",  "Keel",      "Tanaka",  "Barrow",
                                      "Nilsson", "Costa",     "Gale",     "Petrov", "Moss",      "Rivers",  "Adler",
                                      "Singh",   "Driftwood", "Moreau",   "Stone",  "Larsen",    "Compass", "Silva",
                                      "Brook",   "Falk",      "Haddad",   "Sail",   "Weber",     "Coral",   "Novak"};
constexpr const char* kTribeMoods[] = {"Night",  "Silver",  "Lucky",  "Brave", "Tidal",   "Golden", "Merry",
                                       "Stormy", "North",   "Quiet",  "Salty", "Royal",   "Wild",   "Moonlit",
                                       "Sunny",  "Harbour", "Velvet", "Misty", "Thunder", "Copper"};
constexpr const char* kTribeKinds[] = {"Owls",   "Foxes",  "Wolves",  "Bears",   "Lions",    "Dragons",
                                       "Whales", "Eagles", "Krakens", "Anchors", "Unicorns", "Crowns"};
constexpr const char* kSailorIdStart = "sailor-";

enum Trait { Begin, Career, Talent, Pace, First, Last, Face, InTribe, TribeNumber, Absence };

template <size_t N>
const char* OneOf(const char* const (&names)[N], double chance) {
    return names[static_cast<size_t>(chance * N)];
}

}  // namespace

double Sailors::Chance(int64_t who, int64_t what) {
    uint64_t x = static_cast<uint64_t>(who) * 0x9E3779B97F4A7C15u + static_cast<uint64_t>(what) * 0xD1B54A32D192ED03u;
    x = (x ^ x >> 30) * 0xBF58476D1CE4E5B9u;
    x = (x ^ x >> 27) * 0x94D049BB133111EBu;
    return static_cast<double>((x ^ x >> 31) >> 11) / static_cast<double>(uint64_t{1} << 53);
}

int64_t Sailors::LastVisitMs(std::string_view playerId, int64_t nowMs) {
    const int64_t who = protobuf::TextHash(playerId);
    const int64_t pauseMs = (1 + static_cast<int64_t>(35 * std::pow(Chance(who, Absence), 3))) * HourMS;
    const auto visit = [&](int64_t period) {
        return period * pauseMs + static_cast<int64_t>(static_cast<double>(pauseMs) * Chance(who, period));
    };
    const int64_t latest = visit(nowMs / pauseMs);
    return latest <= nowMs ? latest : visit(nowMs / pauseMs - 1);
}

// The stars that this land brings, with those that cards and pets usually add meanwhile.
static double StarsOf(const LandTemplate& land, const GameConfig& config) {
    constexpr double kWithCardsAndPets = 1.4;
    const StarRewards& stars = *config.root->starRewards;
    int upgrades = 0;
    for (const LandFeatureTemplate& feature : land.landFeatures) upgrades += static_cast<int>(feature.levels.size());
    return kWithCardsAndPets *
           (upgrades * stars.amountOfStarsGainedOnLandFeatureUpgrade + stars.amountOfStarsGainedOnMoveLand);
}
Sailors::Sailors(const GameConfig& config, int64_t nowMs) : config(config), today(static_cast<double>(nowMs) / DayMS) {
    for (const LandTemplate* land : config.GetSortedLandTemplates()) mostStars += StarsOf(*land, config);
}
const LandTemplate* Sailors::ReachedLand(int64_t stars) const {
    const LandTemplate* reached = nullptr;
    auto left = static_cast<double>(stars);
    for (const LandTemplate* land : config.GetSortedLandTemplates()) {
        reached = land;
        left -= StarsOf(*land, config);
        if (left < 0) break;
    }
    return reached;
}

static double CareerDays(int number) {
    return 300 + 600 * Sailors::Chance(number, Career);
}

// One career follows the other, all of the same length.
Sailor Sailors::At(int number) const {
    const double age = today / CareerDays(number) + Chance(number, Begin);
    return During(number, static_cast<int>(age), age - std::floor(age));
}

Sailor Sailors::During(int number, int career, double age) const {
    constexpr int kCountries = 13;
    const int64_t who = int64_t{career} * Count + number;
    Sailor sailor{.number = number, .career = career, .isFromHere = number % kCountries == 0};
    sailor.daysPlayed = age * CareerDays(number);
    const double talent = 0.1 + 0.9 * Chance(who, Talent);  // how far they come in the end
    sailor.stars = static_cast<int64_t>(mostStars * talent * std::pow(age, 0.6 + 0.6 * Chance(who, Pace)));
    if (Chance(who, InTribe) < 0.3) sailor.tribe = static_cast<int>(Tribes * Chance(who, TribeNumber));
    return sailor;
}

std::vector<Sailor> Sailors::Everybody() const {
    std::vector<Sailor> everybody;
    everybody.reserve(Count);
    for (int number = 0; number < Count; ++number) everybody.push_back(At(number));
    return everybody;
}

static int64_t PersonOf(const Sailor& sailor) {
    return int64_t{sailor.career} * Sailors::Count + sailor.number;
}
std::string Sailors::IdOf(const Sailor& sailor) {
    return kSailorIdStart + std::to_string(PersonOf(sailor));
}
Shared<PlayerInfoTO> Sailors::ProfileOf(const Sailor& sailor) const {
    const int64_t who = PersonOf(sailor);
    Shared<PlayerInfoTO> player = protobuf::Make<PlayerInfoTO>();
    player->playerId = IdOf(sailor);
    player->playerName =
        std::string(OneOf(kFirstNames, Chance(who, First))) + " " + OneOf(kLastNames, Chance(who, Last));
    player->playerIcon = FaceOf(player->playerName, static_cast<uint32_t>(1e6 * Chance(who, Face)));
    PlayerCurrencyService().TopUpCurrency(player->currencies, CurrencyType::Stars, sailor.stars);
    if (sailor.tribe >= 0) {
        player->tribeName = TribeName(sailor.tribe);
        player->tribeIcon = CrestOf(sailor.tribe);
    }
    return player;
}

std::optional<Sailor> Sailors::Who(std::string_view playerId) const {
    if (!playerId.starts_with(kSailorIdStart)) return {};
    const std::string_view digits = playerId.substr(std::string_view(kSailorIdStart).size());
    int64_t who = -1;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), who);
    if (error != std::errc() || end != digits.data() + digits.size() || who < 0) return {};
    const int number = static_cast<int>(who % Count), career = static_cast<int>(who / Count);
    const Sailor now = At(number);
    return now.career == career ? now : During(number, career, 1);
}
Shared<PlayerInfoTO> Sailors::Find(std::string_view playerId) const {
    const std::optional<Sailor> sailor = Who(playerId);
    return sailor ? ProfileOf(*sailor) : Shared<PlayerInfoTO>();
}

std::string Sailors::TribeName(int tribe) const {
    constexpr int kKinds = std::size(kTribeKinds);
    return std::string(kTribeMoods[tribe / kKinds]) + " " + kTribeKinds[tribe % kKinds];
}
std::string Sailors::CrestOf(int tribe) const {
    const size_t crests = config.tribeIcons.size();
    size_t place = 0;
    for (const IconTemplate& icon : config.tribeIcons) {
        if (place++ == static_cast<size_t>(tribe) % std::size(kTribeKinds) % crests) return icon.name.str();
    }
    return {};
}
