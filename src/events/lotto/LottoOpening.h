// The fruit lotto and the jigsaw open their boards while they run. Before and after, and by themselves, they tell what
// they are about.
#pragma once

#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "events/base/BaseMetaGamePopup.h"
#include "model/MetaGameService.h"
#include "ui/RootUI.h"

template <class Dialog, class Event>
void OpenLottoBoard(GlobalContext& context, const Event& event, const Action& whenClosed) {
    context.rootUI->OpenFrom<Dialog>("UI/MetaGame/" + event.dialogPrefabName, event, whenClosed);
}

template <class Dialog, class Event>
void OpenLotto(GlobalContext& context, const Event& event, const MetaGameOpening& opening) {
    const bool isRunning =
        MetaGameService::IsInProgress(*context.player, context.Config(), event, context.serverTime->NowMs());
    if (isRunning && !opening.openingOnLaunch) return OpenLottoBoard<Dialog>(context, event, opening.onClosed);
    const Action closed = Assured(opening.onClosed);
    auto* popup = context.rootUI->OpenFrom<BaseMetaGamePopup>("UI/MetaGame/" + event.tournamentInfoPopupPath, event);
    if (popup) popup->AddCloseAction(closed);
}
