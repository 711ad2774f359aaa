// A wild card for sale: a press tells what it is good for and asks. Locked as long as there are no cards yet.
#pragma once

#include "shop/InGameProductElement.h"

class WildCardsShopElement final : public InGameProductElement {
    UI_COMPONENT(WildCardsShopElement, InGameProductElement)
public:
    void Init(GlobalContext& context, const InGameProduct& product, Handlers whenDone) override;
    void BuyItem(int amount) override;

protected:
    std::string GetDescText() const override;
};
