#include "game/board/view/MergeChestItemView.h"

#include "app/GlobalContext.h"
#include "game/board/view/MergeGrid.h"
#include "schema/board.h"

UI_TEMPLATE(MergeChestItemView, openAnimName, numOpenSprites)

void MergeChestItemView::AnimateOpening(Action whenOpen) {
    if (!opening.Running()) opening = StartLastingRoutine(Open(std::move(whenOpen)));
}

Routine MergeChestItemView::Open(Action whenOpen) {
    constexpr double kSecondsOfPicture = 0.2;
    if (!openAnimName.empty()) PlayMove(openAnimName);
    const std::string shut = Board().Items().LevelOf(*mergeItemTO())->iconName.str();
    for (int i = 0; i < numOpenSprites; ++i) {
        SetSpriteImage(shut + "_open" + std::to_string(i));
        co_await Wait{kSecondsOfPicture};
    }
    whenOpen();
}
