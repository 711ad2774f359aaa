// How the event opens in which friends hug one another.
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "engine/core/Assured.h"
#include "events/base/MetaGameUI.h"
#include "events/hugs/HugsMetaGamePopup.h"
#include "model/MetaGameService.h"
#include "ui/RootUI.h"

namespace {

class FriendMessageEvent final : public MetaGameUIOf<FriendMessageMetaGameTemplate> {
public:
    using MetaGameUIOf::MetaGameUIOf;

    // Opened by the game itself it only explains the event, to players who have not begun.
    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override {
        const Action closed = Assured(opening.onClosed);
        if (opening.openingOnLaunch) {
            const MetaGameProgress& progress = MetaGameService::GetMetaGameProgress(
                *context.player, event, context.Config(), context.serverTime->NowMs());
            if (progress.lastClaimedLevel >= 1) return closed();
            if (auto* popup = context.rootUI->Open<HugsInfoPopup>(event)) popup->AddCloseAction(closed);
            return;
        }
        auto* popup = context.rootUI->OpenFrom<HugsMetaGamePopup>("UI/MetaGame/" + event.dialogPrefabName, event);
        if (popup) popup->AddCloseAction(closed);
    }
};

}  // namespace
META_GAME_UI(FriendMessageEvent)
