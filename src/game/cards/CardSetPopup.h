// A page of the album: the cards of one set, those that are missing with what they can be had for, and what the whole
// set brings.
//
//     rootUI->Open<CardSetPopup>(*set, newCards, whenCardUnlocked);
#pragma once

#include "game/cards/CardSlot.h"
#include "schema/forward/chests.h"
#include "ui/RootUI.h"
#include "ui/UIPopup.h"

class CardUnlockAnimator;
class CurrencyDisplay;
class SliderController;
class TextBubble;

// One kind of wild card and how many the player has. A click tells what it is for.
class WildCardElement final : public Component {
    UI_COMPONENT(WildCardElement, Component)
public:
    void Init(GlobalContext& context, const CurrencyTemplate& wildCard);
    void Refresh();
    void SetTextBubble(bool on);

private:
    void OnClicked();

    Ref<Image> cardImage;
    Ref<Text> amountText;
    Ref<TextBubble> textBubble;

    Ref<GlobalContext> globalContext;
    const CurrencyTemplate* wildCardCurrencyTemplate = nullptr;
};

class CardSetPopup final : public UIPopup, public ICurrencyChangeListener {
    UI_COMPONENT(CardSetPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Card/CardSetPopup";

    void Init(const CardSetTemplate& set, const std::vector<std::string>& newCards, Action whenCardUnlocked);

    bool CanBeClosed() const override { return canClose; }
    void PlayerCurrencyChanged(CurrencyType type) override;
    std::string GetTitleText() const override;

private:
    int InitCards(const std::vector<std::string>& newCards);
    void InitWildCards();
    void ShowReward(bool isComplete);
    void SetBusy(bool busy);

    void OnUnlockClicked(const CurrencyTemplate& wildCard, const CurrencyTemplate& card);
    void OnCardUnlocked(const CardActions::CompletedSets& completed, CardSlot& slot, const CurrencyTemplate& card);
    void OnCardInPlace(Ref<CardSlot> slot, const CurrencyTemplate& card, const CardActions::CompletedSets& completed);
    void OnCardUnlockFailed(const std::string& message);
    Routine OpenCardSetCompleteDialog(CardActions::CompletedSets completed);

    std::vector<Ref<CardSlot>> cardSlots;
    std::vector<Ref<WildCardElement>> wildCards;
    std::vector<Ref<CurrencyDisplay>> rewardCurrencyDisplays;
    Ref<SliderController> progress;
    Ref<Text> completeText, rewardLabelText;
    Ref<Object> buttonScreen;  // keeps touches away while a card is on its way
    Ref<CardUnlockAnimator> cardUnlockAnimator;

    const CardSetTemplate* cardSetTemplate = nullptr;
    const CurrencyTemplate* unlocking = nullptr;  // the card that the animation shows
    Action onNewCardUnlocked;
    bool canClose = true;
};
