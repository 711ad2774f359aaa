// Other players: whom somebody may know, and how they live.
#include "engine/device/Device.h"
#include "offline/Answers.h"
#include "offline/InventedPlayers.h"
#include "schema/friends.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "schema/social_requests.h"

static Shared<RespGetFriendSuggestions> AnswerFriendSuggestions(const ReqGetFriendSuggestions&, OfflineGame&) {
    constexpr int kSuggestions = 3;
    Shared<RespGetFriendSuggestions> response = protobuf::Make<RespGetFriendSuggestions>();
    for (int i = 0; i < kSuggestions; ++i) response->players.Add(CreateRandomPlayerInfo(0, true));
    return response;
}
OFFLINE_ANSWER(GetFriendSuggestions, AnswerFriendSuggestions)

// Who has attacked the player is somebody he knows.
static Shared<RespGetPlayerLand> AnswerPlayerLand(const ReqGetPlayerLand& request, OfflineGame& game) {
    Shared<RespGetPlayerLand> response = protobuf::Make<RespGetPlayerLand>();
    response->playerLandInfo = CreateRandomPlayerLandInfo(game.config, game.nowMs, {});
    response->playerLandInfo->playerInfo->playerId = request.playerId;
    const auto& attackers = std::as_const(game.player).social->revengePlayers;
    for (size_t i = 0; i < attackers.size(); ++i) {
        if (attackers[i].playerId == request.playerId) response->playerLandInfo->playerInfo = attackers.At(i);
    }
    return response;
}
OFFLINE_ANSWER(GetPlayerLand, AnswerPlayerLand)

// From a fight, say: the profile is of the same person.
static Shared<PlayerInfoTO> FindKnown(const PlayerSocialDataTO& social, const protobuf::Str& playerId) {
    for (size_t i = 0; i < social.revengePlayers.size(); ++i) {
        if (social.revengePlayers[i].playerId == playerId) return social.revengePlayers.At(i);
    }
    for (const EventInfo& event : social.recentEvents) {
        if (event.playerInfo && event.playerInfo->playerId == playerId) return event.playerInfo->Clone();
    }
    const bool isTarget = social.targetPlayer && social.targetPlayer->playerInfo->playerId == playerId;
    return isTarget ? social.targetPlayer->playerInfo->Clone() : CreateRandomPlayerInfo(0, true);
}

static Shared<RespGetProfiles> AnswerProfiles(const ReqGetProfiles& request, OfflineGame& game) {
    Shared<RespGetProfiles> response = protobuf::Make<RespGetProfiles>();
    for (const protobuf::Str& id : request.playerIds) {
        const Shared<PlayerInfoTO> info = FindKnown(*std::as_const(game.player).social, id);
        PlayerTO& player = response->players.Add();
        player.playerId = id;
        PlayerCoreTO& core = player.coreInfo.Ensure();
        core.playerName = info->playerName;
        core.playerIcon = info->playerIcon;
        core.linkedFacebookId = info->linkedFacebookId;
        core.currencies = info->currencies;
        core.landProgress = CreateRandomLandProgress(game.config, {.guaranteeUpgraded = true});
        player.stats.Ensure().gender = "Male";
        player.stats->starSign = "Aquarius";
        player.social.Ensure();
        player.gameData.Ensure();
        OfflineGame theirs{game.config, player, game.memory, game.nowMs};
        for (const StatType type : {StatType::Attack, StatType::Steal, StatType::Defend, StatType::OpenChest}) {
            theirs.Count(type, Random::Between(5, 200));
        }
        theirs.Count(StatType::CollectCard, Random::Between(3, 90));
    }
    return response;
}
OFFLINE_ANSWER(GetProfiles, AnswerProfiles)
