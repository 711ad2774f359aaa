#include "events/collection/CollectionPopups.h"

#include "engine/ui/Widgets.h"
#include "game/cards/CollectionDialog.h"
#include "game/lands/LandViewPage.h"
#include "schema/currency_types.h"
#include "ui/MainDialog.h"

UI_TEMPLATE(LandFlurryMetaGamePopup, descriptionText)
UI_TEMPLATE(CardFlurryMetaGamePopup, prizeBannerText)
UI_TEMPLATE(CardSetRewardMetaGamePopup, chestRewardsDescription)
UI_TEMPLATE(ChestMetaGamePopup, collectInstructions)
UI_TEMPLATE(LuckyDrawMetaGamePopup, howToFindText)

// Adds ".0" to a percentage that is no multiple of ten, such as "25.0".
static std::string Percent(int32_t shown, int32_t percentage) {
    return std::to_string(shown) + (percentage % 10 == 0 ? "" : ".0");
}

// Its instruction and that of full sets go by the event's id, not by its name as those of others do.
void LandFlurryMetaGamePopup::OnInit() {
    const auto* event = EventAs<MoveLandIdleMetaGameTemplate>();
    const int32_t percentage = event ? int32_t{event->percentageIncreaseToMoveLandRewards} : 100;
    descriptionText->SetText(Translate(Event().id + "_CollectInstruction", percentage / 100));
}
void LandFlurryMetaGamePopup::Go() {
    LandViewPage::GoThere(*globalContext);
}

void CardFlurryMetaGamePopup::OnInit() {
    prizeBannerText->SetText(Translate("Standard_ExtraFormat", WhatToCollect()));
}
std::string CardFlurryMetaGamePopup::WhatToCollect() const {
    const auto* event = EventAs<ChestRewardsMetaGameTemplate>();
    return event ? MoreInChests(*event) : "0";
}
std::string CardFlurryMetaGamePopup::MoreInChests(const ChestRewardsMetaGameTemplate& event) {
    return Percent(event.numberOfChestRewardsPercentage - 100, event.numberOfChestRewardsPercentage);
}
void CardFlurryMetaGamePopup::Go() {
    globalContext->rootUI->GetMainDialog()->GoToShop(CurrencyType::Cards);
}

void CardSetRewardMetaGamePopup::OnInit() {
    const auto* event = EventAs<CompleteCardSetMetaGameTemplate>();
    const int32_t percentage = event ? int32_t{event->percentageIncreaseToRewards} : 100;
    chestRewardsDescription->SetText(
        Translate(Event().id + "_CollectInstruction", Percent(percentage / 100, percentage)));
}
void CardSetRewardMetaGamePopup::Go() {
    globalContext->rootUI->Open<CollectionDialog>();
}

void ChestMetaGamePopup::OnInit() {
    int step = 0;
    for (const auto& text : collectInstructions) {
        const std::string number = ++step > 1 ? std::to_string(step) : "";
        text->SetText(Translate(Event().nameTextId + "_CollectInstruction" + number));
    }
}

void LuckyDrawMetaGamePopup::OnInit() {
    howToFindText->SetText(Translate("MetaGame_AttackRaidGenerate", Event().iconName));
}
