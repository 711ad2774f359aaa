// Balances for screens that show none: each is there only while something flies to it.
//
//     if (Object* icon = rootUI->passingBalances().Appear(CurrencyType::Premium)) target = icon;
#pragma once

#include "engine/core/Routine.h"
#include "ui/ContextUser.h"
#include "ui/currency/CurrencyDisplayDictionary.h"

class PassingBalance final : public CurrencyDisplayType {
    UI_COMPONENT(PassingBalance, CurrencyDisplayType)
public:
    void Stay();

private:
    RoutineHandle leaving;
};

class PassingBalances final : public Component, public ContextUser {
    UI_COMPONENT(PassingBalances, Component)
public:
    void Init() { displays.Init(*globalContext, {visitors.begin(), visitors.end()}); }  // there is a player now
    Object* Appear(CurrencyType type);  // where to fly to; null: it has none of this currency
    void Refresh(CurrencyType type) const { displays.Refresh(type); }
    const std::vector<Ref<PassingBalance>>& All() const { return visitors; }

private:
    std::vector<Ref<PassingBalance>> visitors;

    CurrencyDisplayDictionary displays;
};
