#include "devtools/LookSamples.h"
#include "schema/land_progress.h"
#include "social/boards/LeaderBoardPopup.h"

LOOK_SAMPLE(LeaderBoard, "UI/LeaderBoard/LeaderBoardPopup", [](GlobalContext& context, const std::string& path) {
    context.player->coreInfo->landProgress->landNumber = 30;
    context.rootUI->ShowPopupImmediate<LeaderBoardPopup>(path)->Init();
})
