// How the ladder opens.
#include "app/GlobalContext.h"
#include "events/base/EventRun.h"
#include "events/base/MetaGameUI.h"
#include "events/offers/LadderMetaGameDialog.h"
#include "ui/RootUI.h"

namespace {

class Ladder final : public MetaGameUIOf<LadderMetaGameTemplate> {
public:
    using MetaGameUIOf::MetaGameUIOf;

    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override {
        if (!context.rootUI || IsOver(context, event)) return opening.onClosed();
        context.rootUI->Open<LadderMetaGameDialog>(event, opening.onClosed);
    }
    bool IsButtonPlacedOnTheRightSide() const override { return false; }
};

}  // namespace
META_GAME_UI(Ladder)
