#include "app/GlobalContext.h"
#include "engine/core/Assured.h"
#include "game/maps/WorldMapDialog.h"
#include "model/MetaGame.h"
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
};

}  // namespace
META_GAME(SpecialLand)
