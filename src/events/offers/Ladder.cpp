#include "events/offers/Ladder.h"

#include "app/GlobalContext.h"
#include "events/base/EventRun.h"
#include "events/offers/LadderMetaGameDialog.h"
#include "ui/RootUI.h"

META_GAME_UI(Ladder)

void Ladder::ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const {
    if (!context.rootUI || IsOver(context, event)) return opening.onClosed();
    context.rootUI->Open<LadderMetaGameDialog>(event, opening.onClosed);
}
