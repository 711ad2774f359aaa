#include "app/GlobalContext.h"
#include "config/GameConfigConstants.h"
#include "game/lands/SpecialLandViewDialog.h"
#include "model/MetaGame.h"

namespace {

// An event whose screen is a land.
class SpecialLand final : public MetaGameOf<SpecialLandMetaGameTemplate> {
public:
    using MetaGameOf::MetaGameOf;
    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override {
        auto* land = opening.openingOnLaunch || !context.rootUI
                         ? nullptr
                         : context.rootUI->ShowDialogByDefault<SpecialLandViewDialog>(
                               GameConfigConstants::SpecialLandViewDialogPath);
        if (!land) return opening.onClosed();
        land->Init(event);
        land->Closed.Add(Unowned([whenClosed = opening.onClosed](const std::string&) { whenClosed(); }));
    }
};

}  // namespace
META_GAME(SpecialLand)
