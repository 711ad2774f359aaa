#include "game/cards/CardsForChestsSelectionPopup.h"

#include "config/CardSetTemplate.h"
#include "config/GameConfig.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "game/cards/CardCache.h"
#include "model/CurrencyHelper.h"
#include "ui/UIService.h"
#include "ui/widgets/controls/ToggleButton.h"
#include "ui/widgets/displays/SliderController.h"

UI_TEMPLATE(TradeCardSelector, card, amountText, plusButton, minusButton)
UI_TEMPLATE(CardsForChestsSelectionPopup, cardSetNameText, prevButton, nextButton, tradeButton, autoSelectToggle,
            chestImage, starAmountController, tradeCardSelectors)

// ---- A card

void TradeCardSelector::Init(GlobalContext& context, const CardTrades::SpareCard& spare, int64_t selected,
                             Changed onChanged) {
    cardCurrencyTemplate = spare.card;
    maxSelectableAmount = spare.copies;
    onChange = std::move(onChanged);
    card->InitDependencies(context);
    card->SetCard(*spare.card);
    card->EnableInteractable(0, {});
    plusButton->SetAction<&TradeCardSelector::OnPlusClicked>(this);
    minusButton->SetAction<&TradeCardSelector::OnMinusClicked>(this);
    SetAmount(selected);
}
void TradeCardSelector::SetAmount(int64_t selected) {
    currentSelectedAmount = selected;
    amountText->SetText(CurrencyHelper::FormatCurrencyAmountLongForm(selected) + "/" +
                        CurrencyHelper::FormatCurrencyAmountLongForm(maxSelectableAmount));
    minusButton->SetInteractable(selected > 0);
    SetPlusButtonInteractive(plusAllowed);
}
void TradeCardSelector::SetPlusButtonInteractive(bool on) {
    plusAllowed = on;
    plusButton->SetInteractable(on && currentSelectedAmount < maxSelectableAmount);
}
void TradeCardSelector::ChangeCardAmount(int step) {
    const int64_t wanted = currentSelectedAmount + step;
    if (wanted < 0 || wanted > maxSelectableAmount) return;
    SetAmount(wanted);
    onChange(*cardCurrencyTemplate, step);
}

// ---- All of them

void CardsForChestsSelectionPopup::Init(const ChestTemplate& chest, Callback<const ChestTemplate&> onTraded) {
    chestTemplate = &chest;
    onTrade = std::move(onTraded);
    selectors = ScrollItemManager<TradeCardSelector>(tradeCardSelectors);
    starAmountController->Init(0, chest.tradeCost->starsRequiredToTrade);
    globalContext->uiService->SetSpriteImage("ChestsAndCardCommon", chest.shopSpriteName, *chestImage);
    prevButton->SetAction<&CardsForChestsSelectionPopup::OnPreviousClicked>(this);
    nextButton->SetAction<&CardsForChestsSelectionPopup::OnNextClicked>(this);
    tradeButton->SetAction<&CardsForChestsSelectionPopup::OnTradeButtonPressed>(this);
    autoSelectToggle->onValueChanged.Add<&CardsForChestsSelectionPopup::ToggleAutoSelectButton>(this);
    spareCards = CardTrades::SpareCards(*globalContext);
    StoreDuplicateCardSets();
    autoSelectToggle->Set(true, false);
    ToggleAutoSelectButton(true);
}

void CardsForChestsSelectionPopup::StoreDuplicateCardSets() {
    const int32_t land = globalContext->LandNumber();
    for (const CardSetTemplate* set : globalContext->Config().GetSortedCardSets()) {
        if (!set->IsUnlocked(globalContext->Config(), land)) break;
        const bool hasSpare = std::ranges::any_of(spareCards, [&](const CardTrades::SpareCard& spare) {
            return globalContext->cardCache->GetCardSetForCard(spare.card->id) == set;
        });
        if (hasSpare) cardSets.push_back(set);
    }
    prevButton->object->SetActive(cardSets.size() > 1);
    nextButton->object->SetActive(cardSets.size() > 1);
}

void CardsForChestsSelectionPopup::ShowCardSet(int step) {
    if (cardSets.empty()) return selectors.HideAll();
    const int count = static_cast<int>(cardSets.size());
    currentCardSetIndex = (currentCardSetIndex + step + count) % count;
    const CardSetTemplate& set = *cardSets[currentCardSetIndex];
    cardSetNameText->SetText(Translate(set.cardSetId));
    std::vector<const CardTrades::SpareCard*> shown;
    for (const auto& id : set.currencyTemplateIds) {
        for (const CardTrades::SpareCard& spare : spareCards) {
            if (spare.card->id == id) shown.push_back(&spare);
        }
    }
    selectors.GetScrollItems(static_cast<int>(shown.size()));
    for (size_t i = 0; i < shown.size(); ++i) {
        selectors.items()[i]->Init(
            *globalContext, *shown[i], choice[shown[i]->card->id.str()],
            TradeCardSelector::Changed::To<&CardsForChestsSelectionPopup::OnCardAmountChanged>(this));
    }
    ShowChoice();
}

void CardsForChestsSelectionPopup::ShowChoice() {
    const int64_t stars = CardTrades::StarsOf(choice, globalContext->Config());
    const bool isEnough = stars >= chestTemplate->tradeCost->starsRequiredToTrade;
    starAmountController->Set(static_cast<int>(stars));
    tradeButton->SetInteractable(isEnough);
    for (const auto& selector : selectors.activeItems()) selector->SetPlusButtonInteractive(!isEnough);
}

void CardsForChestsSelectionPopup::OnCardAmountChanged(const CurrencyTemplate& card, int step) {
    autoSelectToggle->Set(false, false);
    choice[card.id.str()] += step;
    ShowChoice();
}

void CardsForChestsSelectionPopup::ToggleAutoSelectButton(bool on) {
    choice = on ? CardTrades::ChooseAutomatically(spareCards, chestTemplate->tradeCost->starsRequiredToTrade)
                : CardTrades::Choice();
    ShowCardSet(0);
}

void CardsForChestsSelectionPopup::OnTradeButtonPressed() {
    const bool traded = CardTrades::Trade(*globalContext, *chestTemplate, choice);
    const Callback<const ChestTemplate&> open = onTrade;
    const ChestTemplate& chest = *chestTemplate;
    Close();
    if (traded) open(chest);
}
