// The balances that a screen shows, by currency. Its template lists them:
//
//     currencyDisplayList: CurrencyDisplayType currencyType=Energy 184x92
//       currencyDisplay: balance icon=inventory_energy
//
//     currencyDisplays.Init(context, currencyDisplayList);
//     currencyDisplays.RefreshCurrency(CurrencyType::Energy);
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/currency.h"

class CurrencyDisplay;
class GlobalContext;

class CurrencyDisplayType : public Component {
    UI_COMPONENT(CurrencyDisplayType, Component)
public:
    CurrencyType Type() const;
    CurrencyDisplay& Display() const { return *currencyDisplay; }

private:
    std::string currencyType;  // a member name of CurrencyType
    Ref<CurrencyDisplay> currencyDisplay;
};

class CurrencyDisplayDictionary {
public:
    void Init(GlobalContext& context, const std::vector<Ref<CurrencyDisplayType>>& list);

    // They show what the player has, with what is about to be sold.
    void RefreshAll(bool showAnimation = true) const;
    void RefreshCurrency(CurrencyType type, bool showAnimation = true) const;
    void AddCurrency(CurrencyType type, int64_t amountToAdd) const;  // to what is shown, but never above the balance

    CurrencyDisplay* GetCurrencyDisplay(CurrencyType type) const;  // null: it is not among them
    void AddListener(const Callback<CurrencyType>& onClick) const;

private:
    void Show(CurrencyType type, int64_t amount, bool showAnimation) const;
    int64_t Balance(CurrencyType type) const;

    Ref<GlobalContext> globalContext;
    std::map<CurrencyType, Ref<CurrencyDisplay>> currencyDisplays;
};
