#include "shop/page/ChestShopElement.h"

#include <cmath>

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "game/cards/ChestDialog.h"
#include "game/cards/ChestPurchasePopup.h"
#include "model/PlayerCurrencyService.h"
#include "schema/config.h"
#include "schema/config_types.h"
#include "shop/ShopElementExtraRewards.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/effects/Shines.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(ChestShopElement, chestImage, betterFrameOverrider, shine, buyButton, costCurrencyDisplay,
            lockedGraphicChanger, unlockLevelText, tribeLimitText, extraRewards, minShineAnimWait, maxShineAnimWait)

void ChestShopElement::Init(GlobalContext& context, const ChestTemplate& chest, bool locked, Handlers whenDone) {
    globalContext = &context;
    chestTemplate = &chest;
    handlers = std::move(whenDone);
    price = ChestActions::PriceOf(context, chest, handlers.location);
    context.uiService->SetSpriteImage("ChestsAndCardCommon", chest.shopSpriteName, *chestImage);
    betterFrameOverrider->SetUseOverrideSprite(chest.chestType == ChestType::Magic);
    costCurrencyDisplay->InitDependencies(context);
    const bool isInShop = handlers.location != ChestLocation::TribeMarket;
    if (!price.empty()) {
        costCurrencyDisplay->ShowCurrency(price[0],
                                          {.iconPrefix = isInShop ? "inventory_" : "", .showSingleAmount = true});
    }
    const LocalisationRepository& texts = *context.localisation;
    buyButton->SetLabelText(texts.GetTranslation(LocalisationRepository::GetEnum(chest.chestType)));
    buyButton->SetAction<&ChestShopElement::OnBuyButtonPressed>(this);
    const int unlockLevel = context.Config().root->newPlayerConfig->levelThatChestsAndCardsUnlock;
    SetCustomLockedText(texts.GetFormattedTranslation("Standard_UnlockLevel", unlockLevel));
    if (tribeLimitText) tribeLimitText.get()->object->SetActive(false);
    extraRewards->Init(context);
    buyButton->SetInteractable(true);
    SetLocked(locked);
    BeginShineAnimation();
}

void ChestShopElement::SetLocked(bool locked) {
    isLocked = locked;
    lockedGraphicChanger->SetLocked(locked);
}
void ChestShopElement::SetCustomLockedText(const std::string& text) {
    unlockLevelText->SetText(text);
}
void ChestShopElement::SetMarketLimitText(const std::string& text) {
    if (!tribeLimitText) return;
    tribeLimitText.get()->object->SetActive(true);
    tribeLimitText.get()->SetText(text);
}
void ChestShopElement::SetAsLockedDueToMarketLimit() {
    SetLocked(true);
    SetCustomLockedText(globalContext->localisation->GetTranslation("Tribe_Market_OutOfStock"));
    buyButton->SetInteractable(false);
}

// ---- The best one catches the eye

void ChestShopElement::BeginShineAnimation() {
    shining.Stop();
    if (chestTemplate && chestTemplate->chestType == ChestType::Magic && !isLocked && object->IsActiveInTree()) {
        shining = StartRoutine(ShineNowAndThen());
    }
}
// The pauses differ, but use none of the random numbers that decide what players get: a played-back game must not
// depend on an effect.
Routine ChestShopElement::ShineNowAndThen() {
    constexpr float kGoldenRatio = 0.618f;
    for (float part = kGoldenRatio;; part = std::fmod(part + kGoldenRatio, 1.f)) {
        co_await Wait{minShineAnimWait + (maxShineAnimWait - minShineAnimWait) * part};
        shine->PlayOnce();
    }
}

// ---- Buying

void ChestShopElement::OnBuyButtonPressed() {
    if (isLocked) return handlers.onFailedLocked();
    if (!globalContext->playerCurrencyService->HasEnoughCurrency(*globalContext->player->coreInfo, price)) {
        return handlers.onFailedWithNotEnoughCurrency();
    }
    globalContext->rootUI->Open<ChestPurchasePopup>(*chestTemplate, handlers.location,
                                                    Action::To<&ChestShopElement::OpenChest>(this),
                                                    handlers.onFailedWithNotEnoughCurrency);
}

void ChestShopElement::OpenChest() {
    ChestDialog::Show(*globalContext, {chestTemplate->chestId.str()}, {.location = handlers.location},
                      handlers.onBuyChest);
}
