#include "shop/NoCoinsPopup.h"

#include "schema/config.h"
#include "schema/shop.h"
#include "ui/RootUI.h"

UI_TEMPLATE(NoCoinsPopup)

void NoCoinsPopup::Show(GlobalContext& context, Action whenClosed) {
    const GameConfig& config = context.Config();
    const InGameProduct* product = config.inGameProducts.Find(config.root->noCoinsPopupProductId);
    if (!product) return whenClosed();
    context.rootUI->OpenAbove<NoCoinsPopup>(*product, Callback<bool>(&context, [whenClosed](bool) { whenClosed(); }));
}
