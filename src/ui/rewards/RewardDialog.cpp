#include "ui/rewards/RewardDialog.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "codec/Codec.h"
#include "engine/device/Device.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "ui/Assured.h"
#include "ui/UIService.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/currency/ParticleCurrencyAnimator.h"
#include "ui/effects/TransformAnimationPlayer.h"

UI_TEMPLATE(RewardDialogCard, animator, amountCurrencyDisplay, shopItemImage)
UI_TRIGGERS(RewardDialogCard, animator, {"Appear", {}}, {"ShowBonus", {}})
UI_TEMPLATE(RewardDialog, animator, animatedCurrencyTextDisplay, animatedBonusCurrencyTextDisplay,
            rewardCurrencyCardList, confirmButton, openAudioClip, totalCurrencyAppearTime)
UI_CALLS(RewardDialog, OnCollectRewardEnd, OnCombineTotalCurrency)
UI_TRIGGERS(RewardDialog, animator, {"Open", {}}, {"Confirm", {"OnCollectRewardEnd"}},
            {"ShowAmount", {"OnCollectRewardEnd"}}, {"ConfirmBonus", {"OnCombineTotalCurrency", "OnCollectRewardEnd"}})
UI_TEMPLATE(BonusRewardDialog, bannerObject, titleText, appearAnimationPlayer, timeBeforeBonus,
            minTimeBeforeCloseAfterShowingCurrency)

namespace {
const ShowCurrencyOptions kSingle{.iconPrefix = {}, .showSingleAmount = true, .showAnimation = true};
}

// ---- A card

void RewardDialogCard::InitCurrency(GlobalContext& context, const CurrencyAmount& currency) {
    shown = currency.Clone();
    amountCurrencyDisplay->InitDependencies(context);
    amountCurrencyDisplay->ShowCurrency(currency, kSingle);
    amountCurrencyDisplay->Icon().SetActive(true);
    if (shopItemImage) shopItemImage.get()->object->SetActive(false);
}
void RewardDialogCard::InitShopPurchase(GlobalContext& context, const CurrencyAmount& currency,
                                        const std::string& shopSprite) {
    InitCurrency(context, currency);
    Image* product = shopItemImage.get();
    const bool known = product && context.uiService->SetSpriteImage("Shop", shopSprite, *product);
    if (product) product->object->SetActive(known);
    amountCurrencyDisplay->Icon().SetActive(!known);
}
void RewardDialogCard::Appear() {
    animator->SetTrigger("Appear");
}
void RewardDialogCard::ShowBonus(int64_t amountWithBonus) {
    animator->SetTrigger("ShowBonus");
    shown->amount = amountWithBonus;
    amountCurrencyDisplay->ShowCurrency(*shown, kSingle);
}

// ---- The dialog

void RewardDialog::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    rewardCurrencyCards = ScrollItemManager<RewardDialogCard>(rewardCurrencyCardList);
    animatedCurrencyTextDisplay->InitDependencies(context);
    animatedBonusCurrencyTextDisplay->InitDependencies(context);
}

void RewardDialog::OnClosed() {
    for (const Action& finished : std::exchange(onAnimationFinished, {})) finished();
}

void RewardDialog::InitDialog(RewardCallbacks callbacks) {
    onConfirmPressed = std::move(callbacks.onConfirmPressed);
    onAnimationFinished.push_back(Assured(std::move(callbacks.onAnimationFinished)));
    confirmButton->SetLabelText(globalContext->localisation->GetTranslation("Standard_OK"));
    confirmButton->SetAction<&RewardDialog::OnConfirmButtonPressed>(this);
    animator->SetTrigger("Open");
}

void RewardDialog::Init(const CurrencyAmount& currency, RewardCallbacks callbacks,
                        const std::string& shopRewardSprite) {
    InitDialog(std::move(callbacks));
    rewardCurrencyCards.GetScrollItems(1);
    RewardDialogCard& card = *rewardCurrencyCards.items()[0];
    shopRewardSprite.empty() ? card.InitCurrency(*globalContext, currency)
                             : card.InitShopPurchase(*globalContext, currency, shopRewardSprite);
    StartRoutine(ShowCards());
}

void RewardDialog::Init(const CurrencyList& currencies, RewardCallbacks callbacks) {
    if (currencies.empty()) {
        Log::Write(Log::Warning, "No currencies received in Reward dialog");
        callbacks.onConfirmPressed();
        onAnimationFinished.push_back(Assured(std::move(callbacks.onAnimationFinished)));
        return Close();
    }
    InitDialog(std::move(callbacks));
    rewardCurrencyCards.GetScrollItems(static_cast<int>(currencies.size()));
    for (size_t i = 0; i < currencies.size(); ++i) {
        rewardCurrencyCards.items()[i]->InitCurrency(*globalContext, currencies[i]);
    }
    StartRoutine(ShowCards());
}

Routine RewardDialog::ShowCards() {
    const std::span<const Ref<RewardDialogCard>> cards = rewardCurrencyCards.activeItems();
    const double interval = totalCurrencyAppearTime / static_cast<double>(cards.size());
    for (size_t i = 0; i < cards.size(); ++i) {
        cards[i]->Appear();
        Sounds::Play(openAudioClip);
        co_await Wait{interval};
    }
}

void RewardDialog::SetButtonInteractable(bool interactable) {
    confirmButton->SetInteractable(interactable);
}
void RewardDialog::OnConfirmButtonPressed() {
    SetButtonInteractable(false);
    animator->SetTrigger("Confirm");
    showingReward = true;
    onConfirmPressed();
}

// ---- An amount alone

void RewardDialog::Init(const AmountAlone& gained) {
    onAnimationFinished.push_back(Assured(gained.whenFinished));
    if (showingReward) {
        showRewardQueue.push_back(gained.currency.Clone());
    } else {
        ShowCurrencyAmountTextOnly(gained);
    }
}

void RewardDialog::ShowCurrencyAmountTextOnly(const AmountAlone& gained) {
    rewardCurrencyCards.HideAll();
    DrawWithParticles();
    animatedCurrencyTextDisplay->ShowCurrency(gained.currency, kSingle);
    if (gained.bonusCurrency) animatedBonusCurrencyTextDisplay->ShowCurrency(*gained.bonusCurrency, kSingle);
    if (!gained.bonusCurrency && gained.currency.amount < gained.minNumberToShow) return Close();
    animator->SetTrigger(gained.bonusCurrency ? "ConfirmBonus" : "ShowAmount");
    showingReward = true;
}

// Among the flying currencies, above all dialogs.
void RewardDialog::DrawWithParticles() {
    const ParticleCurrencyAnimator* particles = globalContext->particleCurrencyAnimator.get();
    if (particles && object->Parent() != particles->object->Parent()) object->SetParent(*particles->object->Parent());
}

void RewardDialog::OnCollectRewardEnd() {
    showingReward = false;
    if (showRewardQueue.empty()) return Close();
    const Shared<CurrencyAmount> next = showRewardQueue.front();
    showRewardQueue.pop_front();
    ShowCurrencyAmountTextOnly({.currency = *next});
}
void RewardDialog::OnCombineTotalCurrency() {
    animatedCurrencyTextDisplay->ShowCurrencyValue(animatedCurrencyTextDisplay->Value() +
                                                   animatedBonusCurrencyTextDisplay->Value());
}

// ---- With a bonus

void BonusRewardDialog::Init(const std::vector<CurrencyChange>& bonusCurrencies, const std::string& title,
                             RewardCallbacks callbacks) {
    titleText->SetText(title);
    CurrencyList plain;
    for (const CurrencyChange& change : bonusCurrencies) {
        CurrencyAmount& amount = plain.Add();
        amount.currencyTemplateId = CurrencyHelper::CurrencyTemplateId(change.currencyType);
        amount.amount = change.previousValue;
    }
    RewardDialog::Init(plain, std::move(callbacks));
    if (bonusCurrencies.empty()) return;
    SetButtonInteractable(false);
    StartRoutine(ShowBonuses(bonusCurrencies));
}

Routine BonusRewardDialog::ShowBonuses(std::vector<CurrencyChange> bonusCurrencies) {
    co_await Wait{totalCurrencyAppearTime + timeBeforeBonus};
    const auto& cards = Cards().items();
    for (size_t i = 0; i < std::min(cards.size(), bonusCurrencies.size()); ++i) {
        cards[i]->ShowBonus(bonusCurrencies[i].newValue);
    }
    co_await Wait{minTimeBeforeCloseAfterShowingCurrency};
    SetButtonInteractable(true);
    appearAnimationPlayer->Play();
}
