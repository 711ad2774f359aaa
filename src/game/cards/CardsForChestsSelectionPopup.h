// Which spare cards go for a chest: chosen by the game, or one by one.
#pragma once

#include "game/cards/CardElement.h"
#include "game/cards/CardTrades.h"
#include "ui/UIPopup.h"
#include "ui/widgets/lists/ScrollItemManager.h"

class SliderController;
class ToggleButton;

class TradeCardSelector final : public Component {
    UI_COMPONENT(TradeCardSelector, Component)
public:
    using Changed = Callback<const CurrencyTemplate&, int /*step*/>;
    void Init(GlobalContext& context, const CardTrades::SpareCard& spare, int64_t selected, Changed onChanged);
    void SetAmount(int64_t selected);
    void SetPlusButtonInteractive(bool on);
    const CurrencyTemplate& Card() const { return *cardCurrencyTemplate; }

private:
    void OnPlusClicked() { ChangeCardAmount(1); }
    void OnMinusClicked() { ChangeCardAmount(-1); }
    void ChangeCardAmount(int step);

    Ref<CardElement> card;
    Ref<Text> amountText;
    Ref<CustomButton> plusButton, minusButton;

    const CurrencyTemplate* cardCurrencyTemplate = nullptr;
    int64_t currentSelectedAmount = 0, maxSelectableAmount = 0;
    bool plusAllowed = true;
    Changed onChange;
};

class CardsForChestsSelectionPopup final : public UIPopup {
    UI_COMPONENT(CardsForChestsSelectionPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Card/CardsForChestsSelectionPopup";

    void Init(const ChestTemplate& chest, Callback<const ChestTemplate&> onTraded);

private:
    void StoreDuplicateCardSets();
    void ShowCardSet(int step);
    void OnPreviousClicked() { ShowCardSet(-1); }
    void OnNextClicked() { ShowCardSet(1); }
    void OnCardAmountChanged(const CurrencyTemplate& card, int step);
    void ToggleAutoSelectButton(bool on);
    void ShowChoice();
    void OnTradeButtonPressed();

    Ref<Text> cardSetNameText;
    Ref<CustomButton> prevButton, nextButton, tradeButton;
    Ref<ToggleButton> autoSelectToggle;
    Ref<Image> chestImage;
    Ref<SliderController> starAmountController;
    std::vector<Ref<TradeCardSelector>> tradeCardSelectors;

    const ChestTemplate* chestTemplate = nullptr;
    Callback<const ChestTemplate&> onTrade;
    std::vector<CardTrades::SpareCard> spareCards;
    std::vector<const CardSetTemplate*> cardSets;  // the open ones that have spare cards
    int currentCardSetIndex = 0;
    CardTrades::Choice choice;
    ScrollItemManager<TradeCardSelector> selectors;
};
