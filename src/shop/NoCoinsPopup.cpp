#include "shop/NoCoinsPopup.h"

#include "config/GameConfigConstants.h"
#include "schema/config.h"
#include "schema/shop.h"
#include "ui/RootUI.h"

UI_TEMPLATE(NoCoinsPopup)

void NoCoinsPopup::Show(GlobalContext& context, const std::string& parentPopupId, Action whenClosed) {
    const GameConfig& config = context.Config();
    const InGameProduct* product = config.inGameProducts.Find(config.root->noCoinsPopupProductId);
    auto* popup = product ? context.rootUI->ShowPopupAsChildImmediate<NoCoinsPopup>(
                                parentPopupId, GameConfigConstants::NoCoinsPopupPath)
                          : nullptr;
    if (!popup) return whenClosed();
    popup->Init(*product, {&context, [whenClosed](bool) { whenClosed(); }});
}
