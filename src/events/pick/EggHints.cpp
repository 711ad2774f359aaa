#include "events/pick/EggHints.h"

#include "engine/ui/Button.h"
#include "ui/widgets/displays/TextBubble.h"

UI_TEMPLATE(EggHintPurchasePopup)
UI_TEMPLATE(EggRevealShopElement, infoButton, textBubble)

void EggRevealShopElement::Init(GlobalContext& context, const InGameProduct& product, Handlers whenDone) {
    InGameProductElement::Init(context, product, std::move(whenDone));
    infoButton->SetAction<&TextBubble::ToggleTextBubble>(textBubble.get());
}
