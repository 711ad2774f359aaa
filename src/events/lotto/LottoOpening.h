// The fruit lotto and the jigsaw open their boards while they run; before and after, they tell how they are played.
#pragma once

#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "events/base/MetaGameTipsPopup.h"
#include "events/base/MetaGameUI.h"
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
    auto* tips = context.rootUI->OpenFrom<MetaGameTipsPopup>("UI/MetaGame/" + event.tournamentInfoPopupPath);
    if (!tips) return opening.onClosed();
    if (opening.openingOnLaunch) tips->Announce(event);
    tips->AddCloseAction(opening.onClosed);
}
