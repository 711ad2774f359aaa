#include "offline/InventedPlayers.h"

#include "codec/Codec.h"
#include "engine/core/Contains.h"
#include "engine/core/Milliseconds.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "offline/Draws.h"
#include "offline/Sailors.h"
#include "schema/combat.h"
#include "schema/currency.h"
#include "schema/currency_types.h"
#include "schema/friends.h"
#include "schema/land_progress.h"
#include "schema/lands.h"
#include "schema/progress.h"
#include "schema/tribe.h"
#include "schema/tribes.h"

namespace {
constexpr const char* kNames[] = {
    "Anna",  "Bodo",  "Carla", "Dario", "Elif",   "Fumi",   "Greta",  "Hugo",  "Ines",  "Jonas", "Kaito", "Lena",
    "Mateo", "Nora",  "Oskar", "Paula", "Ravi",   "Sofia",  "Tom",    "Yara",  "Aiko",  "Bela",  "Cem",   "Dana",
    "Emil",  "Freya", "Gus",   "Hana",  "Ivo",    "Jelena", "Kofi",   "Liv",   "Malik", "Nils",  "Odile", "Pedro",
    "Quinn", "Rosa",  "Sami",  "Tilda", "Umar",   "Vera",   "Wim",    "Xenia", "Yusuf", "Zoe",   "Amara", "Benno",
    "Clara", "Diego", "Esra",  "Farid", "Gloria", "Henrik", "Isla",   "Joao",  "Kira",  "Luca",  "Mina",  "Noah",
    "Olga",  "Priya", "Rafa",  "Selma", "Theo",   "Ulla",   "Viktor", "Wanda", "Yoko",  "Zeno"};

const LandTemplate* RandomLand(const GameConfig& config) {
    const auto& lands = config.GetSortedLandTemplates();
    return lands.empty() ? nullptr : AnyOf(lands);
}
const TutorialAttackAndStealResult* NextScriptedFight(const GameConfig& config, const PlayerTO& player) {
    int fights = 0;
    for (const StatType type : {StatType::Attack, StatType::DoubleAttack, StatType::Steal}) {
        fights += PlayerService::GetStatAmount(type, player);
    }
    const auto& scripted = config.root->newPlayerConfig->tutorialAttackAndStealInfo;
    return fights < static_cast<int>(scripted.size()) ? &scripted[fights] : nullptr;
}
// The last target's name is not used again: that player would seem to be back at once, with all that was taken.
bool IsNameOfTarget(const PlayerSocialDataTO& social, const protobuf::Str& name) {
    return social.targetPlayer->playerInfo->playerName == name ||
           social.targetPlayerForRaid->playerInfo->playerName == name;
}
Shared<PlayerLandInfoTO> OnLand(const GameConfig& config, const PlayerTO& player, int64_t nowMs,
                                Shared<LandProgressTO> progress) {
    Shared<PlayerLandInfoTO> info = protobuf::Make<PlayerLandInfoTO>();
    do {
        info->playerInfo = CreateRandomPlayerInfo();
    } while (IsNameOfTarget(*player.social, info->playerInfo->playerName));
    AddPeaceShieldToPlayerWithProbability(*info->playerInfo, config, nowMs);
    info->landProgress = std::move(progress);
    return info;
}
}  // namespace

bool IsManCalled(std::string_view name) {
    constexpr std::string_view kMen[] = {"Bela", "Benno", "Björn", "Bodo",   "Cem",    "Dario", "Dev",   "Diego",
                                         "Emil", "Farid", "Gus",   "Henrik", "Henry",  "Hugo",  "Ivo",   "Joao",
                                         "João", "Jonas", "Kaito", "Kofi",   "Luca",   "Malik", "Mateo", "Milan",
                                         "Nils", "Noah",  "Omar",  "Oskar",  "Pedro",  "Rafa",  "Ravi",  "Sam",
                                         "Sami", "Theo",  "Tom",   "Umar",   "Viktor", "Wim",   "Yusuf", "Zeno"};
    return Contains(kMen, name.substr(0, name.find(' ')));
}
std::string FaceOf(std::string_view name, uint32_t who) {
    constexpr const char* kMen[] = {"03", "05", "06", "09", "11", "12", "15", "17", "20", "23", "26", "28", "31"};
    constexpr const char* kWomen[] = {"01", "02", "04", "07", "08", "10", "13", "14", "16", "18",
                                      "19", "21", "22", "24", "25", "27", "29", "30", "32"};
    const char* face = IsManCalled(name) ? kMen[who % std::size(kMen)] : kWomen[who % std::size(kWomen)];
    return std::string("portrait_") + face;
}

// Name, face and stars follow from the id: friends are the same people after the next start.
static Shared<PlayerInfoTO> CreatePlayerInfo(const protobuf::Str& playerId, int minimumStars) {
    constexpr uint32_t kNameCount = std::size(kNames), kMoreStars = 500;
    const auto who = static_cast<uint32_t>(protobuf::TextHash(playerId));
    Shared<PlayerInfoTO> player = protobuf::Make<PlayerInfoTO>();
    player->playerId = playerId;
    player->playerName = kNames[who % kNameCount];
    player->playerIcon = FaceOf(player->playerName, who / kNameCount);
    const PlayerCurrencyService balances;
    balances.TopUpCurrency(player->currencies, CurrencyType::Standard, 10 * Random::Between(2000, 9999));
    balances.TopUpCurrency(player->currencies, CurrencyType::Stars,
                           minimumStars + static_cast<int>(who / kNameCount % kMoreStars));
    balances.TopUpCurrency(player->currencies, CurrencyType::TournamentRace, Random::Below(100));
    balances.TopUpCurrency(player->currencies, CurrencyType::BingoTournamentPoints, Random::Below(90));
    balances.TopUpCurrency(player->currencies, CurrencyType::PickOrBankTournamentToken, Random::Below(100));
    balances.TopUpCurrency(player->currencies, CurrencyType::BingoBall, Random::Below(30));
    return player;
}
Shared<PlayerInfoTO> CreateRandomPlayerInfo(int minimumStars, bool isFacebookPlayer) {
    const std::string id = "mock-player" + std::to_string(Random::Below(1'000'000'000));
    Shared<PlayerInfoTO> player = CreatePlayerInfo(id, minimumStars);
    if (isFacebookPlayer) player->linkedFacebookId = "facebookId";
    return player;
}

namespace {
struct Acquaintances {
    std::map<std::string, Shared<PlayerInfoTO>> byId;
};
Shared<PlayerInfoTO> FindInFights(const PlayerSocialDataTO& social, const protobuf::Str& playerId) {
    for (const PlayerInfoTO& attacker : social.revengePlayers) {
        if (attacker.playerId == playerId) return attacker.Clone();
    }
    for (const EventInfo& event : social.recentEvents) {
        if (event.playerInfo && event.playerInfo->playerId == playerId) return event.playerInfo->Clone();
    }
    const bool isTarget = social.targetPlayer && social.targetPlayer->playerInfo->playerId == playerId;
    return isTarget ? social.targetPlayer->playerInfo->Clone() : Shared<PlayerInfoTO>();
}
}  // namespace

Shared<PlayerInfoTO> FindPlayer(OfflineGame& game, const protobuf::Str& playerId) {
    if (playerId == game.player.playerId) return PlayerService::CreatePlayerInfo(game.player)->Clone();
    Shared<PlayerInfoTO> player = Sailors(game.config, game.nowMs).Find(playerId);  // as they are today
    if (!player) player = FindInFights(*std::as_const(game.player).social, playerId);
    if (!player) {
        Shared<PlayerInfoTO>& known = game.memory.Of<Acquaintances>().byId[playerId.str()];
        if (!known) known = CreatePlayerInfo(playerId, 0);
        player = known->Clone();
    }
    NameTribe(*player, game);
    return player;
}
void NameTribe(PlayerInfoTO& player, const OfflineGame& game) {
    const TribeTO* tribe = std::as_const(game.player).tribeInfos.Find(game.Core().playerTribeInfo->tribeId);
    if (!tribe || !tribe->IsPlayerMember(player.playerId)) return;
    player.tribeName = tribe->tribeBasicInfo->tribeName;
    player.tribeIcon = tribe->tribeBasicInfo->tribeIcon;
}

void AddPeaceShieldToPlayerWithProbability(PlayerInfoTO& player, const GameConfig& config, int64_t nowMs) {
    constexpr float kChance = 0.3f;
    if (Random::Float() >= kChance) return;
    const int64_t longestMs = config.root->peaceShieldConfig->peaceShieldUnitHours * HourMS;
    player.peaceShieldEndTime = nowMs + static_cast<int64_t>(Random::Float(0.1f, 1) * static_cast<float>(longestMs));
}

static Shared<LandProgressTO> CreateRandomLandProgress(const LandTemplate& land, HowBuilt look) {
    constexpr float kChanceOfLandUpgraded = 0.9f, kChanceOfFeatureBuilt = 0.4f, kChanceOfFeatureDestroyed = 0.5f;
    Shared<LandProgressTO> progress = protobuf::Make<LandProgressTO>();
    progress->landNumber = land.order;
    if (!look.guaranteeUpgraded && Random::Float() >= kChanceOfLandUpgraded) return progress;
    for (const LandFeatureTemplate& feature : land.landFeatures) {
        if (!look.guaranteeUpgraded && Random::Float() >= kChanceOfFeatureBuilt) continue;
        LandFeatureProgressTO& built = progress->featureProgress.Add();
        built.featureId = feature.id;
        built.featureOrderNumber = feature.featureOrder;
        built.levelNumber = Random::Between(1, static_cast<int>(feature.levels.size()) - 1);
        built.destroyed = !look.noneDestroyed && Random::Float() < kChanceOfFeatureDestroyed;
    }
    return progress;
}

Shared<PlayerLandInfoTO> CreateRandomTarget(const GameConfig& config, const PlayerTO& player, int64_t nowMs,
                                            HowBuilt look) {
    const LandTemplate* land = nullptr;
    if (const TutorialAttackAndStealResult* fight = NextScriptedFight(config, player)) {
        land = config.GetLandById(fight->landNumber - 1);
        look.noneDestroyed = !fight->hasDestroyedFeatures;
    }
    if (!land) land = RandomLand(config);
    if (!land) return OnLand(config, player, nowMs, protobuf::Make<LandProgressTO>());
    Shared<LandProgressTO> progress = CreateRandomLandProgress(*land, look);
    look.guaranteeUpgraded = true;  // nobody wants to shoot at an empty beach
    if (progress->featureProgress.empty()) progress = CreateRandomLandProgress(*land, look);
    return OnLand(config, player, nowMs, progress);
}
