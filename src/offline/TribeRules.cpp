// Joining a tribe. Offline all others in it are invented.
#include "engine/device/Device.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "offline/Answers.h"
#include "offline/InventedPlayers.h"
#include "schema/currency.h"
#include "schema/model_types.h"
#include "schema/profiles.h"
#include "schema/tribe.h"
#include "schema/tribe_requests.h"
#include "schema/tribes.h"

using protobuf::Make;

namespace {

TribeMemberTO& AddMember(TribeTO& tribe, const Shared<PlayerInfoTO>& player, int64_t joinTimeMs) {
    Shared<TribeMemberTO> member = Make<TribeMemberTO>();
    member->playerId = player->playerId;
    member->playerInfo = player;
    member->joinTime = joinTimeMs;
    tribe.tribeMembers.Put(member->playerId, member);
    return *member;
}

Shared<TribeTO> InventTribe(const protobuf::Str& id, const OfflineGame& game) {
    constexpr int64_t kMsInDay = 86'400'000;
    constexpr int kFewest = 4, kMost = 12;
    Shared<TribeTO> tribe = Make<TribeTO>();
    tribe->tribeId = id;
    const int others = kFewest + Random::Below(kMost - kFewest + 1);
    int64_t stars = 0;
    for (int i = 0; i < others; ++i) {
        const Shared<PlayerInfoTO> player = CreateRandomPlayerInfo(0, false);
        stars += player->currencies.Find("Stars")->amount;
        AddMember(*tribe, player, game.nowMs - kMsInDay * (1 + Random::Below(100)));
        if (i == 0) tribe->leaderPlayerInfo = player;
    }
    TribeBasicInfo& info = tribe->tribeBasicInfo.Ensure();
    info.tribeId = info.tribeName = id;
    info.tribeVisibilityType = TribeVisibilityType::Open;
    info.isActive = true;
    info.xpLevel = 1 + others / 4;
    info.starSum = stars;
    tribe->tribeWishTreeTO.Ensure().startTime = game.nowMs;
    return tribe;
}

}  // namespace

static Shared<RespJoinTribe> AnswerJoinTribe(const ReqJoinTribe& request, OfflineGame& game) {
    const PlayerTO& player = game.player;
    Shared<RespJoinTribe> response = Make<RespJoinTribe>();
    if (PlayerHelper::IsPlayerInTribe(*player.coreInfo, game.config)) {
        response->status = JoinTribeStatus::Error;
        return response;
    }
    const TribeTO* known = player.tribeInfos.Find(request.tribeId);  // from the list in which the player chose it
    Shared<TribeTO> tribe = known ? known->Clone() : InventTribe(request.tribeId, game);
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
