// The tribe's market: goods for tribe coins, of which there are only so many in each period. A higher tribe level opens
// more of them.
#pragma once

#include <map>

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/chests.h"
#include "schema/forward/tribe.h"
#include "schema/shop.h"

class ChestShopElement;
class CurrencyDisplay;
class EndTimeDisplay;
class GlobalContext;
class InGameProductElement;

class TribeMarket final : public Component {
    UI_COMPONENT(TribeMarket, Component)
public:
    void Init(GlobalContext& context) { globalContext = &context; }
    void Refresh();
    void ShowCoins();
    void CountAffordable(const TribeTO& tribe);
    void MarkSeen();  // the player has found what can be bought

    Event<int> onAffordableCountChanged;  // 0 once the player has seen it

private:
    struct Good {  // a chest or a product
        const ChestTemplate* chest = nullptr;
        const InGameProduct* product = nullptr;
        int unlockLevel = 0, unlockLand = 0, order = 0, stock = 0, bought = 0;
        bool isLocked = false;
        bool IsSoldOut() const { return bought >= stock; }
    };
    std::vector<Good> AllGoods(int64_t tribeLevel) const;  // in the order in which they stand

    template <class Tile>
    Tile* TileOf(const std::string& id, const Template<Tile>& look);
    const Template<InGameProductElement>& LookOf(CurrencyType type) const;
    void ShowChest(const Good& good);
    void ShowProduct(const Good& good);
    std::string LockedText(const Good& good) const;
    int AmountBought(std::string_view id) const;  // in this period
    void OnFailToBuy();

    Template<InGameProductElement> productTemplate, peaceShieldTemplate, wildCardTemplate, eggRevealTemplate;
    Template<ChestShopElement> chestTemplate;
    Ref<Object> productParent;
    Ref<EndTimeDisplay> stockResetText;
    Ref<CurrencyDisplay> playerTokenCurrencyDisplay;

    Ref<GlobalContext> globalContext;
    std::map<std::string, Ref<Object>> tiles;     // by the good's id
    std::pair<int64_t, int64_t> shownStock = {};  // when it is renewed, and how many goods are locked
};
