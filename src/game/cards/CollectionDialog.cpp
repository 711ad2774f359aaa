#include "game/cards/CollectionDialog.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/LocalPlayerDataStore.h"
#include "app/LocalisationRepository.h"
#include "config/CardSetTemplate.h"
#include "config/GameConfig.h"
#include "engine/core/Contains.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "game/cards/CardCache.h"
#include "game/cards/CardInfoPopup.h"
#include "game/cards/CardSetPopup.h"
#include "game/cards/CardTrades.h"
#include "game/cards/CardsForChestsPopup.h"
#include "game/cards/ChestDialog.h"
#include "schema/currency_types.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/widgets/displays/CountBadge.h"
#include "ui/widgets/displays/SliderController.h"
#include "ui/widgets/displays/TextBubble.h"
#include "ui/widgets/lists/AutoScroller.h"

UI_TEMPLATE(CardSetUI, cardSetName, lockedText, greenCompletionTick, cardSetButton, progressSliderController,
            cardSetImage, notification)
UI_TEMPLATE(CollectionDialog, notificationObj, waitingIndicator, cardSetParent, cardSetTemplate, autoScroller,
            infoTextBubble)
UI_CALLS(CollectionDialog, OpenInfo, OpenShopPopupWithChestSection, OpenCardsForChestsPopup)

// ---- A set

void CardSetUI::Init(GlobalContext& context, const CardSetTemplate& set, Callback<CardSetUI&> whenClicked) {
    globalContext = &context;
    cardSetTemplate = &set;
    onClick = std::move(whenClicked);
    cardSetButton->SetAction<&CardSetUI::OpenCardSet>(this);
    progressSliderController->Init(context.cardCache->GetCardSetProgress(set.cardSetId),
                                   static_cast<int>(set.currencyTemplateIds.size()));
    RefreshProgress();
}

bool CardSetUI::isLocked() const {
    return !cardSetTemplate->IsUnlocked(globalContext->Config(), globalContext->LandNumber());
}

std::vector<std::string> CardSetUI::NewCards() const {
    return globalContext->localPlayerDataStore
        ->GetNewCardsForCardSet(cardSetTemplate->cardSetId, globalContext->Config().cardSets)
        .value_or(std::vector<std::string>());
}

void CardSetUI::RefreshProgress() {
    const bool locked = isLocked();
    const LocalisationRepository& texts = *globalContext->localisation;
    cardSetButton->SetInteractable(!locked);
    lockedText->object->SetActive(locked);
    progressSliderController->SetSliderValueTextVisible(!locked);
    notification->SetCount(static_cast<int>(NewCards().size()));
    globalContext->uiService->SetSpriteImage(cardSetTemplate->iconSpritesheetName, cardSetTemplate->iconName,
                                             *cardSetImage);
    if (locked) {
        cardSetName->SetText(texts.GetFormattedTranslation("CardSetUI_LevelFormat", cardSetTemplate->unlockLevel));
        return;
    }
    cardSetName->SetText(texts.GetTranslation(cardSetTemplate->cardSetId));
    const bool complete = globalContext->cardCache->IsComplete(*cardSetTemplate);
    greenCompletionTick->SetActive(complete);
    progressSliderController->object->SetActive(!complete);
    progressSliderController->Set(globalContext->cardCache->GetCardSetProgress(cardSetTemplate->cardSetId));
}

void CardSetUI::OpenCardSet() {
    globalContext->rootUI->Open<CardSetPopup>(*cardSetTemplate, NewCards(),
                                              Action::To<&CardSetUI::RefreshProgress>(this));
    globalContext->localPlayerDataStore->ClearNewCardsForCardSet(cardSetTemplate->cardSetId);
    notification->SetCount(0);
    globalContext->analyticsHelper->LogUIEvent("open_album", cardSetTemplate->cardSetId.str());
    onClick(*this);
}

// ---- The album

void CollectionDialog::Init() {
    if (std::exchange(isInitialising, true)) return;
    RefreshTradeNotification();
    StartLastingRoutine(ShowCardSets());
}

Routine CollectionDialog::ShowCardSets() {
    while (!globalContext->cardCache->initialized()) co_await NextFrame{};
    waitingIndicator->SetActive(false);
    for (const CardSetTemplate* set : globalContext->Config().GetSortedCardSets()) {
        CardSetUI* tile = cardSetTemplate.Instantiate(cardSetParent.get());
        tile->Init(*globalContext, *set, Callback<CardSetUI&>::To<&CollectionDialog::OnCardSetClicked>(this));
        cardSets.push_back(tile);
    }
    const auto& owned = globalContext->cardCache->playerCardCurrencies();
    if (std::ranges::none_of(owned, [](const auto& card) { return card.second > 0; })) {
        infoTextBubble->SetTextBubbleActive(true);
    }
}

void CollectionDialog::RefreshCardSetUIs() {
    for (const auto& set : cardSets) set->RefreshProgress();
}
// A traded card may come after its set was closed: wild cards, stars and the sets' progress then change here.
void CollectionDialog::PlayerCurrencyChanged(CurrencyType currencyType) {
    constexpr CurrencyType kOfCards[] = {CurrencyType::WildCard, CurrencyType::Stars, CurrencyType::Cards};
    if (!Contains(kOfCards, currencyType)) return;
    counting.Stop();
    counting = StartLastingRoutine(RefreshOnceCounted());
}
// The card cache takes some frames to count a record that has just come from the server.
Routine CollectionDialog::RefreshOnceCounted() {
    while (!globalContext->cardCache->initialized()) co_await NextFrame{};
    RefreshCardSetUIs();
    RefreshTradeNotification();
}
void CollectionDialog::RefreshTradeNotification() {
    notificationObj->SetCount(CardTrades::TradesOnOffer(*globalContext));
}
void CollectionDialog::OnCardSetClicked(CardSetUI& cardSet) {
    if (auto* cards = globalContext->rootUI->GetPopup<CardSetPopup>()) {  // spare ones may be given away there
        cards->AddCloseAction(Action::To<&CollectionDialog::RefreshTradeNotification>(this));
    }
    autoScroller->SnapToElement(*cardSet.object, false);
}

CardSetUI* CollectionDialog::FirstCardSet(bool locked) const {
    for (const auto& set : cardSets) {
        if (set->isLocked() == locked) return set.get();
    }
    return nullptr;
}

void CollectionDialog::OpenInfo() {
    globalContext->rootUI->Open<CardInfoPopup>();
}

void CollectionDialog::OpenShopPopupWithChestSection() {
    Close();
    if (MainDialog* main = globalContext->rootUI->GetMainDialog()) main->GoToShop(CurrencyType::Cards);
}

void CollectionDialog::OpenCardsForChestsPopup() {
    tradesPopup = globalContext->rootUI->Open<CardsForChestsPopup>(
        CardsForChestsTradeOption::Trade::To<&CollectionDialog::OpenTradedChest>(this),
        Action::To<&CollectionDialog::RefreshTradeNotification>(this));
}

void CollectionDialog::OpenTradedChest(const ChestTemplate& chest) {
    RefreshTradeNotification();
    const Action opened(this, [this] {
        RefreshCardSetUIs();
        RefreshTradeNotification();
        if (tradesPopup) tradesPopup->Refresh();
    });
    ChestDialog::Show(*globalContext, {chest.chestId.str()}, {.isRewardChest = true}, opened);
}

void CollectionDialog::Close() {
    MainDialog* main = globalContext->rootUI->GetMainDialog();
    if (main && !isClosing()) main->RefreshNotifications();
    AnimatedDialog::Close();
}
