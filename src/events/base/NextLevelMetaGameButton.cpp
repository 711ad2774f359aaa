#include "events/base/NextLevelMetaGameButton.h"

#include "app/GlobalContext.h"
#include "config/GameConfig.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/NextEventPopup.h"
#include "events/base/WhatsNextPopup.h"
#include "model/MetaGame.h"
#include "schema/config.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"

UI_TEMPLATE(NextLevelMetaGameButton, button, metaGameIconImage)

void NextLevelMetaGameButton::Init(GlobalContext& context, const MetaGameTemplate& event) {
    InitForWheel(context);
    what = event.id.str();
    context.uiService->SetMetaGameIcon(event, *metaGameIconImage);
}
void NextLevelMetaGameButton::InitForWheel(GlobalContext& context) {  // whose picture is in the template
    globalContext = &context;
    button->SetAction<&NextLevelMetaGameButton::ShowFutureMetaGamePopup>(this);
}

void NextLevelMetaGameButton::ShowFutureMetaGamePopup() {
    const GameConfig& config = globalContext->Config();
    RootUI& rootUI = *globalContext->rootUI;
    const auto tell = [](WhatsNextPopup* popup, int32_t land) {
        if (popup) popup->Init(land);
    };
    const MetaGameTemplate* event = config.GetMetaGameById(what);
    if (!event) {
        tell(rootUI.ShowPopupImmediate<WhatsNextWheelPopup>("UI/WhatsNext/WhatsNextWheelPopup"),
             config.root->newPlayerConfig->levelThatWheelUnlocks);
    } else if (!event->miniGameListPrefabPath.empty()) {
        tell(rootUI.ShowPopupImmediate<WhatsNextMiniGamePopup>("UI/WhatsNext/WhatsNextMiniGamePopup"),
             event->requiredLand);
    } else if (MetaGame::Of(*event)->AsTournament()) {
        tell(rootUI.ShowPopupImmediate<WhatsNextTournamentPopup>("UI/WhatsNext/WhatsNextTournamentPopup"),
             event->requiredLand);
    } else if (auto* popup = rootUI.ShowPopupImmediate<NextEventPopup>("UI/WhatsNext/NextEventPopup")) {
        popup->Init(*event);
    }
}
