#include "events/base/BaseMetaGamePopup.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "config/MergeItems.h"
#include "engine/ui/Widgets.h"
#include "events/base/MetaGameItemCurrencyList.h"
#include "events/base/MetaGamePopupUI.h"
#include "schema/currency.h"
#include "ui/UIService.h"

UI_TEMPLATE(BaseMetaGamePopup, metaGamePopupUI, eventImage, optionalDescription, generateAndMergeText,
            itemCurrencyListCreator, tips)

void BaseMetaGamePopup::InitDependencies(GlobalContext& context) {
    UIPopup::InitDependencies(context);
    metaGamePopupUI->InitDependencies(context);
    if (itemCurrencyListCreator) itemCurrencyListCreator.get()->InitDependencies(context);
}

void BaseMetaGamePopup::Init(const MetaGameTemplate& event, bool openingOnLaunch) {
    metaGameTemplate = Shared<MetaGameTemplate>(event.CloneMessage());
    const LocalisationRepository& texts = *globalContext->localisation;
    metaGamePopupUI->Init(event, openingOnLaunch);
    if (eventImage) globalContext->uiService->SetMetaGamePicture(event, *eventImage.get());

    const auto behaviour = MetaGame::Of(Event());
    const std::string_view currencyId = behaviour->GetAssociatedCurrencyID();
    const CurrencyTemplate* currency = globalContext->Config().GetCurrencyById(currencyId);
    const MetaGame::Levels rewards = behaviour->GetAllRewards();
    if (!currencyId.empty() && !rewards.empty()) metaGamePopupUI->ShowProgressBar(currencyId, rewards);
    if (currency && generateAndMergeText) generateAndMergeText.get()->SetText(GetCollectInstructionText(*currency));
    if (MetaGameItemCurrencyListCreator* items = itemCurrencyListCreator.get()) {
        items->Init(MergeItemHelper::GetID(event.associatedMergeGroupId),
                    texts.GetTranslation("MetaGame_CurrencyPointFormat"));
    }
    if (Text* description = optionalDescription.get()) {
        const std::string key = event.id.str() + "_MetaDescription";
        description->SetText(currency ? texts.GetFormattedTranslation(key, currency->iconName)
                                      : texts.GetTranslation(key));
    }
    for (size_t i = 0; i < tips.size(); ++i) {
        tips[i].get()->SetText(texts.GetTranslation(event.id.str() + "_Tip_" + std::to_string(i + 1)));
    }
    OnInit();
}

std::string BaseMetaGamePopup::GetTitleText() const {
    if (!metaGameTemplate) return {};
    return globalContext->localisation->GetMetaGameName(metaGameTemplate->nameTextId.str(), false);
}
std::string BaseMetaGamePopup::GetCollectInstructionText(const CurrencyTemplate& currency) const {
    return globalContext->localisation->GetFormattedTranslation(Event().nameTextId.str() + "_CollectInstruction",
                                                                currency.iconName);
}
