#include "game/pets/PetInfoPopup.h"

#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "schema/bots.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "ui/UIService.h"

UI_TEMPLATE(PetInfoElement, titleText, descriptionText, iconImage)
UI_TEMPLATE(PetInfoPopup, petInfoElementPrefab, infoListParent)

void PetInfoElement::Init(const GlobalContext& context, const PetInfoItem& item) {
    context.uiService->SetSpriteImage(item.spritesheetName, item.spriteName, *iconImage);
    titleText->SetText(item.title);
    descriptionText->SetText(item.description);
}

void PetInfoPopup::Init() {
    for (const PetInfoItem& item : PetInfoItems()) {
        petInfoElementPrefab.Instantiate(infoListParent.get())->Init(*globalContext, item);
    }
}

std::vector<PetInfoItem> PetInfoPopup::PetInfoItems() const {
    const LocalisationRepository& texts = *globalContext->localisation;
    const GameConfig& config = globalContext->Config();
    const PetsConfig& pets = *config.root->petsConfig;
    const auto title = [&](const std::string& id) { return texts.GetTranslation("PetInfoItemTitle_" + id); };
    const auto text = [&](const std::string& id, auto... number) {
        return texts.GetFormattedTranslation("PetInfoItemDesc_" + id, number...);
    };
    const auto icon = [&](CurrencyType type) {
        const CurrencyTemplate* currency = config.GetCurrencyById(CurrencyHelper::CurrencyTemplateId(type));
        return currency ? currency->iconName.str() : std::string();
    };
    return {
        {"Pets", "pet_info_icon", title("pet"), text("pet")},
        {"Pets", "mana_icon", texts.GetTranslation("Pet_Mana"), text("mana", pets.manaGainPerHour)},
        {"Pets", "training_icon", title("training"), text("training", pets.manaGainPerHour)},
        {"CommonUI", icon(CurrencyType::ManaPotion), title("manaBottles"), text("manaBottles", pets.manaPerPotion)},
        {"Pets", "pet_skill_icon", title("petSkill"), text("petSkill")},
        {"CommonUI", icon(CurrencyType::XPPotion), title("petFood"), text("petFood")},
    };
}
