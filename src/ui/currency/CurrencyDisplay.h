// Shows an amount of one currency: icon and number. The animated one counts up when the amount of the same currency
// grows.
#pragma once

#include "engine/template/Fields.h"
#include "engine/ui/Widgets.h"
#include "schema/currency.h"

class CustomButton;
class GlobalContext;
class SimpleAnimation;

struct ShowCurrencyOptions {
    std::string iconPrefix;
    bool usePlusSign = false;
    bool showSingleAmount = false;  // off: the amounts 0 and 1 show only the icon
    bool showAnimation = false;
};

class CurrencyDisplay : public Component {
    UI_COMPONENT(CurrencyDisplay, Component)
public:
    void InitDependencies(GlobalContext& context);
    virtual void ShowCurrency(const CurrencyAmount& currency, const ShowCurrencyOptions& options = {});
    void ShowCurrencyValue(int64_t amount) { ShowCurrencyValue(amount, {.iconPrefix = {}, .showSingleAmount = true}); }
    void AddListenerOnButton(Action onClick);
    Object& Icon() const { return *iconImage->object; }  // where flying currencies arrive
    int64_t Value() const { return currencyValue; }

protected:
    void ShowCurrencyValue(int64_t amount, const ShowCurrencyOptions& options);
    void PlayIconMove(std::string_view name) const;
    bool HasChanged(const CurrencyAmount& currency, const std::string& prefix) const;

    std::string currencyId, iconPrefix;  // what it shows now
    int64_t currencyValue = 0;

private:
    Ref<Image> iconImage;
    Ref<Text> amountText;
    Optional<CustomButton> button;
    Optional<SimpleAnimation> iconMoves;  // the theme's moves

    Ref<GlobalContext> globalContext;
};

class CurrencyDisplayAnimated : public CurrencyDisplay {
    UI_COMPONENT(CurrencyDisplayAnimated, CurrencyDisplay)
public:
    void ShowCurrency(const CurrencyAmount& currency, const ShowCurrencyOptions& options = {}) override;

private:
    Routine CountUp(int64_t previousValue, int64_t newValue, bool usePlusSign);

    RoutineHandle counting;
};
