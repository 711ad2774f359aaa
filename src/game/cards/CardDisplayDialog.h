// One card, large. What can be done with it depends on how many copies the player has: send a spare one to a friend, or
// ask for one that is missing.
#pragma once

#include "schema/currency.h"
#include "ui/UIDialog.h"

class CardSlot;
class CustomButton;
class TextBubble;

class CardDisplayDialog final : public GameUIDialog {
    UI_COMPONENT(CardDisplayDialog, GameUIDialog)
public:
    static constexpr const char* kTemplate = "UI/Card/CardDisplayDialog";

    std::string GetDialogID() const override { return "CardDisplayDialog"; }
    void InitDependencies(GlobalContext& context) override;

    void Init(const CurrencyTemplate& card);

private:
    void ShowInfo(const std::string& text);
    void OfferToSend();
    void OfferToAsk();
    void OnTribeRequestClicked();
    void AskTribe();
    void AskOnFacebook();
    void OpenSendCardsPopup();

    Ref<CardSlot> cardSlot;
    Ref<CustomButton> closeButton, sendButton, tribeAskButton, facebookAskButton;
    Ref<TextBubble> sendCardInfoBubble;

    Ref<GlobalContext> globalContext;
    const CurrencyTemplate* currencyTemplate = nullptr;
};
