#include "events/base/BaseMetaGamePopup.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "config/MergeItems.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/MetaGameInfoElements.h"
#include "events/base/MetaGameItemCurrencyList.h"
#include "events/base/MetaGamePopupUI.h"
#include "game/board/items/MergeItemService.h"
#include "schema/currency.h"
#include "ui/UIService.h"

UI_TEMPLATE(BaseMetaGamePopup, metaGamePopupUI, eventImage, optionalDescription, generateAndMergeText,
            collectInstruction, itemCurrencyListCreator, mergeItemInfo, mergeItemImage, goButton, tips, howToObject,
            allWonObject)

void BaseMetaGamePopup::InitDependencies(GlobalContext& context) {
    UIPopup::InitDependencies(context);
    metaGamePopupUI->InitDependencies(context);
}

void BaseMetaGamePopup::Init(const MetaGameTemplate& event) {
    metaGameTemplate = Shared<MetaGameTemplate>(event.CloneMessage());
    const LocalisationRepository& texts = *globalContext->localisation;
    if (title.empty()) title = texts.GetMetaGameName(event.nameTextId);
    metaGamePopupUI->Init(event, Action::To<&BaseMetaGamePopup::Close>(this));  // closes with the event
    if (eventImage) globalContext->uiService->SetMetaGamePicture(event, *eventImage.get());

    const auto behaviour = MetaGame::Of(Event());
    const std::string_view currencyId = behaviour->GetAssociatedCurrencyID();
    const CurrencyTemplate* currency = globalContext->Config().GetCurrencyById(currencyId);
    const MetaGame::Levels rewards = behaviour->GetAllRewards();
    if (!currencyId.empty() && !rewards.empty()) metaGamePopupUI->ShowProgressBar(event, currencyId, rewards);
    if (Text* instruction = generateAndMergeText.get()) {
        instruction->SetText(texts.GetFormattedTranslation(event.nameTextId + collectInstruction, WhatToCollect()));
    }
    const auto items =
        globalContext->mergeItemService->GetAllItemLevelsInGroup(MergeItemHelper::GetID(event.associatedMergeGroupId));
    if (itemCurrencyListCreator) itemCurrencyListCreator.get()->Init(*globalContext, items);
    if (mergeItemInfo) mergeItemInfo.get()->Init(*globalContext->uiService, items);
    if (mergeItemImage && !items.empty()) {
        globalContext->uiService->SetMergeItemSprite(items.back(), *mergeItemImage.get());
    }
    if (goButton) {
        goButton.get()->SetAction({this, [this] {
                                       Close();
                                       Go();
                                   }});
    }
    if (Text* description = optionalDescription.get()) {
        const std::string key = event.id + "_MetaDescription";
        description->SetText(currency ? texts.GetFormattedTranslation(key, currency->iconName)
                                      : texts.GetTranslation(key));
    }
    for (size_t i = 0; i < tips.size(); ++i) {
        tips[i].get()->SetText(texts.GetTranslation(event.id + "_Tip_" + std::to_string(i + 1)));
    }
    ShowWhetherAllIsWon();
    OnInit();
}
void BaseMetaGamePopup::ShowWhetherAllIsWon() {
    const bool isWon = MetaGame::Of(Event())->IsComplete(*globalContext->player);
    if (howToObject) howToObject.get()->SetActive(!isWon);
    if (allWonObject) allWonObject.get()->SetActive(isWon && !goButton);  // an event with that button still pays more
}

// Points may come while this is open: the reels may still turn.
void BaseMetaGamePopup::PlayerCurrencyChanged(CurrencyType) {
    metaGamePopupUI->FollowBalance();
    ShowWhetherAllIsWon();
}

std::string BaseMetaGamePopup::WhatToCollect() const {
    const CurrencyTemplate* currency =
        globalContext->Config().GetCurrencyById(MetaGame::Of(Event())->GetAssociatedCurrencyID());
    return currency ? currency->iconName.str() : "";
}
