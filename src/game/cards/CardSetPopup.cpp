#include "game/cards/CardSetPopup.h"

#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "config/CardSetTemplate.h"
#include "config/GameConfig.h"
#include "engine/core/Contains.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/EventKeeper.h"
#include "game/cards/CardActions.h"
#include "game/cards/CardCache.h"
#include "game/cards/CardSetCompleteDialog.h"
#include "game/cards/CardUnlockAnimator.h"
#include "model/CardSetRewards.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "schema/currency_types.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/widgets/displays/SliderController.h"
#include "ui/widgets/displays/TextBubble.h"
#include "ui/widgets/lists/ScrollItemManager.h"

UI_TEMPLATE(WildCardElement, cardImage, amountText, textBubble)
UI_CALLS(WildCardElement, OnClicked)
UI_TEMPLATE(CardSetPopup, cardSlots, wildCards, rewardCurrencyDisplays, progress, completeText, rewardLabelText,
            buttonScreen, cardUnlockAnimator)

// ---- Wild cards

void WildCardElement::Init(GlobalContext& context, const CurrencyTemplate& wildCard) {
    globalContext = &context;
    wildCardCurrencyTemplate = &wildCard;
    textBubble->SetText(context.localisation->GetTranslation(wildCard.id + "_Instruction"));
    context.uiService->SetSpriteImage("Shop", wildCard.iconName, *cardImage);
    Refresh();
}
void WildCardElement::Refresh() {
    amountText->SetText(
        CurrencyHelper::FormatCurrencyAmount(globalContext->playerCurrencyService->GetTotalAvailableCurrencyAmount(
            *globalContext->player->coreInfo, wildCardCurrencyTemplate->id)));
}
void WildCardElement::SetTextBubble(bool on) {
    textBubble->SetTextBubbleActive(on);
}
void WildCardElement::OnClicked() {
    textBubble->ToggleTextBubble();
}

// ---- The page

std::string CardSetPopup::GetTitleText() const {
    return cardSetTemplate ? Translate(cardSetTemplate->cardSetId) : std::string();
}

void CardSetPopup::Init(const CardSetTemplate& set, const std::vector<std::string>& newCards, Action whenCardUnlocked) {
    cardSetTemplate = &set;
    onNewCardUnlocked = std::move(whenCardUnlocked);
    cardUnlockAnimator->Init(*globalContext);
    InitWildCards();
    const int owned = InitCards(newCards);
    progress->Init(owned, static_cast<int>(set.currencyTemplateIds.size()));
    ShowReward(owned == static_cast<int>(set.currencyTemplateIds.size()));
    globalContext->eventKeeper->onChanged.Add({this, [this] { ShowReward(completeText->object->IsActive()); }});
    SetBusy(false);
}

void CardSetPopup::InitWildCards() {
    ShowEach(wildCards, globalContext->Config().GetSortedWildCards(),
             [this](WildCardElement& element, const CurrencyTemplate* kind) { element.Init(*globalContext, *kind); });
}

int CardSetPopup::InitCards(const std::vector<std::string>& newCards) {
    CardSlot::Callbacks trade;
    trade.onUnlockedClicked = decltype(trade.onUnlockedClicked)::To<&CardSetPopup::OnUnlockClicked>(this);
    trade.onCardUnlocked = decltype(trade.onCardUnlocked)::To<&CardSetPopup::OnCardUnlocked>(this);
    trade.onCardUnlockFailed = decltype(trade.onCardUnlockFailed)::To<&CardSetPopup::OnCardUnlockFailed>(this);
    // A wild card's hint would lie across the large card.
    trade.onOpened = {this, [this] {
                          for (const auto& wildCard : wildCards) wildCard->SetTextBubble(false);
                      }};
    trade.onCardsSent = {this, [this] {
                             for (const auto& slot : cardSlots) slot->ShowCopies();
                         }};
    int owned = 0;
    ShowEach(cardSlots, cardSetTemplate->currencyTemplateIds, [&](CardSlot& slot, const protobuf::Str& id) {
        slot.Init(*globalContext, trade);
        const CurrencyTemplate* card = globalContext->Config().GetCurrencyById(id);
        if (!card) return;
        owned += slot.SetCard(*card, {.canBeDisplayed = true, .offersWildCard = true, .alwaysAllowInteraction = true});
        slot.ShowCard();
        if (Contains(newCards, id)) slot.Card().ShowNewCardBanner();
    });
    return owned;
}

void CardSetPopup::ShowReward(bool isComplete) {
    completeText->object->SetActive(isComplete);
    rewardLabelText->object->SetActive(!isComplete);
    const CardSetRewards rewards = CardSetRewards::Of(*cardSetTemplate, *globalContext->player, globalContext->Config(),
                                                      globalContext->serverTime->NowMs());
    ShowCurrencies(
        *globalContext, rewardCurrencyDisplays,
        isComplete ? CurrencyList() : PlayerCurrencyService::CombineCurrencyLists(rewards.usual, rewards.bonus));
}

// Somebody may give the player a missing card: it is then no longer offered for a wild card.
void CardSetPopup::PlayerCurrencyChanged(CurrencyType type) {
    if (type != CurrencyType::Cards) return;
    bool hasNew = false;
    for (const auto& slot : cardSlots) hasNew |= slot->TurnUpIfGiven();
    if (!hasNew) return;
    progress->Set(globalContext->cardCache->GetCardSetProgress(cardSetTemplate->cardSetId));
    ShowReward(globalContext->cardCache->IsComplete(*cardSetTemplate));
    onNewCardUnlocked();
}

void CardSetPopup::SetBusy(bool busy) {
    buttonScreen->SetActive(busy);
    canClose = !busy;
}

// ---- A card for a wild card

void CardSetPopup::OnUnlockClicked(const CurrencyTemplate& wildCard, const CurrencyTemplate& card) {
    SetBusy(true);
    unlocking = &card;
    cardUnlockAnimator->StartAnimation(wildCard, card);
}

void CardSetPopup::OnCardUnlocked(const CardActions::CompletedSets& completed, CardSlot& slot,
                                  const CurrencyTemplate& card) {
    const Action inPlace(
        this, [this, slot = Ref<CardSlot>(&slot), card = &card, completed] { OnCardInPlace(slot, *card, completed); });
    if (unlocking == &card) {
        cardUnlockAnimator->SetCardAndStopAnimation(slot.CardParent(), inPlace);
    } else {
        inPlace();  // another card is being unlocked, or none
    }
    for (const auto& other : cardSlots) other->TurnWildCardButtonOffIfOutOfCurrency();
    for (const auto& wildCard : wildCards) wildCard->Refresh();
}

void CardSetPopup::OnCardInPlace(Ref<CardSlot> slot, const CurrencyTemplate& card,
                                 const CardActions::CompletedSets& completed) {
    if (unlocking == &card) unlocking = nullptr;
    slot->SetCard(card, {.canBeDisplayed = true});
    slot->ShowNewCardCollectAnimation();
    progress->Set(globalContext->cardCache->GetCardSetProgress(cardSetTemplate->cardSetId));
    onNewCardUnlocked();
    SetBusy(unlocking || !completed.sets.empty());
    if (completed.sets.empty()) return;
    ShowReward(globalContext->cardCache->IsComplete(*cardSetTemplate));
    StartRoutine(OpenCardSetCompleteDialog(completed));
}

Routine CardSetPopup::OpenCardSetCompleteDialog(CardActions::CompletedSets completed) {
    co_await Wait{1.5};
    SetBusy(false);
    globalContext->rootUI->Open<CardSetCompleteDialog>(completed, Action());
}

void CardSetPopup::OnCardUnlockFailed(const std::string& message) {
    unlocking = nullptr;
    cardUnlockAnimator->StopUnlockAnimationForFailure();
    globalContext->rootUI->Say(message, {this, [this] { SetBusy(false); }});
}
