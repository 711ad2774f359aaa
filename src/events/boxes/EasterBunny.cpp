#include "app/GlobalContext.h"
#include "engine/core/Assured.h"
#include "events/base/EventRun.h"
#include "events/boxes/BoxesOf.h"
#include "events/boxes/EasterBunnyGame.h"
#include "events/boxes/EasterBunnyMetaGameDialog.h"
#include "events/tournament/TournamentOpening.h"
#include "schema/event_games.h"
#include "ui/RootUI.h"

namespace {

class EasterBunny final : public BoxesOf<EasterBunnyMetaGameTemplate> {
public:
    using BoxesOf::BoxesOf;
    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override {
        if (opening.openingOnLaunch || IsOver(context, event)) return ShowMetaGamePopup(context, opening);
        const Action closed = Assured(opening.onClosed);
        const auto open = [&context, closed, event = event.Clone()] {
            context.rootUI->Open<EasterBunnyMetaGameDialog>(*event, closed);
        };
        BehindWave(context, {&context, open});
    }
    EventPrizes TakeWhatIsLeft(MetaGameProgress& progress, const PlayerCoreTO& core,
                               const GameConfig& config) const override {
        const bool isUntouched = progress.lastClaimedLevel == 0;
        EventPrizes left = EasterBunnyGame::TakeWhatIsLeft(event, progress, core, config);
        if (isUntouched) left.currencies = Ticket();
        return left;
    }
    void ShowMetaGamePopup(GlobalContext& context, const MetaGameOpening& opening) const override {
        ShowTournamentPopup(context, event, opening);
    }
};

}  // namespace
META_GAME(EasterBunny)
