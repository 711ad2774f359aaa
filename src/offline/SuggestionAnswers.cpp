// Other players: whom somebody may know, and how they live.
#include "codec/Codec.h"
#include "engine/device/Random.h"
#include "model/PlayerCurrencyService.h"
#include "offline/Answers.h"
#include "offline/InventedPlayers.h"
#include "offline/Sailors.h"
#include "schema/currency_types.h"
#include "schema/friends.h"
#include "schema/land_progress.h"
#include "schema/lands.h"
#include "schema/model_types.h"
#include "schema/social_requests.h"
#include "schema/tribe.h"
#include "schema/tribes.h"

// Suggests some people who are about as far as the player.
static Shared<RespGetFriendSuggestions> AnswerFriendSuggestions(const ReqGetFriendSuggestions&, OfflineGame& game) {
    constexpr size_t kPeople = 60, kSuggestions = 6;
    const int64_t own = AmountOf(game.Core(), CurrencyType::Stars);
    const Sailors sailors(game.config, game.nowMs);
    std::map<int64_t, Sailor> byDistance;
    for (size_t i = 0; i < kPeople; ++i) {
        const Sailor sailor = sailors.At(Random::Below(Sailors::Count));
        byDistance.emplace(std::abs(sailor.stars - own), sailor);
    }
    Shared<RespGetFriendSuggestions> response = protobuf::Make<RespGetFriendSuggestions>();
    for (const auto& [distance, sailor] : byDistance) {
        if (response->players.size() < kSuggestions) response->players.Add(sailors.ProfileOf(sailor));
    }
    return response;
}
OFFLINE_ANSWER(GetFriendSuggestions, AnswerFriendSuggestions)

namespace {

// The traits of an invented person follow from the id, so that they are the same tomorrow.
class Traits {
public:
    explicit Traits(const protobuf::Str& playerId) : id(playerId) {}
    int Below(int end, const std::string& what) const {
        return static_cast<int>(static_cast<uint32_t>(protobuf::TextHash(id + what)) % static_cast<uint32_t>(end));
    }
    template <size_t N>
    const char* OneOf(const char* const (&list)[N], const std::string& what) const {
        return list[Below(static_cast<int>(N), what)];
    }

private:
    const std::string id;
};

// When somebody was last noticed: writing, attacking, or speaking or helping in the tribe.
int64_t LastSignOf(const protobuf::Str& playerId, const PlayerTO& player) {
    const PlayerSocialDataTO& social = *player.social;
    const TribeTO* tribe = player.tribeInfos.Find(player.coreInfo->playerTribeInfo->tribeId);
    const TribeMemberTO* member = tribe ? tribe->tribeMembers.Find(playerId) : nullptr;
    int64_t last = member && member->playerInfo ? int64_t{member->playerInfo->lastActiveTime} : 0;
    if (const SocialChatInfo* chat = social.socialChatInfo.Find(playerId)) {
        for (const SocialChatTO& line : chat->socialChats) {
            if (line.direction == SocialChatDirection::IN) last = std::max(last, line.time);
        }
    }
    for (const EventInfo& event : social.recentEvents) {
        if (event.playerInfo && event.playerInfo->playerId == playerId) last = std::max(last, event.time);
    }
    return last;
}

Shared<LandProgressTO> LandOf(const PlayerInfoTO& player, const OfflineGame& game) {
    auto progress = protobuf::Make<LandProgressTO>();
    const Traits traits(player.playerId);
    const LandTemplate* land =
        Sailors(game.config, game.nowMs).ReachedLand(AmountOf(player.currencies, CurrencyType::Stars));
    if (!land) return progress;
    progress->landNumber = land->order;
    for (const LandFeatureTemplate& feature : land->landFeatures) {
        LandFeatureProgressTO& built = progress->featureProgress.Add();
        built.featureId = feature.id;
        built.featureOrderNumber = feature.featureOrder;
        const int highest = std::max(1, static_cast<int>(feature.levels.size()) - 1);
        built.levelNumber = 1 + traits.Below(highest, feature.id.str());
    }
    return progress;
}

}  // namespace

static Shared<RespGetPlayerLand> AnswerPlayerLand(const ReqGetPlayerLand& request, OfflineGame& game) {
    Shared<RespGetPlayerLand> response = protobuf::Make<RespGetPlayerLand>();
    PlayerLandInfoTO& home = response->playerLandInfo.Ensure();
    home.playerInfo = FindPlayer(game, request.playerId);
    home.landProgress = LandOf(*home.playerInfo, game);
    return response;
}
OFFLINE_ANSWER(GetPlayerLand, AnswerPlayerLand)

static Shared<RespGetProfiles> AnswerProfiles(const ReqGetProfiles& request, OfflineGame& game) {
    constexpr const char* kSigns[] = {"Aries", "Taurus",  "Gemini",      "Cancer",    "Leo",      "Virgo",
                                      "Libra", "Scorpio", "Sagittarius", "Capricorn", "Aquarius", "Pisces"};
    Shared<RespGetProfiles> response = protobuf::Make<RespGetProfiles>();
    for (const protobuf::Str& id : request.playerIds) {
        const Shared<PlayerInfoTO> info = FindPlayer(game, id);
        const Traits traits(id);
        PlayerTO& player = response->players.Add();
        player.playerId = id;
        PlayerCoreTO& core = player.coreInfo.Ensure();
        core.playerName = info->playerName;
        core.playerIcon = info->playerIcon;
        core.linkedFacebookId = info->linkedFacebookId;
        core.currencies = info->currencies;
        core.lastActiveTime =
            std::max(Sailors::LastVisitMs(id, game.nowMs), LastSignOf(id, std::as_const(game.player)));
        core.landProgress = LandOf(*info, game);
        core.playerTribeInfo.Ensure().tribeName = info->tribeName;
        core.playerTribeInfo->tribeIcon = info->tribeIcon;
        const char* const gender = IsManCalled(info->playerName) ? "Male" : "Female";
        player.stats.Ensure().gender = traits.Below(3, "gender") == 0 ? "Secret" : gender;
        player.stats->starSign = traits.OneOf(kSigns, "sign");
        player.social.Ensure();
        player.gameData.Ensure();
        OfflineGame theirs{game.config, player, game.memory, game.nowMs};
        for (const StatType type : {StatType::Attack, StatType::Steal, StatType::Defend, StatType::OpenChest}) {
            theirs.Count(type, 5 + traits.Below(195, protobuf::NameOf(type)));
        }
        theirs.Count(StatType::CollectCard, 3 + traits.Below(87, "cards"));
    }
    return response;
}
OFFLINE_ANSWER(GetProfiles, AnswerProfiles)
