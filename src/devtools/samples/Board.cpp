#include "devtools/LookSamples.h"
#include "engine/template/Templates.h"
#include "game/board/view/MergeGrid.h"

LOOK_SAMPLE(MergeBoard, "UI/Board/MergeBoard", [](GlobalContext& context, const std::string& path) {
    auto* board = Instantiate<MergeGrid>(*Templates::Find(path), &context.rootUI->DialogLayer());
    board->Init(context);
    board->OnMergePageActive();
})
