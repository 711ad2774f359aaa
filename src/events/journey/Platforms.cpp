// How the platform game opens: the Snow Trail.
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "events/base/BaseMetaGamePopup.h"
#include "events/journey/PlatformActions.h"
#include "events/journey/PlatformGameDialog.h"
#include "schema/event_games.h"
#include "ui/RootUI.h"

namespace {

class Platforms final : public MetaGameUIOf<PlatformMetaGameTemplate> {
public:
    using MetaGameUIOf::MetaGameUIOf;
    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override {
        if (opening.openingOnLaunch) {
            ShowEventPopup(context, event, opening);
        } else if (MetaGame::Of(event)->IsComplete(*context.player)) {
            context.rootUI->ShowTopNotification(  // the map may lie over the main screen
                context.localisation->GetTranslation("MetaGame_CompleteMessage"));
            opening.onClosed();
        } else if (PlatformActions::CanStartGame(context, event)) {
            LaunchPlatformGame(context, event, opening.onClosed);
        } else {
            opening.onClosed();
        }
    }
};

}  // namespace
META_GAME_UI(Platforms)
