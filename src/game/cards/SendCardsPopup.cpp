#include "game/cards/SendCardsPopup.h"

#include "app/EnvironmentSpritesheetService.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "config/CardSetTemplate.h"
#include "config/GameConfig.h"
#include "engine/core/Contains.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Widgets.h"
#include "game/cards/CardCache.h"
#include "game/cards/CardElement.h"
#include "game/cards/CardGifts.h"
#include "social/base/FriendLists.h"
#include "ui/RootUI.h"

UI_TEMPLATE(SendCardElement, card, copiesText, selectedImage)
UI_CALLS(SendCardElement, OnClicked)
UI_TEMPLATE(ChosenCard, card)
UI_TEMPLATE(SendCardsPopup, cardSectionContainer, friendSelectionContainer, cardSelectionParent, cardTemplate,
            chosenCards, sendButton, friendList, friendSearchField, selectCardsText)

// ---- A card

void SendCardElement::Init(GlobalContext& context, const CurrencyTemplate& shown, bool isSelected,
                           CanSelect onPressed) {
    cardTemplate = &shown;
    pressed = std::move(onPressed);
    card->InitDependencies(context);
    card->SetCard(shown);
    card->EnableInteractable(0, {});
    copiesText->SetText("x" + std::to_string(context.cardCache->GetCopies(shown.id)));
    SetSelected(isSelected);
}
void SendCardElement::SetSelected(bool isSelected) {
    selected = isSelected;
    selectedImage->SetActive(isSelected);
}
void SendCardElement::OnClicked() {
    pressed(*this);
}

void ChosenCard::Init(GlobalContext& context, const CurrencyTemplate* chosen) {
    if (chosen == shown && chosen) return;  // it is there already
    shown = chosen;
    card->object->SetActive(chosen != nullptr);
    if (!chosen) return;
    card->InitDependencies(context);
    card->SetCard(*chosen);
    card->EnableInteractable(0, {});
}

// ---- The choice

void SendCardsPopup::Init(const std::string& preSelectedCard, const std::string& preSelectedPlayerId) {
    maxSelectableCards = static_cast<size_t>(CardGifts::MostToday(*globalContext));
    if (maxSelectableCards > 0) cards = CardGifts::SendableCards(*globalContext, preSelectedCard);
    const int most = static_cast<int>(maxSelectableCards);
    selectCardsText->SetText(maxSelectableCards == 0
                                 ? Translate("SocialGift_SendCardCooldownInfo",
                                             ServerTimeExtensions::HoursLeftOfToday(*globalContext->serverTime))
                             : cards.empty() ? Translate("SocialGift_NoSendableCards")
                                             : FormatText(globalContext->localisation->GetQuantityDependentTranslation(
                                                              "SendGift_SelectCardsMessage", most),
                                                          {most}));
    places = ScrollItemManager<ChosenCard>(chosenCards);
    places.GetScrollItems(most);
    const bool isChosen = !cards.empty() && cards[0]->id == preSelectedCard;
    if (isChosen) selectedCardIds.push_back(preSelectedCard);
    for (const CurrencyTemplate* card : cards) {
        const CardSetTemplate* set = globalContext->cardCache->GetCardSetForCard(card->id);
        if (set) {
            globalContext->landSpritesheetService->LoadCardSetSpritesheet(set->spriteSheetName.str(),
                                                                          globalContext->Config());
        }
    }
    constexpr int kCardsAtOnce = 4;
    adder.reset(new DelayedListElementAdder<SendCardElement>(
        cardTemplate, *cardSelectionParent, static_cast<int>(cards.size()), *globalContext->coroutineRepository,
        Callback<SendCardElement&>::To<&SendCardsPopup::OnCardAdded>(this), kCardsAtOnce, false));
    // Few cards are centred, and many begin at the left.
    cardSelectionParent->Parent()->Get<ScrollView>()->SetNormalizedPosition({});
    sendButton->SetAction<&SendCardsPopup::Send>(this);
    friendSelectionContainer->SetActive(false);
    friendList->InitDependencies(*globalContext);
    friendList->currentlySelectedChanged.Add<&SendCardsPopup::ShowChosen>(this);
    if (!preSelectedPlayerId.empty()) friendList->SelectPlayerId(preSelectedPlayerId);
    friendSearchField->onChanged.Add(
        {friendList.get(), [list = friendList](const std::string& name) { list->ApplyFilter(name); }});
    ShowChosen();
}

void SendCardsPopup::OnCardAdded(SendCardElement& element) {
    const CurrencyTemplate& card = *cards[adder->listElements().size() - 1];
    const bool isSelected = Contains(selectedCardIds, card.id);
    element.Init(*globalContext, card, isSelected,
                 SendCardElement::CanSelect::To<&SendCardsPopup::OnCardPressed>(this));
}

// If only one card may be sent, another choice takes its place.
void SendCardsPopup::OnCardPressed(SendCardElement& element) {
    const std::string id = element.Card().id.str();
    if (std::erase(selectedCardIds, id) == 0) {
        if (maxSelectableCards == 1) selectedCardIds.clear();
        if (selectedCardIds.size() < maxSelectableCards) selectedCardIds.push_back(id);
    }
    for (const auto& shown : adder->listElements()) shown->SetSelected(Contains(selectedCardIds, shown->Card().id));
    ShowChosen();
}

void SendCardsPopup::ShowChosen() {
    for (size_t i = 0; i < places.activeItems().size(); ++i) {
        const bool isTaken = i < selectedCardIds.size();
        places.items()[i]->Init(*globalContext,
                                isTaken ? globalContext->Config().GetCurrencyById(selectedCardIds[i]) : nullptr);
    }
    sendButton->SetInteractable(!selectedCardIds.empty() && (!haveSelectedCards || friendList->NumSelected() > 0));
}

// ---- To whom

void SendCardsPopup::Send() {
    if (selectedCardIds.empty()) return;
    if (!haveSelectedCards) {
        haveSelectedCards = true;
        cardSectionContainer->SetActive(false);
        friendSelectionContainer->SetActive(true);
        friendList->ShowFriends();
        return ShowChosen();
    }
    const std::vector<std::string> friends = friendList->GetSelectedPlayerIds();
    if (friends.empty()) return;
    sendButton->SetInteractable(false);
    if (CardGifts::Send(*globalContext, friends[0], selectedCardIds)) {
        globalContext->rootUI->Say(Translate("SendGift_SuccessMessage_Card"), Action::To<&SendCardsPopup::Close>(this));
    } else {
        Close();  // the cards to send are gone, as by a trade
    }
}
