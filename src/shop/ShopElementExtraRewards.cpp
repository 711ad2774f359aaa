#include "shop/ShopElementExtraRewards.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/ui/Widgets.h"
#include "events/base/ChestBonus.h"
#include "events/base/EventKeeper.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(ShopElementExtraRewards, extraRewardsGraphicChanger, extraRewardText, metaGameRibbonText, textFormat)

void ShopElementExtraRewards::Init(GlobalContext& context) {
    globalContext = &context;
    context.eventKeeper->onChanged.Add<&ShopElementExtraRewards::Refresh>(this);
    Refresh();
}
void ShopElementExtraRewards::Refresh() {
    const ChestBonus bonus = BonusOfEvents(*globalContext);
    extraRewardsGraphicChanger->SetActive(bonus.percent > 0);
    extraRewardText->SetText(globalContext->localisation->GetFormattedTranslation("Shop_ExtraChestRewards",
                                                                                  std::to_string(bonus.percent) + "%"));
    metaGameRibbonText->SetText(textFormat.GetFormattedString(bonus.eventName));
}
