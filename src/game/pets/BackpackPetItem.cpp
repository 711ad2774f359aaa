#include "app/GlobalContext.h"
#include "game/board/BackpackListElement.h"
#include "game/pets/PetSelectionDialog.h"
#include "model/PlayerHelper.h"

// What pets eat and drink: it is given to them on their own screen.
class BackpackPetItemElement final : public BackpackListElement {
    UI_COMPONENT(BackpackPetItemElement, BackpackListElement)
public:
    bool IsUnlocked() const override {
        return PlayerHelper::IsPetsUnlocked(*globalContext->player->coreInfo, globalContext->Config());
    }

protected:
    void UseItem() override {
        AskToUse([](GlobalContext& context) { PetSelectionDialog::Open(context); });
    }
};
UI_TEMPLATE(BackpackPetItemElement)
