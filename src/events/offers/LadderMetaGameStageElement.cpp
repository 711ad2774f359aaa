#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/offers/LadderMetaGameDialog.h"
#include "events/screens/PrizeRow.h"
#include "model/PlayerCurrencyService.h"
#include "model/events/LadderRules.h"
#include "shop/NoGemsPopup.h"
#include "shop/ShopHelper.h"
#include "ui/UIService.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(LadderMetaGameStageElement, animator, prizes, purchaseButton, costDisplay, bundleImage, iapSpriteOverrider,
            priceText, availabilityText, lockedLook, currentLook, completedLook, offerObject, busyObject)
UI_CALLS(LadderMetaGameStageElement, OnStageCompleted, OnUnlockCompleted, OnDisappeared)
UI_TRIGGERS(LadderMetaGameStageElement, animator, {"Unlock", {"OnUnlockCompleted"}}, {"Complete", {"OnStageCompleted"}},
            {"Disappear", {"OnDisappeared"}})

void LadderMetaGameStageElement::Init(GlobalContext& context, Shared<LadderMetaGameTemplate> event, size_t stage,
                                      Callback<size_t> whenPressed) {
    globalContext = &context;
    ladder = std::move(event);
    stageNumber = stage;
    onPurchased = std::move(whenPressed);
    const size_t current = LadderRules(*ladder).CurrentStage(*context.player);
    completed = stage < current;
    locked = stage > current;
    context.uiService->SetSpriteImage(ladder->bundleSpritesheetName, ladder->bundleSpriteName, *bundleImage);
    iapSpriteOverrider->SetUseOverrideSprite(ladder->stages[stage].inAppPurchase);
    const BundleProductMatrix* content = LadderRules(*ladder).ContentOf(stage, *context.player, context.Config());
    if (content) prizes->Show(context, {content->currencies, content->gachaIds});
    purchaseButton->SetAction<&LadderMetaGameStageElement::OnPurchasePressed>(this);
    purchaseButton->onDisabledClick.Set(Action::To<&LadderMetaGameStageElement::OfferGems>(this));
    ShowPrice();
    ShowPurchasesLeft();
    ShowLook();
    RefreshPurchaseButton();
}

void LadderMetaGameStageElement::ShowPrice() {
    const GameConfig& config = globalContext->Config();
    const LadderStage& stage = ladder->stages[stageNumber];
    const InGameCurrencyBundleProduct* bundle =
        stage.inAppPurchase ? nullptr : config.GetInGameCurrencyBundleById(stage.bundleId);
    const bool hasCost = bundle && !bundle->cost.empty();
    costDisplay->object->SetActive(hasCost);
    priceText->object->SetActive(!hasCost);
    if (hasCost) {
        costDisplay->InitDependencies(*globalContext);
        costDisplay->ShowCurrency(bundle->cost[0], {.showSingleAmount = true});
    } else {
        priceText->SetText(stage.inAppPurchase ? ShopHelper::PriceOf(*globalContext, stage.bundleId.str())
                                               : globalContext->localisation->GetTranslation("Standard_Free"));
    }
}
void LadderMetaGameStageElement::ShowPurchasesLeft() {
    availabilityText->SetText(std::to_string(LadderRules(*ladder).PurchasesLeft(stageNumber, *globalContext->player)) +
                              "/" + std::to_string(ladder->stages[stageNumber].numberInStage) + " " +
                              globalContext->localisation->GetTranslation("Standard_Available"));
}
void LadderMetaGameStageElement::ShowLook() {
    lockedLook->SetActive(locked);
    currentLook->SetActive(!locked && !completed);
    completedLook->SetActive(completed);
    offerObject->SetActive(!completed && !isOver);
    purchaseButton->object->SetActive(!locked && !completed && !isOver);
}
void LadderMetaGameStageElement::EndSale() {
    isOver = true;
    ShowLook();
}

// ---- Buying it

bool LadderMetaGameStageElement::CanPay() const {
    const LadderStage& stage = ladder->stages[stageNumber];
    if (stage.inAppPurchase) return true;
    const InGameCurrencyBundleProduct* bundle = globalContext->Config().GetInGameCurrencyBundleById(stage.bundleId);
    return bundle &&
           globalContext->playerCurrencyService->HasEnoughCurrency(*globalContext->player->coreInfo, bundle->cost);
}
void LadderMetaGameStageElement::RefreshPurchaseButton() {
    busyObject->SetActive(false);
    purchaseButton->SetInteractable(!locked && !completed && CanPay());
}
void LadderMetaGameStageElement::FollowBalance() {
    if (isOver && stageNumber < LadderRules(*ladder).CurrentStage(*globalContext->player)) {  // the end has paid it
        completed = true;
        locked = false;
        return ShowLook();
    }
    if (!busyObject->IsActive()) RefreshPurchaseButton();
}
void LadderMetaGameStageElement::OfferGems() {
    if (busyObject->IsActive() || CanPay()) return;  // a purchase is under way
    NoGemsPopup::Offer(*globalContext, {this, [this](bool) { RefreshPurchaseButton(); }});
}
void LadderMetaGameStageElement::OnPurchasePressed() {
    if (!CanPay()) return RefreshPurchaseButton();
    ShowBusy();
    onPurchased(stageNumber);
}
void LadderMetaGameStageElement::ShowBusy() {
    purchaseButton->SetInteractable(false);
    busyObject->SetActive(true);
}

void LadderMetaGameStageElement::Refresh(Action whenCompletionSeen) {
    if (completed) return whenCompletionSeen();
    const size_t current = LadderRules(*ladder).CurrentStage(*globalContext->player);
    ShowPurchasesLeft();
    RefreshPurchaseButton();
    if (stageNumber < current) {
        completed = true;
        onCompleteAnimationEnded = std::move(whenCompletionSeen);
        purchaseButton->SetInteractable(false);
        animator->SetTrigger("Complete");
        return;
    }
    const bool wasLocked = std::exchange(locked, stageNumber > current);
    if (wasLocked && !locked) animator->SetTrigger("Unlock");
    RefreshPurchaseButton();
    whenCompletionSeen();
}

void LadderMetaGameStageElement::OnStageCompleted() {
    ShowLook();
    std::exchange(onCompleteAnimationEnded, {})();
}
void LadderMetaGameStageElement::OnUnlockCompleted() {
    ShowLook();
}
void LadderMetaGameStageElement::Disappear() {
    animator->SetTrigger("Disappear");
}
void LadderMetaGameStageElement::OnDisappeared() {
    object->Destroy();
}
