// Joining a tribe and talking in it. Offline all others in it are invented.
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "offline/Answers.h"
#include "offline/Draws.h"
#include "offline/InventedTribes.h"
#include "schema/currency.h"
#include "schema/model_types.h"
#include "schema/profiles.h"
#include "schema/tribe.h"
#include "schema/tribe_requests.h"
#include "schema/tribes.h"

using protobuf::Make;

static Shared<RespJoinTribe> AnswerJoinTribe(const ReqJoinTribe& request, OfflineGame& game) {
    const PlayerTO& player = game.player;
    Shared<RespJoinTribe> response = Make<RespJoinTribe>();
    if (PlayerHelper::IsPlayerInTribe(*player.coreInfo, game.config)) {
        response->status = JoinTribeStatus::Error;
        return response;
    }
    const TribeTO* known = player.tribeInfos.Find(request.tribeId);  // from the list in which the player chose it
    Shared<TribeTO> tribe = known ? known->Clone() : CreateMockTribe(request.tribeId, game.config, game.nowMs);
    tribe->tribeApplications.Erase(player.playerId);
    AddMember(*tribe, PlayerService::CreatePlayerInfo(player)->Clone(), game.nowMs);
    tribe->tribeBasicInfo.Ensure().memberAmount = static_cast<int32_t>(tribe->tribeMembers.size());
    response->jointedTribeTO = tribe;
    game.Owe([tribe](PlayerTO& record) {
        record.tribeInfos.Put(tribe->tribeId, tribe->Clone());
        record.coreInfo->playerTribeInfo.Ensure().UpdateTribe(*tribe);
    });
    return response;
}
OFFLINE_ANSWER(JoinTribe, AnswerJoinTribe)

static Shared<RespTribeSendChatMessage> SendChatMessage(const ReqTribeSendChatMessage& request, OfflineGame& game) {
    Shared<RespTribeSendChatMessage> response = Make<RespTribeSendChatMessage>();
    const protobuf::Str& text = request.tribeChatInfo->text;
    if (!request.tribeChatInfo || (!text.IsNull() && text.empty())) {
        response->status = TribeSendChatMessageStatus::Error;
        return response;
    }
    response->tribeChatInfo = request.tribeChatInfo->Clone();
    response->tribeChatInfo->tribeChatId = NewGuid();
    response->tribeChatInfo->fromPlayerId = game.player.playerId;
    return response;
}
OFFLINE_ANSWER(TribeSendChatMessage, SendChatMessage)

static Shared<RespGetTribeUpdate> AnswerTribeUpdate(const ReqGetTribeUpdate& request, OfflineGame& game) {
    Shared<RespGetTribeUpdate> response = Make<RespGetTribeUpdate>();
    response->tribeTO = game.player.tribeInfos.Get(request.tribeId);
    if (!response->tribeTO) response->status = GetTribeUpdateStatus::NotFound;
    return response;
}
OFFLINE_ANSWER(GetTribeUpdate, AnswerTribeUpdate)
