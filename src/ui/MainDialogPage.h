// A page of the main screen. Its template stands in content/ui/UI/Pages under the name of its MainDialogPageType.
#pragma once

#include "app/GlobalContext.h"
#include "engine/core/Callback.h"
#include "engine/core/Contains.h"
#include "engine/scene/Component.h"
#include "schema/forward/currency_types.h"

class Group;
class MainDialog;

// The balances that the main screen shows above a page: currencyTypesToShow=Standard,Energy,Shields
struct ShownCurrencies {
    static constexpr const char* kWants = "names of currencies with commas between them";
    std::vector<CurrencyType> types;
    bool Contains(CurrencyType type) const { return ::Contains(types, type); }
};
bool ParseValue(ShownCurrencies& value, std::string_view text);

class MainDialogPage : public Component {
    UI_COMPONENT(MainDialogPage, Component)
public:
    Event<> onPageActivated;

    void InitDependencies(GlobalContext& context, MainDialog& dialog);
    virtual void InitPage() {}                           // the page builds itself; once
    virtual bool CanChangePage() const { return true; }  // false: it is in the middle of something
    // The player watches or reads something: no popup comes over it by itself.
    virtual bool IsWatched() const { return false; }

    void SetPageActiveState(bool active);
    void SetPageVisibility(bool visible);
    bool IsPageActive() const { return isPageActive; }
    const ShownCurrencies& CurrencyTypesToShow() const { return currencyTypesToShow; }

    virtual void GoToSection(CurrencyType) {}                // the shop shows where that is sold, once it is active
    virtual std::string SelectedItem() const { return {}; }  // on a board, such as "mill-3"

    // An element of the page may stand on the page's navigation button while the page is shown.
    Object* ObjectOverNavigationBarButton() const { return objectOverNavigationBarButton.get(); }
    void SetObjOverNavButtonDelegate(Callback<bool> setVisible) { objOverNavButtonDelegate = std::move(setVisible); }

protected:
    virtual void OnPageActive() {}
    virtual void OnPageInactive() {}
    void SetObjOverNavButtonVisibility(bool visible) const { objOverNavButtonDelegate(visible); }

    Ref<GlobalContext> globalContext;
    Ref<MainDialog> mainDialog;  // shows balances and rewards

private:
    Ref<Group> pageActiveCanvasGroup;
    Optional<Object> objectOverNavigationBarButton;
    ShownCurrencies currencyTypesToShow;

    Callback<bool> objOverNavButtonDelegate;
    bool isPageActive = false;
};
