// One card, large. What can be done with it depends on how many copies the player has: send a spare one to a friend, or
// ask for one that is missing.
#pragma once

#include "schema/currency.h"
#include "ui/UIDialog.h"

class CardSlot;
class CustomButton;
class TextBubble;

class CardDisplayDialog final : public AnimatedDialog {
    UI_COMPONENT(CardDisplayDialog, AnimatedDialog)
public:
    static constexpr const char* kTemplate = "UI/Card/CardDisplayDialog";

    void Init(const CurrencyTemplate& card, Action whenSent = {});

private:
    void ShowInfo(const std::string& text);
    void OfferToSend();
    void OnTribeRequestClicked();
    void AskTribe();
    void AskOnFacebook();
    void OpenSendCardsPopup();

    Ref<CardSlot> cardSlot;
    Ref<CustomButton> sendButton, tribeAskButton, facebookAskButton;
    Ref<TextBubble> sendCardInfoBubble, tribeInfoBubble;  // each points at its button

    const CurrencyTemplate* currencyTemplate = nullptr;
    Action onSent;
};
