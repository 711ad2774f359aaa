#include "shop/NotEnoughGems.h"

#include "app/GlobalContext.h"
#include "schema/currency.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

// The popup with an offer is still to come: the shop has them all.
void ShopHelper::ShowNotEnoughGemsPopupImmediate(GlobalContext& context) {
    if (MainDialog* mainDialog = context.rootUI->GetMainDialog()) mainDialog->GoToShop(CurrencyType::Premium);
}
