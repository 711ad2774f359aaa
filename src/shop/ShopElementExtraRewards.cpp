#include "shop/ShopElementExtraRewards.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/ui/Widgets.h"
#include "game/cards/ChestRules.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(ShopElementExtraRewards, extraRewardsGraphicChanger, extraRewardText, metaGameRibbonText, textFormat)

void ShopElementExtraRewards::Init(GlobalContext& context) {
    globalContext = &context;
    Refresh();
}
void ShopElementExtraRewards::OnFrame(float seconds) {
    constexpr float kInterval = 1;
    if (globalContext && (sinceRefresh += seconds) >= kInterval) Refresh();
}
void ShopElementExtraRewards::Refresh() {
    sinceRefresh = 0;
    const ChestRules::EventBonus bonus = ChestRules::BonusOfEvents(*globalContext);
    extraRewardsGraphicChanger->SetActive(bonus.percent > 0);
    extraRewardText->SetText(globalContext->localisation->GetFormattedTranslation("Shop_ExtraChestRewards",
                                                                                  std::to_string(bonus.percent) + "%"));
    if (metaGameRibbonText) metaGameRibbonText.get()->SetText(textFormat.GetFormattedString(bonus.eventName));
}
