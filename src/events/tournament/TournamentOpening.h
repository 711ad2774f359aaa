// Opens the popup of an event with a leaderboard, which its `dialogPrefabName` names.
#pragma once

#include "events/base/MetaGameUI.h"

// Players on the board see it, also for some days after the end; all others see how to get there. If the popup of an
// event with rewards on the way opens by itself, it shows those instead. `opening.onClosed` runs in any case.
void ShowTournamentPopup(GlobalContext& context, const MetaGameTemplate& event, const MetaGameOpening& opening);
// For a game whose board has a popup of its own: `popupName` is a template below UI/MetaGame.
void ShowTournamentPopup(GlobalContext& context, const MetaGameTemplate& event, const MetaGameOpening& opening,
                         const std::string& popupName);
