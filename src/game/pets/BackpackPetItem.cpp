#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "game/board/BackpackListElement.h"
#include "game/pets/PetSelectionDialog.h"
#include "model/PetRules.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerHelper.h"
#include "schema/currency_types.h"
#include "ui/RootUI.h"

// Food and drink for pets, which get them on their own screen.
class BackpackPetItemElement final : public BackpackListElement {
    UI_COMPONENT(BackpackPetItemElement, BackpackListElement)
public:
    bool IsUnlocked() const override {
        return PlayerHelper::IsPetsUnlocked(*globalContext->player->coreInfo, globalContext->Config());
    }

protected:
    void UseItem() override {
        const bool isFood = currencyTemplateId != std::string_view(CurrencyId(CurrencyType::ManaPotion));
        if (isFood && !PetRules::CanAnyGrow(*globalContext->player, globalContext->Config())) {
            return globalContext->rootUI->Say(Translate("Pet_AllAtTopLevel"));
        }
        const std::string name = globalContext->localisation->GetCurrencyName(currencyTemplateId, 1);
        AskToUse([choose = Translate("PetSelectionDialog_GiveItem", name)](GlobalContext& context) {
            PetSelectionDialog::Open(context);
            context.rootUI->ShowTopNotification(choose);
        });
    }
};
UI_TEMPLATE(BackpackPetItemElement)
