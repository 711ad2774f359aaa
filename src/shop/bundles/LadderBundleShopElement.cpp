#include "shop/bundles/LadderBundleShopElement.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/EventRun.h"
#include "events/base/MetaGameUI.h"
#include "model/MetaGameService.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/widgets/displays/TimeDisplays.h"
#include "ui/widgets/lists/ListItemAnimator.h"

UI_TEMPLATE(LadderBundleShopElement, bundleImage, nameText, endTimeDisplay)
UI_CALLS(LadderBundleShopElement, OpenLadder)

void LadderBundleShopElement::Init(GlobalContext& context, const LadderMetaGameTemplate& event, Action whenOver) {
    globalContext = &context;
    ladder = event.Clone();
    context.uiService->SetSpriteImage(event.bundleSpritesheetName, event.bundleSpriteName, *bundleImage);
    nameText->SetText(context.localisation->GetMetaGameName(event.nameTextId));
    endTimeDisplay->Init(EndOfRun(context, event), context);
    endTimeDisplay->onTimeEnded.Set({this, [this, whenGone = std::move(whenOver)] {
                                         constexpr float kDelaySeconds = .5f;
                                         object->Get<ListItemAnimator>()->Disappear(kDelaySeconds, false, whenGone);
                                     }});
}
void LadderBundleShopElement::OpenLadder() {
    OpenEvent(*globalContext, *ladder, {});
}

void LadderBundleShopElement::ShowRunning(GlobalContext& context,
                                          const Template<LadderBundleShopElement>& ladderTemplate, Object& parent,
                                          const Action& whenOneIsOver) {
    parent.DestroyChildren();
    for (const auto* ladder : MetaGameService::GetInProgressMetaGamesOfType<LadderMetaGameTemplate>(
             *context.player, context.Config(), context.serverTime->NowMs())) {
        if (MetaGame::Of(*ladder)->IsComplete(*context.player)) continue;  // nothing on it is for sale
        ladderTemplate.Instantiate(&parent)->Init(context, *ladder, whenOneIsOver);
    }
}
