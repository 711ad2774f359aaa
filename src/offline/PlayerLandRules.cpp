// The lands of players whom somebody asks for by name: friends, and those who have attacked the player.
#include "model/PlayerService.h"
#include "offline/Answers.h"
#include "offline/InventedPlayers.h"
#include "schema/config.h"
#include "schema/friends.h"
#include "schema/progress.h"
#include "schema/social_requests.h"

static Shared<RespGetPlayerLand> AnswerPlayerLand(const ReqGetPlayerLand& request, OfflineGame& game) {
    auto response = protobuf::Make<RespGetPlayerLand>();
    const LandLook inhabited{.guaranteeUpgraded = true, .noneDestroyed = true};
    response->playerLandInfo = CreateRandomPlayerLandInfo(game.config, game.nowMs, inhabited);
    response->playerLandInfo->playerInfo->playerId = request.playerId;
    for (const PlayerInfoTO& attacker : std::as_const(*game.player.social).revengePlayers) {
        if (attacker.playerId == request.playerId) response->playerLandInfo->playerInfo = attacker.Clone();
    }
    return response;
}
OFFLINE_ANSWER(GetPlayerLand, AnswerPlayerLand)
