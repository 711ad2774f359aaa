// The balances that a screen shows, by currency. Its template lists them:
//
//     currencyDisplayList: CurrencyDisplayType currencyType=Energy 184x92
//       currencyDisplay: balance icon=inventory_energy
//
//     currencyDisplays.Init(context, currencyDisplayList);
//     currencyDisplays.Refresh(CurrencyType::Energy);  // when it has changed: ui/RootUI.h tells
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
    void Init(GlobalContext& context, const std::vector<Ref<CurrencyDisplayType>>& list);  // they show the balances

    void Refresh(CurrencyType type) const;

    CurrencyDisplay* GetCurrencyDisplay(CurrencyType type) const;  // null: it is not among them
    void AddListener(const Callback<CurrencyType>& onClick) const;

private:
    Ref<GlobalContext> globalContext;
    std::map<CurrencyType, Ref<CurrencyDisplay>> currencyDisplays;
};
