#include "events/offers/PiggyBank.h"

#include "app/GlobalContext.h"
#include "config/GameConfig.h"
#include "engine/core/Assured.h"
#include "events/offers/PiggyBankMetaGamePopup.h"
#include "ui/RootUI.h"

META_GAME_UI(PiggyBank)

std::string_view PiggyBank::GetDispenseTokenSpriteName(const GameConfig& config) const {
    const CurrencyTemplate* currency = config.GetCurrencyById(event.associatedCurrency);
    return currency ? std::string_view(currency->iconName) : std::string_view();
}

void PiggyBank::ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const {
    if (!context.rootUI) return opening.onClosed();
    const Action closed = Assured(opening.onClosed);
    auto* popup = context.rootUI->OpenFrom<PiggyBankMetaGamePopup>("UI/MetaGame/" + event.dialogPrefabName, event);
    if (popup) popup->AddCloseAction(closed);
}
