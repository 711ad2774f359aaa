// One of the small things on the shop's last shelf. Its button tells what it is good for.
#pragma once

#include "shop/InGameProductElement.h"

class TextBubble;

class ItemShopElement final : public InGameProductElement {
    UI_COMPONENT(ItemShopElement, InGameProductElement)
public:
    void Init(GlobalContext& context, const InGameProduct& product, Handlers whenDone) override;

private:
    Ref<CustomButton> infoButton;
    Ref<TextBubble> textBubble;
};
