#include "game/cards/CardSlot.h"

#include "app/GlobalContext.h"
#include "app/LocalPlayerDataStore.h"
#include "app/LocalisationRepository.h"
#include "config/WildCards.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "game/cards/CardActions.h"
#include "game/cards/CardCache.h"
#include "game/cards/CardDisplayDialog.h"
#include "game/cards/CardSetCompleteDialog.h"
#include "net/AskServer.h"
#include "schema/request_types.h"
#include "ui/DialogQueue.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"

UI_TEMPLATE(CardSlot, m_Card, wildCardObject, wildCardImage, unlockButton)

void CardSlot::Init(GlobalContext& context, Callbacks newCallbacks) {
    globalContext = &context;
    callbacks = std::move(newCallbacks);
    m_Card->InitDependencies(context);
    if (wildCardObject) wildCardObject.get()->SetActive(false);
}

bool CardSlot::SetCard(const CurrencyTemplate& card, Shown shown) {
    cardCurrencyTemplate = &card;
    wildCardCurrencyTemplate = nullptr;
    if (wildCardObject) wildCardObject.get()->SetActive(false);
    const int64_t copies = Copies();
    isFaceUp = copies > 0 || shown.forceShowCard;
    const bool opens = shown.canBeDisplayed && (isFaceUp || shown.alwaysAllowInteraction);
    m_Card->EnableInteractable(copies, opens ? Action::To<&CardSlot::OpenCardDisplayDialog>(this) : Action());
    if (isFaceUp) {
        m_Card->SetCard(card);
    } else {
        m_Card->SetUnknownCard(static_cast<int>(card.rarity));
        if (shown.offersWildCard) ShowWildCardUnlockButton();
    }
    return isFaceUp;
}

void CardSlot::OpenCardDisplayDialog() {
    callbacks.onOpened();
    globalContext->rootUI->Open<CardDisplayDialog>(*cardCurrencyTemplate, callbacks.onCardsSent);
}
void CardSlot::ShowCopies() {
    if (!cardCurrencyTemplate) return;  // the configuration does not know it
    m_Card->EnableInteractable(Copies(), Action::To<&CardSlot::OpenCardDisplayDialog>(this));
}
bool CardSlot::TurnUpIfGiven() {
    if (isFaceUp || !cardCurrencyTemplate || Copies() < 1) return false;
    SetCard(*cardCurrencyTemplate, {.canBeDisplayed = true});
    m_Card->ShowNewCardBanner();
    return true;
}
int64_t CardSlot::Copies() const {
    PlayerCoreTO& core = *globalContext->player->coreInfo;
    return globalContext->playerCurrencyService->GetCurrency(core.lessUsedCurrencies, cardCurrencyTemplate->id)->amount;
}

// ---- For a wild card

bool CardSlot::HasWildCard() const {
    return globalContext->playerCurrencyService->HasEnoughCurrency(*globalContext->player->coreInfo,
                                                                   wildCardCurrencyTemplate->id, 1);
}

void CardSlot::ShowWildCardUnlockButton() {
    auto& trades = globalContext->cardCache->wildCardTrades;
    const auto trade = trades.find(cardCurrencyTemplate->id.str());
    if (trade != trades.end()) trade->second.slot = this;
    wildCardCurrencyTemplate = WildCardFor(*cardCurrencyTemplate, globalContext->Config());
    if (!wildCardObject || !wildCardCurrencyTemplate || !HasWildCard()) return;
    globalContext->uiService->SetSpriteImage("ChestsAndCardCommon", wildCardCurrencyTemplate->iconName,
                                             *wildCardImage.get());
    unlockButton.get()->SetInteractable(true);
    unlockButton.get()->SetAction<&CardSlot::UnlockCard>(this);
    wildCardObject.get()->SetActive(true);
}

void CardSlot::TurnWildCardButtonOffIfOutOfCurrency() {
    if (wildCardObject && wildCardCurrencyTemplate && !HasWildCard()) wildCardObject.get()->SetActive(false);
}

// A second press before the answer waits for the same answer: another request would spend a wild card on a copy.
void CardSlot::UnlockCard() {
    unlockButton.get()->SetInteractable(false);
    callbacks.onUnlockedClicked(*wildCardCurrencyTemplate, *cardCurrencyTemplate);
    CardCache::WildCardTrade& trade = globalContext->cardCache->wildCardTrades[cardCurrencyTemplate->id.str()];
    trade.slot = this;
    const std::shared_ptr<BackEndServiceCommand> asked = trade.command.lock();
    if (asked && !asked->IsOver()) return AwaitTrade(asked);
    const auto answered = [context = globalContext.get(), card = cardCurrencyTemplate](
                              const RespTradeInWildCard& response, const CardActions::CompletedSets& completed) {
        const Ref<CardSlot> slot = context->cardCache->wildCardTrades[card->id.str()].slot;
        if (response.status != TradeInWildCardStatus::NoError) {
            if (slot) slot->OnTradeRefused(response.status);
        } else if (slot) {
            slot->callbacks.onCardUnlocked(completed, *slot, *card);
        } else {
            ShowLater(*context, *card, completed);
        }
    };
    const auto command = CardActions::TradeWildCard(*globalContext, *wildCardCurrencyTemplate, *cardCurrencyTemplate,
                                                    {globalContext.get(), answered});
    trade.command = command;
    AwaitTrade(command);
}
void CardSlot::AwaitTrade(std::shared_ptr<BackEndServiceCommand> command) {
    const Action unanswered(this, [this] {
        unlockButton.get()->SetInteractable(true);
        callbacks.onCardUnlockFailed(globalContext->localisation->GetTranslation("Disconnected_Message"));
    });
    globalContext->StartRoutine(TellWithoutAnswer(globalContext, std::move(command), unanswered));
}

// The player has left the set: there the card is marked as new, and what a full set brings is shown wherever they are.
void CardSlot::ShowLater(GlobalContext& context, const CurrencyTemplate& card,
                         const CardActions::CompletedSets& completed) {
    context.localPlayerDataStore->RecordNewCard(context.cardCache->GetCardSetIdForCard(card.id), card.id);
    if (completed.sets.empty()) return;
    const auto open = [&context, completed](const Action& whenOver) {
        context.rootUI->Open<CardSetCompleteDialog>(completed, whenOver);
    };
    context.dialogQueue->AddPopupToQueue({&context, open});
}

void CardSlot::OnTradeRefused(TradeInWildCardStatus status) {
    unlockButton.get()->SetInteractable(true);
    const char* message =
        status == TradeInWildCardStatus::CurrenciesOutOfSync ? "WildCard_CurrenciesOutOfSync" : "WildCard_InvalidCard";
    callbacks.onCardUnlockFailed(globalContext->localisation->GetTranslation(message));
}
