#include "events/collection/CollectionPopups.h"

#include "app/LocalisationRepository.h"
#include "config/MergeItems.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/MetaGameInfoElements.h"
#include "game/cards/CollectionDialog.h"
#include "model/board/MergeItemService.h"
#include "schema/currency.h"
#include "schema/currency_types.h"
#include "ui/MainDialog.h"
#include "ui/UIService.h"

UI_TEMPLATE(LandFlurryMetaGamePopup, descriptionText, prizeBannerText, goButton)
UI_TEMPLATE(CardFlurryMetaGamePopup, chestRewardsDescription, prizeBannerText, goButton)
UI_TEMPLATE(CardSetRewardMetaGamePopup, chestRewardsDescription, goButton)
UI_TEMPLATE(ChestMetaGamePopup, collectInstruction, collectInstruction2, collectInstruction3, mergeItemImage,
            mergeItemInfo)
UI_TEMPLATE(LuckyDrawMetaGamePopup, collectInstruction, mergeItemInfo, mergeItemImage)

namespace {

// "25.0" tells that it is not a round number.
std::string Percent(int32_t shown, int32_t percentage) {
    return std::to_string(shown) + (percentage % 10 == 0 ? "" : ".0");
}

void ShowItems(GlobalContext& context, const MetaGameTemplate& event, MetaGameMergeItemInfoUI& chain, Image& best) {
    const std::string_view group = MergeItemHelper::GetID(event.associatedMergeGroupId);
    chain.Init(group);
    const auto levels = context.mergeItemService->GetAllItemLevelsInGroup(group);
    if (!levels.empty()) context.uiService->SetMergeItemSprite(levels.back(), best);
}

}  // namespace

void LandFlurryMetaGamePopup::OnInit() {
    const auto* event = EventAs<MoveLandIdleMetaGameTemplate>();
    if (!event) return;
    descriptionText->SetText(globalContext->localisation->GetFormattedTranslation(
        event->id.str() + "_CollectInstruction", event->percentageIncreaseToMoveLandRewards / 100));
    prizeBannerText->SetText(Translate("Standard_Double"));
    goButton->SetAction<&LandFlurryMetaGamePopup::GoBuilding>(this);
}
void LandFlurryMetaGamePopup::GoBuilding() {
    Close();
    globalContext->rootUI->GetMainDialog()->ShowBuildUI();
}

void CardFlurryMetaGamePopup::OnInit() {
    const auto* event = EventAs<ChestRewardsMetaGameTemplate>();
    if (!event) return;
    const int32_t percentage = event->numberOfChestRewardsPercentage;
    const std::string more = Percent(percentage - 100, percentage);
    const LocalisationRepository& texts = *globalContext->localisation;
    chestRewardsDescription->SetText(
        texts.GetFormattedTranslation(event->nameTextId.str() + "_CollectInstruction", more));
    if (prizeBannerText) {
        prizeBannerText.get()->SetText(texts.GetFormattedTranslation("Standard_ExtraFormat", more));
    }
    goButton->SetAction<&CardFlurryMetaGamePopup::GoToChests>(this);
}
void CardFlurryMetaGamePopup::GoToChests() {
    Close();
    globalContext->rootUI->GetMainDialog()->GoToShop(CurrencyType::Cards);
}

void CardSetRewardMetaGamePopup::OnInit() {
    const auto* event = EventAs<CompleteCardSetMetaGameTemplate>();
    if (!event) return;
    const int32_t percentage = event->percentageIncreaseToRewards;
    chestRewardsDescription->SetText(globalContext->localisation->GetFormattedTranslation(
        event->id.str() + "_CollectInstruction", Percent(percentage / 100, percentage)));
    goButton->SetAction<&CardSetRewardMetaGamePopup::GoToCards>(this);
}
void CardSetRewardMetaGamePopup::GoToCards() {
    Close();
    globalContext->rootUI->Open<CollectionDialog>();
}

void ChestMetaGamePopup::InitDependencies(GlobalContext& context) {
    BaseMetaGamePopup::InitDependencies(context);
    mergeItemInfo->InitDependencies(context);
}
void ChestMetaGamePopup::OnInit() {
    ShowItems(*globalContext, Event(), *mergeItemInfo, *mergeItemImage);
    const std::string key = Event().nameTextId.str() + "_CollectInstruction";
    collectInstruction->SetText(Translate(key));
    collectInstruction2->SetText(Translate(key + "2"));
    collectInstruction3->SetText(Translate(key + "3"));
}

void LuckyDrawMetaGamePopup::InitDependencies(GlobalContext& context) {
    BaseMetaGamePopup::InitDependencies(context);
    mergeItemInfo->InitDependencies(context);
}
void LuckyDrawMetaGamePopup::OnInit() {
    ShowItems(*globalContext, Event(), *mergeItemInfo, *mergeItemImage);
    collectInstruction->SetText(
        globalContext->localisation->GetFormattedTranslation("MetaGame_AttackRaidGenerate", Event().iconName));
}
