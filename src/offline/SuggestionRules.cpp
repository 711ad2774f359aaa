// Other players: whom somebody may know, and how they live.
#include "engine/device/Device.h"
#include "offline/Answers.h"
#include "offline/InventedPlayers.h"
#include "schema/friends.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "schema/social_requests.h"

static Shared<RespGetFriendSuggestions> AnswerFriendSuggestions(const ReqGetFriendSuggestions&, OfflineGame& game) {
    constexpr int kSuggestions = 3;
    Shared<RespGetFriendSuggestions> response = protobuf::Make<RespGetFriendSuggestions>();
    for (int i = 0; i < kSuggestions; ++i) {
        response->players.Add(FindPlayer(game, CreateRandomPlayerInfo(0, true)->playerId));
    }
    return response;
}
OFFLINE_ANSWER(GetFriendSuggestions, AnswerFriendSuggestions)

static Shared<RespGetPlayerLand> AnswerPlayerLand(const ReqGetPlayerLand& request, OfflineGame& game) {
    Shared<RespGetPlayerLand> response = protobuf::Make<RespGetPlayerLand>();
    response->playerLandInfo = CreateRandomPlayerLandInfo(game.config, game.nowMs, {});
    response->playerLandInfo->playerInfo = FindPlayer(game, request.playerId);
    return response;
}
OFFLINE_ANSWER(GetPlayerLand, AnswerPlayerLand)

static Shared<RespGetProfiles> AnswerProfiles(const ReqGetProfiles& request, OfflineGame& game) {
    Shared<RespGetProfiles> response = protobuf::Make<RespGetProfiles>();
    for (const protobuf::Str& id : request.playerIds) {
        const Shared<PlayerInfoTO> info = FindPlayer(game, id);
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
