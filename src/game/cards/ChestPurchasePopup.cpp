#include "game/cards/ChestPurchasePopup.h"

#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/EventKeeper.h"
#include "game/cards/CardTrades.h"
#include "game/cards/ChestActions.h"
#include "model/ChestCards.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/widgets/lists/ScrollItemManager.h"

UI_TEMPLATE(ChestPurchasePopup, buyButton, costCurrencyDisplay, chestImage, cardAmountText, bonusAmountText,
            unknownCards, cardStarImage)

std::string ChestPurchasePopup::GetTitleText() const {
    return chestTemplate ? Translate(LocalisationRepository::GetEnum(chestTemplate->chestType)) : std::string();
}

void ChestPurchasePopup::ShowChest(const ChestTemplate& chest) {
    chestTemplate = &chest;
    globalContext->uiService->SetSpriteImage("ChestsAndCardCommon", chest.shopSpriteName, *chestImage);
    ShowCardAmount();
    globalContext->eventKeeper->onChanged.Add<&ChestPurchasePopup::ShowCardAmount>(this);
    ShowEach(unknownCards, chest.highChanceCardsToShow, [](UnknownCard& card, int stars) { card.Init(stars); });
    costCurrencyDisplay->InitDependencies(*globalContext);
    buyButton->SetAction<&ChestPurchasePopup::OnPurchaseButtonPressed>(this);
}

void ChestPurchasePopup::ShowCardAmount() {
    const int usual = ChestActions::CardsIn(*chestTemplate);
    const int bonus =
        CardsWithEvents(usual, *globalContext->player, globalContext->Config(), globalContext->serverTime->NowMs()) -
        usual;
    cardAmountText->SetText("x" + CurrencyHelper::FormatCurrencyAmount(usual));
    bonusAmountText->object->SetActive(bonus > 0);
    bonusAmountText->SetText("+" + CurrencyHelper::FormatCurrencyAmount(bonus));
}

void ChestPurchasePopup::Init(const ChestTemplate& chest, ChestLocation location, Action onBuy,
                              Action onFailedWithNotEnoughCurrency) {
    ShowChest(chest);
    whenBought = std::move(onBuy);
    whenTooDear = std::move(onFailedWithNotEnoughCurrency);
    price = ChestActions::PriceOf(*globalContext, chest, location);
    cardStarImage->SetActive(false);
    if (!price.empty()) costCurrencyDisplay->ShowCurrency(price[0], {.showSingleAmount = true});
}

void ChestPurchasePopup::Init(const ChestTemplate& chest, Action onTrade) {
    ShowChest(chest);
    whenBought = std::move(onTrade);
    cardStarImage->SetActive(true);
    costCurrencyDisplay->Icon().SetActive(false);
    costCurrencyDisplay->ShowCurrencyValue(chest.tradeCost->starsRequiredToTrade);
    buyButton->SetInteractable(CardTrades::IsTradable(*globalContext, chest));
}

void ChestPurchasePopup::OnPurchaseButtonPressed() {
    const bool canPay =
        globalContext->playerCurrencyService->HasEnoughCurrency(*globalContext->player->coreInfo, price);
    const Action next = canPay ? whenBought : whenTooDear;
    Close();
    next();
}
