// Shows an amount of one currency: icon and number.
//
//     display->ShowCurrency(reward, {.showAnimation = true});
//
// A CurrencyDisplayAnimated then counts up when the amount has grown. With these clips it can be seen only while it
// counts:
//
//     CurrencyDisplayAnimated waitTimeBeforeAddingCurrency=.3
//       appearanceAnimation: clips start=Hidden
//         clip Hidden stay alpha=0:0
//         clip currencyAppearing stay alpha=0:0,.2:1
//         clip currencyDisappearing stay alpha=0:1,.2:0
#pragma once

#include "engine/template/Fields.h"
#include "engine/ui/Widgets.h"
#include "model/PlayerCurrencyService.h"
#include "schema/currency.h"
#include "ui/ContextUser.h"

class GlobalContext;

struct ShowCurrencyOptions {
    std::string iconPrefix = {};
    bool usePlusSign = false;
    bool addCurrencyName = false;
    bool showSingleAmount = false;  // off: the amounts 0 and 1 show only the icon
    bool showAnimation = false;
    std::string spritesheetName = "CommonUI";  // what it lacks comes from the common one
};

class CurrencyDisplay : public Component, public ContextUser {
    UI_COMPONENT(CurrencyDisplay, Component)
public:
    virtual void ShowCurrency(const CurrencyAmount& currency, const ShowCurrencyOptions& options = {});
    void ShowCurrencyValue(int64_t amount);  // written like the last one; the display's value stays
    void AddListenerOnButton(Action onClick);
    Object& Icon() const { return *iconImage->object; }  // where flying currencies arrive
    int64_t Value() const { return currencyValue; }
    bool Shows(std::string_view id) const { return currencyId == id; }

protected:
    void PlayIconMove(std::string_view name) const;
    bool HasChanged(const CurrencyAmount& currency, const std::string& prefix) const;

    std::string currencyId;  // what it shows now
    int64_t currencyValue = 0;
    ShowCurrencyOptions shownWith;

private:
    void ShowIcon(const CurrencyTemplate& currency) const;

    Ref<Image> iconImage;
    Ref<Text> amountText;
    Optional<CustomButton> button;
    Optional<SimpleAnimation> iconMoves;  // the theme's moves
    bool useCurrencyMaterial = false;     // in the currency's own letters
};

class CurrencyDisplayAnimated : public CurrencyDisplay {
    UI_COMPONENT(CurrencyDisplayAnimated, CurrencyDisplay)
public:
    void ShowCurrency(const CurrencyAmount& currency, const ShowCurrencyOptions& options = {}) override;

protected:
    void OnDisabled() override;  // another page may hide it while it counts

private:
    Routine CountUp(int64_t previousValue, int64_t newValue);
    Routine Count(int64_t previousValue, int64_t newValue);
    float PlayAppearance(std::string_view clip) const;  // its seconds

    Optional<SimpleAnimation> appearanceAnimation;
    float waitTimeBeforeAddingCurrency = 0;  // seconds

    RoutineHandle counting;
    bool isCounting = false;
};

// Shows each amount on a display of the template's list, which grows when there are more amounts.
void ShowCurrencies(GlobalContext& context, std::vector<Ref<CurrencyDisplay>>& displays, const CurrencyList& amounts,
                    const ShowCurrencyOptions& options = {.showSingleAmount = true, .showAnimation = true});
