#include "shop/Purchaser.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "ui/ConfirmationPopup.h"
#include "ui/RootUI.h"

// No store is connected yet.
void Purchaser::BuyProductID(const std::string&, const PurchaseCallbacks& callbacks, const std::string&,
                             const std::string&) {
    const LocalisationRepository& texts = *globalContext.localisation;
    if (ConfirmationPopup* popup = globalContext.rootUI->ShowConfirmationPopup()) {
        popup->InitOneButton(texts.GetTranslation("BuyProduct_NotInitialisedMessage"),
                             texts.GetTranslation("Standard_OK"), {});
    }
    callbacks.whenOver();
}
