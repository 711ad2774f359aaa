#include "app/GlobalContext.h"
#include "engine/core/Assured.h"
#include "engine/core/Contains.h"
#include "events/base/MetaGameButtonUpdater.h"
#include "game/lands/BuildingRules.h"
#include "game/maps/WorldMapDialog.h"
#include "model/GameLogicHandler.h"
#include "model/MetaGame.h"
#include "schema/progress.h"
#include "ui/RootUI.h"

namespace {

// An event whose screen is a land: the map shows the way there.
class SpecialLand final : public MetaGameOf<SpecialLandMetaGameTemplate> {
public:
    using MetaGameOf::MetaGameOf;
    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override {
        const bool isAskedFor = !opening.openingOnLaunch && context.rootUI;
        WorldMapDialog* map = isAskedFor ? WorldMapDialog::ShowMap(context) : nullptr;
        if (!map) return opening.onClosed();
        map->FocusOnSpecialLand(event);
        map->Closed.Add(Unowned([whenClosed = Assured(opening.onClosed)](const std::string&) { whenClosed(); }));
    }
    bool IsComplete(const PlayerTO& player) const override {
        const MetaGameProgress* progress = player.coreInfo->metaGameProgress.Find(event.id);
        return progress && std::ranges::all_of(event.buildRewards, [&](const MetaGameReward& building) {
                   return Contains(progress->roundsProgress, building.level);
               });
    }
};

// How many buildings the player can pay for.
class SpecialLandMetaGameButton final : public NotificationMetaGameButtonUpdater {
    UI_COMPONENT(SpecialLandMetaGameButton, NotificationMetaGameButtonUpdater)
protected:
    int64_t NotificationNumber() const override {
        const auto* event = dynamic_cast<const SpecialLandMetaGameTemplate*>(EventTemplate());
        return event ? BuildingRules::NumSpecialLandUpgradesPlayerCanAfford(*globalContext, *event) : 0;
    }
};
UI_TEMPLATE(SpecialLandMetaGameButton)

}  // namespace
META_GAME(SpecialLand)
