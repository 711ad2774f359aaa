#include "app/ServerTime.h"
#include "devtools/LookSamples.h"
#include "offline/Sailors.h"
#include "schema/friends.h"
#include "schema/land_progress.h"
#include "social/boards/LeaderBoardPopup.h"

LOOK_SAMPLE(LeaderBoard, "UI/LeaderBoard/LeaderBoardPopup", [](GlobalContext& context, const std::string&) {
    PlayerTO& player = *context.player;
    player.coreInfo->landProgress->landNumber = 30;
    player.coreInfo->linkedFacebookId = "facebook";
    const Sailors sailors(context.Config(), context.serverTime->NowMs());
    for (const int number : {12, 40, 77}) {
        player.social->friends.push_back(sailors.ProfileOf(sailors.At(number))->playerId);
    }
    context.rootUI->Open<LeaderBoardPopup>();
})
