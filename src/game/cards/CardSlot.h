// A place for one card: in an album, a request of the tribe, a list of cards to send. A card that the player lacks lies
// face down and can be had for a wild card.
#pragma once

#include <memory>

#include "game/cards/CardActions.h"
#include "game/cards/CardElement.h"
#include "schema/land_requests.h"

class BackEndServiceCommand;

class CardSlot final : public Component {
    UI_COMPONENT(CardSlot, Component)
public:
    struct Callbacks {
        Callback<const CurrencyTemplate& /*wildCard*/, const CurrencyTemplate& /*card*/> onUnlockedClicked = {};
        Callback<const CardActions::CompletedSets&, CardSlot&, const CurrencyTemplate&> onCardUnlocked = {};
        Callback<const std::string& /*message*/> onCardUnlockFailed = {};
        Action onOpened = {};     // as the large view
        Action onCardsSent = {};  // from the large view, which can send others, too
    };
    void Init(GlobalContext& context) { Init(context, Callbacks()); }
    void Init(GlobalContext& context, Callbacks newCallbacks);

    struct Shown {
        bool canBeDisplayed = false;  // a click shows it large
        bool offersWildCard = false;
        bool alwaysAllowInteraction = false;  // also when the player lacks it
        bool forceShowCard = false;           // face up, even if the player lacks it
    };
    bool SetCard(const CurrencyTemplate& card, Shown shown);  // true: it lies face up
    void ShowCard() { m_Card->ShowCard(); }
    void ShowCopies();
    bool TurnUpIfGiven();  // true: the card lay face down, and the player has got it since
    void ShowNewCardCollectAnimation() { m_Card->ShowNewCardCollectAnimation(); }
    void TurnWildCardButtonOffIfOutOfCurrency();

    CardElement& Card() const { return *m_Card; }
    Object& CardParent() const { return *m_Card->object->Parent(); }

private:
    void ShowWildCardUnlockButton();
    void UnlockCard();
    void AwaitTrade(std::shared_ptr<BackEndServiceCommand> command);
    static void ShowLater(GlobalContext& context, const CurrencyTemplate& card,
                          const CardActions::CompletedSets& completed);
    void OnTradeRefused(TradeInWildCardStatus status);
    void OpenCardDisplayDialog();
    int64_t Copies() const;
    bool HasWildCard() const;

    Ref<CardElement> m_Card;
    Optional<Object> wildCardObject;
    Optional<Image> wildCardImage;
    Optional<CustomButton> unlockButton;

    Ref<GlobalContext> globalContext;
    Callbacks callbacks;
    const CurrencyTemplate* cardCurrencyTemplate = nullptr;  // of the configuration, which is kept
    const CurrencyTemplate* wildCardCurrencyTemplate = nullptr;
    bool isFaceUp = false;
};
