#include "game/cards/CardsForChestsPopup.h"

#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "app/TimeFormatHelper.h"
#include "config/GameConfig.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "game/cards/CardCache.h"
#include "game/cards/CardTrades.h"
#include "game/cards/CardsForChestsSelectionPopup.h"
#include "game/cards/ChestPurchasePopup.h"
#include "model/PlayerCurrencyService.h"
#include "schema/currency_types.h"
#include "shop/NoGemsPopup.h"
#include "ui/UIService.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/widgets/lists/ScrollItemManager.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(CardsForChestsTradeOption, chestImage, nameText, unlockText, timeText, starsText, timeObject, skipButton,
            tradeButton, infoButton, skipCurrencyDisplay, lockedGraphicChanger)
UI_TEMPLATE(CardsForChestsPopup, starAmountText, descText, descriptionFormatter, tradeOptions)

// ---- A chest

void CardsForChestsTradeOption::Init(GlobalContext& context, const ChestTemplate& chest, Trade onTradePressed,
                                     Action onSkipped) {
    globalContext = &context;
    chestTemplate = &chest;
    onTrade = std::move(onTradePressed);
    onSkip = std::move(onSkipped);
    const LocalisationRepository& texts = *context.localisation;
    context.uiService->SetSpriteImage("ChestsAndCardCommon", chest.shopSpriteName, *chestImage);
    nameText->SetText(texts.GetTranslation(LocalisationRepository::GetEnum(chest.chestType)));
    unlockText->SetText(texts.GetFormattedTranslation("Standard_UnlockLevel", chest.tradeCost->levelRequired));
    starsText->SetText(std::to_string(chest.tradeCost->starsRequiredToTrade));
    infoButton->SetAction<&CardsForChestsTradeOption::ShowInfo>(this);
    skipButton->SetAction<&CardsForChestsTradeOption::OnSkipButtonPressed>(this);
    tradeButton->SetAction<&CardsForChestsTradeOption::OnTradeClicked>(this);
    skipCurrencyDisplay->InitDependencies(context);
    const CurrencyList& price = chest.tradeCost->costToRemoveCooldown;
    if (!price.empty()) skipCurrencyDisplay->ShowCurrency(price[0], {.showSingleAmount = true});
    RefreshButtons();
}

void CardsForChestsTradeOption::ShowWaiting(bool waits) {
    countTimer = waits;
    timeObject->SetActive(waits);
    skipButton->object->SetActive(waits);
    tradeButton->object->SetActive(!waits);
}

void CardsForChestsTradeOption::RefreshButtons() {
    const bool locked = globalContext->LandNumber() < chestTemplate->tradeCost->levelRequired;
    const bool hasEnoughExtraCards = CardTrades::HasEnoughStars(*globalContext, *chestTemplate);
    const bool isEarly = globalContext->serverTime->NowMs() < CardTrades::TradableTime(*globalContext, *chestTemplate);
    lockedGraphicChanger->SetLocked(locked);
    infoButton->SetInteractable(!locked);
    ShowWaiting(!locked && hasEnoughExtraCards && isEarly);
    tradeButton->SetInteractable(!locked && hasEnoughExtraCards);
}

void CardsForChestsTradeOption::OnLateFrame(float) {
    if (!countTimer) return;
    const int64_t end = CardTrades::TradableTime(*globalContext, *chestTemplate);
    if (end <= globalContext->serverTime->NowMs()) return RefreshButtons();
    timeText->SetText(
        TimeFormatHelper::FormatRemainingTime(end, *globalContext->serverTime, *globalContext->localisation, 2));
}

void CardsForChestsTradeOption::OnSkipButtonPressed() {
    if (!CardTrades::SkipCooldown(*globalContext, *chestTemplate)) return NoGemsPopup::Offer(*globalContext, {});
    RefreshButtons();
    onSkip();
}

void CardsForChestsTradeOption::ShowInfo() {
    globalContext->rootUI->OpenAbove<ChestPurchasePopup>(*chestTemplate,
                                                         Action::To<&CardsForChestsTradeOption::OnTradeClicked>(this));
}

// ---- All of them

void CardsForChestsPopup::Init(CardsForChestsTradeOption::Trade onTraded, Action onCooldownSkipped) {
    onTrade = std::move(onTraded);
    descText->SetText(descriptionFormatter.GetFormattedString(Translate("CardsForChestsPopup_Desc")));
    std::vector<const ChestTemplate*> chests = globalContext->Config().GetSortedChestTemplates();
    std::erase_if(chests, [](const ChestTemplate* chest) { return !chest->tradeCost; });
    ShowEach(tradeOptions, chests, [&](CardsForChestsTradeOption& option, const ChestTemplate* chest) {
        option.Init(*globalContext, *chest,
                    CardsForChestsTradeOption::Trade::To<&CardsForChestsPopup::OnTradeButtonPressed>(this),
                    onCooldownSkipped);
    });
    Refresh();
}

void CardsForChestsPopup::Refresh() {
    starAmountText->SetText(
        Translate("CardsForChestsPopup_CardStarAmount", globalContext->cardCache->duplicateCardStars()));
    for (const auto& option : tradeOptions) option->RefreshButtons();
}
void CardsForChestsPopup::PlayerCurrencyChanged(CurrencyType currencyType) {
    if (currencyType == CurrencyType::Standard || currencyType == CurrencyType::Cards) Refresh();
}

void CardsForChestsPopup::OnTradeButtonPressed(const ChestTemplate& chest) {
    globalContext->rootUI->OpenAbove<CardsForChestsSelectionPopup>(
        chest, CardsForChestsTradeOption::Trade::To<&CardsForChestsPopup::OnTraded>(this));
}
void CardsForChestsPopup::OnTraded(const ChestTemplate& chest) {
    Refresh();
    onTrade(chest);
}
