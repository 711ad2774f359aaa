#include "devtools/gallery/Events.h"

#include "devtools/LookSamples.h"
#include "engine/ui/Widgets.h"
#include "events/base/MetaGameBonusAnimation.h"
#include "events/base/MetaGameCurrencyDispenser.h"
#include "events/base/MetaGameProgressBars.h"
#include "model/PlayerCurrencyService.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "ui/UIService.h"

UI_TEMPLATE(EventsGallery, levelBar, currencyBar, pointsBar, dispenser, counter, countText, bonusAnimation)
UI_CALLS(EventsGallery, OnGainClicked, OnBonusClicked)

void EventsGallery::InitDependencies(GlobalContext& context) {
    GameUIDialog::InitDependencies(context);
    for (ContextUser* part : std::initializer_list<ContextUser*>{levelBar.get(), currencyBar.get(), pointsBar.get(),
                                                                 dispenser.get(), bonusAnimation.get()}) {
        part->InitDependencies(context);
    }
    const auto event = [&](const char* id) -> const MetaGameTemplate& {
        return Known(context.Config().GetMetaGameById(id));
    };
    const MetaGame::Levels levels = MetaGame::Of(event("Candy"))->GetAllRewards();
    levelBar->Init(event("Candy"), "Candy", levels);
    currencyBar->InitWithCurrency(event("Candy"), levels, "Candy");
    pointsBar->InitProgressiveRewards(event("PiggyBank"), MetaGame::Of(event("PiggyBank"))->GetAllRewards(),
                                      context.uiService->LoadSpriteFromSheet("CommonUI", "gem"));
}

void EventsGallery::OnGainClicked() {
    const auto show = [this](int percentage) { countText->SetText(std::to_string(percentage) + "%"); };
    dispenser->PlayDispenseAnimation(*counter, {CurrencyType::Premium, 5, 8}, "CommonUI", {this, show}, {});
}
void EventsGallery::OnBonusClicked() {
    bonusAnimation->Init(Known(globalContext->Config().GetMetaGameById("Candy")), {});
}
