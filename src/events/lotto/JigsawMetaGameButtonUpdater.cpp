#include "events/lotto/JigsawMetaGameButtonUpdater.h"

#include "app/GlobalContext.h"
#include "events/lotto/JigsawGameDialog.h"
#include "model/events/JigsawLottoRules.h"
#include "ui/RootUI.h"

UI_TEMPLATE(JigsawMetaGameButtonUpdater)

void JigsawMetaGameButtonUpdater::Init(GlobalContext& context, const MetaGameTemplate& event) {
    MetaGameButtonUpdater::Init(context, event);
    numJigsawPiecesWhenDialogOpened = PiecesFound();
}
int32_t JigsawMetaGameButtonUpdater::PiecesFound() const {
    const auto* jigsaw = dynamic_cast<const JigsawLottoTournamentMetaGameTemplate*>(EventTemplate());
    return jigsaw ? JigsawLottoRules(*jigsaw).PiecesFound(*globalContext->player) : 0;
}
int32_t JigsawMetaGameButtonUpdater::NumNewPieces() const {
    return PiecesFound() - numJigsawPiecesWhenDialogOpened;
}
void JigsawMetaGameButtonUpdater::OnDialogOpened() {
    auto* board = globalContext->rootUI->GetDialog<JigsawGameDialog>();
    if (!board) return;
    const int32_t numNewPieces = NumNewPieces();
    numJigsawPiecesWhenDialogOpened = PiecesFound();
    if (numNewPieces < 1) return board->UpdateProgress();  // a picture that was complete before is looked at once more
    board->ShowNewJigsawPieces(numNewPieces);
}
