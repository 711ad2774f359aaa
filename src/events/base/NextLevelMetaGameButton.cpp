#include "events/base/NextLevelMetaGameButton.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "config/GameConfigConstants.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/NextEventPopup.h"
#include "events/base/WhatsNextPopup.h"
#include "model/MetaGame.h"
#include "schema/config.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/widgets/displays/TimeDisplays.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(NextLevelMetaGameButton, button, metaGameIconImage)
UI_TEMPLATE(FutureMetaGameButton, additionalRewardSlider, metaGameIconImage, landLockedGraphicChanger, landUnlockText)

void NextLevelMetaGameButton::Init(GlobalContext& context, const MetaGameTemplate& event) {
    InitForWheel(context);
    what = event.id;
    context.uiService->SetMetaGameIcon(event, *metaGameIconImage);
}
void NextLevelMetaGameButton::InitForWheel(GlobalContext& context) {  // whose picture is in the template
    globalContext = &context;
    button->SetAction<&NextLevelMetaGameButton::ShowFutureMetaGamePopup>(this);
}

void NextLevelMetaGameButton::ShowFutureMetaGamePopup() {
    using namespace GameConfigConstants;
    const GameConfig& config = globalContext->Config();
    RootUI& rootUI = *globalContext->rootUI;
    const MetaGameTemplate* event = config.GetMetaGameById(what);
    if (!event) {
        rootUI.OpenFrom<WhatsNextPopup>(WhatsNextWheelPopupPath, config.root->newPlayerConfig->levelThatWheelUnlocks);
    } else if (!event->miniGameListPrefabPath.empty()) {
        rootUI.OpenFrom<WhatsNextPopup>(WhatsNextMiniGamePopupPath, event->requiredLand);
    } else if (MetaGame::Of(*event)->AsTournament()) {
        rootUI.OpenFrom<WhatsNextPopup>(WhatsNextTournamentPopupPath, event->requiredLand);
    } else {
        rootUI.Open<NextEventPopup>(*event);
    }
}

void FutureMetaGameButton::Init(GlobalContext& context, const MetaGameTemplate& event, int64_t nowMs,
                                int64_t startTimeMs) {
    const LocalisationRepository& texts = *context.localisation;
    additionalRewardSlider->InitDependencies(context);
    additionalRewardSlider->SetFormatText(texts.GetTranslation("Standard_InFormat"));
    additionalRewardSlider->Reset(nowMs, startTimeMs);
    context.uiService->SetMetaGameIcon(event, *metaGameIconImage);
    landLockedGraphicChanger->SetLocked(context.LandNumber() < event.requiredLand);
    landUnlockText->SetText(texts.GetFormattedTranslation("Standard_UnlockLevel", event.requiredLand));
}
