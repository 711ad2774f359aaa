// The event's side of the platform game: the Snow Trail.
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "events/base/BaseMetaGamePopup.h"
#include "events/journey/PlatformGameDialog.h"
#include "events/journey/PlatformRules.h"
#include "model/MetaGame.h"
#include "schema/event_games.h"
#include "schema/progress.h"
#include "ui/RootUI.h"

namespace {

class Platforms final : public MetaGameOf<PlatformMetaGameTemplate> {
public:
    using MetaGameOf::MetaGameOf;
    bool CanResetCurrency(const PlayerTO&) const override { return false; }  // spins are sold for gems
    bool IsComplete(const PlayerTO& player) const override {
        const MetaGameProgress* progress = player.coreInfo->metaGameProgress.Find(event.id);
        return progress && progress->lastClaimedLevel < 0;
    }
    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override {
        if (opening.openingOnLaunch) {
            ShowEventPopup(context, event, opening);
        } else if (IsComplete(*context.player)) {
            context.rootUI->ShowTopNotification(  // the map may lie over the main screen
                context.localisation->GetTranslation("MetaGame_CompleteMessage"));
            opening.onClosed();
        } else if (PlatformRules::CanStartGame(context, event)) {
            LaunchPlatformGame(context, event, opening.onClosed);
        } else {
            opening.onClosed();
        }
    }
};

}  // namespace
META_GAME(Platforms)
