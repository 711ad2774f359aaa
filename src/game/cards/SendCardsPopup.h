// Spare cards go to a friend: first which, then to whom.
#pragma once

#include <memory>

#include "engine/core/Fresh.h"
#include "schema/currency.h"
#include "ui/UIPopup.h"
#include "ui/widgets/lists/DelayedListElementAdder.h"
#include "ui/widgets/lists/ScrollItemManager.h"

class CardElement;
class SelectableFriendList;
class TextInput;

class SendCardElement final : public Component {
    UI_COMPONENT(SendCardElement, Component)
public:
    using CanSelect = Callback<SendCardElement&>;  // pressed: whoever hears it says whether it is chosen now
    void Init(GlobalContext& context, const CurrencyTemplate& card, bool isSelected, CanSelect onPressed);
    void SetSelected(bool isSelected);
    bool IsSelected() const { return selected; }
    const CurrencyTemplate& Card() const { return *cardTemplate; }

private:
    void OnClicked();

    Ref<CardElement> card;
    Ref<Text> copiesText;
    Ref<Object> selectedImage;

    const CurrencyTemplate* cardTemplate = nullptr;
    CanSelect pressed;
    bool selected = false;
};

class ChosenCard final : public Component {  // the place of one chosen card
    UI_COMPONENT(ChosenCard, Component)
public:
    void Init(GlobalContext& context, const CurrencyTemplate* chosen);  // null: none yet

private:
    Ref<CardElement> card;
    const CurrencyTemplate* shown = nullptr;
};

class SendCardsPopup final : public UIPopup {
    UI_COMPONENT(SendCardsPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Card/SendCardsPopup";

    void Init(const std::string& preSelectedCard = {}, const std::string& preSelectedPlayerId = {});

private:
    void OnCardAdded(SendCardElement& element);
    void OnCardPressed(SendCardElement& element);
    void ShowChosen();
    void Send();

    Ref<Object> cardSectionContainer, friendSelectionContainer, cardSelectionParent;
    Template<SendCardElement> cardTemplate;
    std::vector<Ref<ChosenCard>> chosenCards;
    Ref<CustomButton> sendButton;
    Ref<SelectableFriendList> friendList;
    Ref<TextInput> friendSearchField;
    Ref<Text> selectCardsText;

    Fresh<std::unique_ptr<DelayedListElementAdder<SendCardElement>>> adder;
    ScrollItemManager<ChosenCard> places;
    std::vector<const CurrencyTemplate*> cards;
    std::vector<std::string> selectedCardIds;  // in the order in which they were chosen
    size_t maxSelectableCards = 0;
    bool haveSelectedCards = false;
};
