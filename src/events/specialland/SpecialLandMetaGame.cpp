#include "app/GlobalContext.h"
#include "engine/core/Assured.h"
#include "events/base/MetaGameButtonUpdater.h"
#include "events/base/MetaGameUI.h"
#include "events/specialland/SpecialLandViewDialog.h"
#include "game/lands/BuildingActions.h"
#include "game/maps/WorldMapDialog.h"
#include "ui/RootUI.h"

namespace {

// An event whose screen is a land: the map shows the way there.
class SpecialLand final : public MetaGameUIOf<SpecialLandMetaGameTemplate> {
public:
    using MetaGameUIOf::MetaGameUIOf;
    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override {
        const bool isAskedFor = !opening.openingOnLaunch && context.rootUI;
        WorldMapDialog* map = isAskedFor ? WorldMapDialog::ShowMap(context) : nullptr;
        if (!map) return opening.onClosed();
        map->FocusOnSpecialLand(event);
        map->Closed.Add(Unowned([whenClosed = Assured(opening.onClosed)](const std::string&) { whenClosed(); }));
    }
    void OpenFromMap(GlobalContext& context, const MetaGameOpening& opening) const override {
        auto* land = context.rootUI->Open<SpecialLandViewDialog>(event);
        if (!land) return opening.onClosed();
        land->Closed.Add(Unowned([whenClosed = opening.onClosed](const std::string&) { whenClosed(); }));
    }
};

// The event's button, with the number of buildings that the player can pay for.
class SpecialLandMetaGameButton final : public NotificationMetaGameButtonUpdater {
    UI_COMPONENT(SpecialLandMetaGameButton, NotificationMetaGameButtonUpdater)
protected:
    int64_t NotificationNumber() const override {
        const auto* event = dynamic_cast<const SpecialLandMetaGameTemplate*>(EventTemplate());
        return event ? BuildingActions::NumSpecialLandUpgradesPlayerCanAfford(*globalContext, *event) : 0;
    }
};
UI_TEMPLATE(SpecialLandMetaGameButton)

}  // namespace
META_GAME_UI(SpecialLand)
