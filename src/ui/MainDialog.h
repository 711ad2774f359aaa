// The main screen: opens after login and stays under every other dialog. It holds the pages and the currency bar, and
// shows every reward that a feature gives. Balances are changed before, by the player services; this only shows them.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/template/Fields.h"
#include "schema/currency.h"
#include "ui/MainDialogPage.h"
#include "ui/UIDialog.h"

class CurrencyDisplay;

// One display of the currency bar and what it shows.
class CurrencyDisplayType : public Component {
    UI_COMPONENT(CurrencyDisplayType, Component)
public:
    std::string currencyType;  // a member name of CurrencyType
    Ref<CurrencyDisplay> currencyDisplay;
};

class MainDialog : public GameUIDialog {
    UI_COMPONENT(MainDialog, GameUIDialog)
public:
    std::string GetDialogID() const override { return "MainDialog"; }
    void InitDependencies(GlobalContext& context) override;

    MainDialogPage* GetPage(MainDialogPageType type) const;
    template <class T>
    T* GetPage() const {
        for (const auto& [type, page] : pages) {
            if (T* found = dynamic_cast<T*>(page.get())) return found;
        }
        return nullptr;
    }
    void SetPageImmediate(MainDialogPageType newPageType);
    MainDialogPageType CurrentPageType() const { return currentPageType; }
    bool isChangingPage() const { return false; }  // there is one page

    void RefreshAllCurrencies(bool showAnimation = true);
    void RefreshCurrency(CurrencyType type);  // shows the balance
    // Counts a display up by an amount, never above the balance.
    void AddCurrency(CurrencyType type, int64_t amountToAdd);
    // The same once particles have flown there from the source (none: from beyond the screen's corner).
    void AddCurrencyShowParticles(const CurrencyAmount& currency, Object* particleSource);
    CurrencyDisplay* GetCurrencyDisplay(CurrencyType type) const;

    static constexpr int MaxParticlesToDisplay = 30;

private:
    std::vector<Ref<CurrencyDisplayType>> currencyDisplayList;
    Ref<MainDialogPage> shopPage, slotPage, landViewPage, mergePage, tribePage;

    void ShowBalance(CurrencyType type, CurrencyDisplay& display, bool showAnimation);

    Ref<GlobalContext> globalContext;
    std::map<MainDialogPageType, Ref<MainDialogPage>> pages;
    std::map<CurrencyType, Ref<CurrencyDisplay>> currencyDisplays;
    MainDialogPageType currentPageType = MainDialogPageType::None;
};
