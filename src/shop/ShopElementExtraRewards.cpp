#include "shop/ShopElementExtraRewards.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/ui/Widgets.h"
#include "game/cards/ChestRules.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(ShopElementExtraRewards, extraRewardsGraphicChanger, extraRewardText, metaGameRibbonText, textFormat)

void ShopElementExtraRewards::Init(const GlobalContext& context) {
    const ChestRules::EventBonus bonus = ChestRules::BonusOfEvents(context);
    SetActive(bonus.percent > 0);
    extraRewardText->SetText(
        context.localisation->GetFormattedTranslation("Shop_ExtraChestRewards", std::to_string(bonus.percent) + "%"));
    if (metaGameRibbonText) metaGameRibbonText.get()->SetText(textFormat.GetFormattedString(bonus.eventName));
}
void ShopElementExtraRewards::SetActive(bool on) {
    extraRewardsGraphicChanger->SetActive(on);
}
