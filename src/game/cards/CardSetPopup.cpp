#include "game/cards/CardSetPopup.h"

#include "app/LocalisationRepository.h"
#include "config/CardSetTemplate.h"
#include "config/GameConfig.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "game/cards/CardCache.h"
#include "game/cards/CardRules.h"
#include "game/cards/CardSetCompleteDialog.h"
#include "game/cards/CardUnlockAnimator.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/widgets/displays/SliderController.h"
#include "ui/widgets/displays/TextBubble.h"

UI_TEMPLATE(WildCardElement, cardImage, wildCardButton, amountText, textBubble)
UI_TEMPLATE(CardSetPopup, cardSlots, wildCards, rewardCurrencyDisplays, progress, completeText, rewardLabelText,
            buttonScreen, cardUnlockAnimator, openCardSetCompleteDelay)

// ---- Wild cards

void WildCardElement::Init(GlobalContext& context, const CurrencyTemplate& wildCard,
                           Callback<WildCardElement&> whenClicked) {
    globalContext = &context;
    wildCardCurrencyTemplate = &wildCard;
    onClick = std::move(whenClicked);
    textBubble->SetText(context.localisation->GetTranslation(wildCard.id.str() + "_Instruction"));
    context.uiService->SetSpriteImage("Shop", wildCard.iconName.str(), *cardImage);
    wildCardButton->SetAction<&WildCardElement::OnClicked>(this);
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
    onClick(*this);
}

// ---- The page

std::string CardSetPopup::GetTitleText() const {
    return cardSetTemplate ? Translate(cardSetTemplate->cardSetId.str()) : std::string();
}

void CardSetPopup::Init(const CardSetTemplate& set, const std::vector<std::string>& newCards, Callbacks newCallbacks) {
    cardSetTemplate = &set;
    callbacks = std::move(newCallbacks);
    cardUnlockAnimator->Init(*globalContext);
    InitWildCards();
    const int owned = InitCards(newCards);
    progress->Init(owned, static_cast<int>(set.currencyTemplateIds.size()));
    ShowReward(owned == static_cast<int>(set.currencyTemplateIds.size()));
    SetBusy(false);
}

void CardSetPopup::InitWildCards() {
    const auto& kinds = globalContext->Config().GetSortedWildCards();
    ScrollItemManager<WildCardElement>(wildCards).GetScrollItems(static_cast<int>(kinds.size()));
    const Callback<WildCardElement&> closeOthers(this, [this](WildCardElement& clicked) {
        for (const auto& other : wildCards) {
            if (other.get() != &clicked) other->SetTextBubble(false);
        }
    });
    for (size_t i = 0; i < kinds.size(); ++i) wildCards[i]->Init(*globalContext, *kinds[i], closeOthers);
}

int CardSetPopup::InitCards(const std::vector<std::string>& newCards) {
    const auto& ids = cardSetTemplate->currencyTemplateIds;
    ScrollItemManager<CardSlot>(cardSlots).GetScrollItems(static_cast<int>(ids.size()));
    int owned = 0;
    for (size_t i = 0; i < ids.size(); ++i) {
        CardSlot& slot = *cardSlots[i];
        CardSlot::Callbacks trade;
        trade.onUnlockedClicked = decltype(trade.onUnlockedClicked)::To<&CardSetPopup::OnUnlockClicked>(this);
        trade.onCardUnlocked = decltype(trade.onCardUnlocked)::To<&CardSetPopup::OnCardUnlocked>(this);
        trade.onCardUnlockFailed = decltype(trade.onCardUnlockFailed)::To<&CardSetPopup::OnCardUnlockFailed>(this);
        slot.Init(*globalContext, trade);
        const CurrencyTemplate* card = globalContext->Config().GetCurrencyById(ids[i]);
        if (!card) continue;
        if (slot.SetCard(*card, {.canBeDisplayed = true, .offersWildCard = true, .alwaysAllowInteraction = true})) {
            ++owned;
        }
        slot.ShowCard();
        if (std::find(newCards.begin(), newCards.end(), ids[i].str()) != newCards.end())
            slot.Card().ShowNewCardBanner();
    }
    return owned;
}

void CardSetPopup::ShowReward(bool isComplete) {
    completeText->object->SetActive(isComplete);
    rewardLabelText->object->SetActive(!isComplete);
    const CurrencyList rewards =
        isComplete ? CurrencyList() : CardRules::RewardsOf(*cardSetTemplate, globalContext->Config());
    ScrollItemManager<CurrencyDisplay>(rewardCurrencyDisplays).GetScrollItems(static_cast<int>(rewards.size()));
    for (size_t i = 0; i < rewards.size(); ++i) {
        rewardCurrencyDisplays[i]->InitDependencies(*globalContext);
        rewardCurrencyDisplays[i]->ShowCurrency(rewards[i], {.showSingleAmount = true, .showAnimation = true});
    }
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

void CardSetPopup::OnCardUnlocked(const CardRules::CompletedSets& completed, CardSlot& slot,
                                  const CurrencyTemplate& card) {
    const Action inPlace(
        this, [this, slot = Ref<CardSlot>(&slot), card = &card, completed] { OnCardInPlace(slot, *card, completed); });
    if (unlocking == &card) {
        cardUnlockAnimator->SetCardAndStopAnimation(slot.CardParent(), inPlace);
    } else {
        inPlace();  // nobody waited for it any more
    }
    for (const auto& other : cardSlots) other->TurnWildCardButtonOffIfOutOfCurrency();
    for (const auto& wildCard : wildCards) wildCard->Refresh();
}

void CardSetPopup::OnCardInPlace(Ref<CardSlot> slot, const CurrencyTemplate& card,
                                 const CardRules::CompletedSets& completed) {
    if (unlocking == &card) unlocking = nullptr;
    slot->SetCard(card, {.canBeDisplayed = true});
    slot->ShowNewCardCollectAnimation();
    progress->Set(globalContext->cardCache->GetCardSetProgress(cardSetTemplate->cardSetId));
    callbacks.onNewCardUnlocked();
    SetBusy(unlocking || !completed.sets.empty());
    if (completed.sets.empty()) return;
    ShowReward(globalContext->cardCache->IsComplete(*cardSetTemplate));
    StartRoutine(OpenCardSetCompleteDialog(completed));
}

Routine CardSetPopup::OpenCardSetCompleteDialog(CardRules::CompletedSets completed) {
    co_await Wait{openCardSetCompleteDelay};
    SetBusy(false);
    globalContext->rootUI->Open<CardSetCompleteDialog>(completed, Action());
    callbacks.onCardSetCompleted();
}

void CardSetPopup::OnCardUnlockFailed(const std::string& message) {
    unlocking = nullptr;
    cardUnlockAnimator->StopUnlockAnimationForFailure();
    globalContext->rootUI->Say(message, {this, [this] { SetBusy(false); }});
}
