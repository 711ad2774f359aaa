#include "ui/rewards/MetaGameRewardDialog.h"

#include "app/GlobalContext.h"
#include "engine/core/Assured.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/effects/UIPositionAnimator.h"

UI_TEMPLATE(MetaGameRewardDialogElement, positionAnimator, simpleAnimation, appearClipIndex, placementClipIndex,
            currencyDisplay, bonusCurrencyDisplay, visibilityCanvasGroup, bonusTextAnimator)
UI_CALLS(MetaGameRewardDialogElement, UpdateBonusAmount)
UI_TRIGGERS(MetaGameRewardDialogElement, bonusTextAnimator, {"ShowBonus", {"UpdateBonusAmount"}})
UI_TEMPLATE(MetaGameRewardDialog, confirmButton, animator, animatedCurrencyTextDisplay, titleText, rewardElementList,
            openAudioClip, totalCurrencyAppearTime)
UI_CALLS(MetaGameRewardDialog, ShowAllCurrencies)
UI_TRIGGERS(MetaGameRewardDialog, animator, {"Appear", {"ShowAllCurrencies"}}, {"Confirm", {"CloseImmediate"}})

static void ShowAmount(GlobalContext& context, CurrencyDisplay& display, std::string_view currencyId, int64_t amount) {
    display.InitDependencies(context);
    display.ShowCurrency(CurrencyAmount(currencyId, amount), {.showSingleAmount = true, .showAnimation = true});
}

// ---- A reward

void MetaGameRewardDialogElement::Init(GlobalContext& context, const CurrencyAmount& currency, int64_t bonusAmount) {
    bonus = bonusAmount;
    ShowAmount(context, *currencyDisplay, currency.currencyTemplateId, currency.amount - bonus);
    ShowAmount(context, *bonusCurrencyDisplay, currency.currencyTemplateId, bonus);
    visibilityCanvasGroup->alpha = 0;
}
void MetaGameRewardDialogElement::Appear(Vec2 startPosition) {
    StartRoutine(ComeFrom(startPosition));
}
Routine MetaGameRewardDialogElement::ComeFrom(Vec2 startPosition) {
    visibilityCanvasGroup->alpha = 1;
    const Vec2 place = positionAnimator->object->GetPlacement().position;
    positionAnimator->SetPosition(startPosition);
    simpleAnimation->Play(appearClipIndex);
    if (const SimpleAnimationState* clip = simpleAnimation->GetClip(appearClipIndex)) {
        co_await Wait{clip->SpeedAdjustedLength()};
    }
    positionAnimator->AnimatePosition(place, {this, [this] { simpleAnimation->Play(placementClipIndex); }}, true);
}
void MetaGameRewardDialogElement::ShowMetaBonus() {
    if (bonus > 0) bonusTextAnimator->SetTrigger("ShowBonus");
}
void MetaGameRewardDialogElement::UpdateBonusAmount() {
    currencyDisplay->ShowCurrencyValue(currencyDisplay->Value() + bonus);
}

// ---- The dialog

void MetaGameRewardDialog::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    rewardElements = ScrollItemManager<MetaGameRewardDialogElement>(rewardElementList);
}
void MetaGameRewardDialog::OnClosed() {
    std::exchange(onAnimationFinished, {})();
}

int64_t MetaGameRewardDialog::GetBonus(const CurrencyList& bonuses, std::string_view currencyTemplateId) {
    for (const CurrencyAmount& bonus : bonuses) {
        if (bonus.currencyTemplateId == currencyTemplateId) return bonus.amount;
    }
    return 0;
}

void MetaGameRewardDialog::Init(const CurrencyList& currencies, const CurrencyList& bonuses, Vec2 sourcePosition,
                                RewardCallbacks callbacks) {
    onConfirmPressed = std::move(callbacks.onConfirmPressed);
    onAnimationFinished = Assured(std::move(callbacks.onAnimationFinished));
    rewardIconSourcePosition = sourcePosition;
    confirmButton->SetAction<&MetaGameRewardDialog::Collect>(this);

    rewardElements.GetScrollItems(static_cast<int>(currencies.size()));
    for (size_t i = 0; i < currencies.size(); ++i) {
        const int64_t bonus = GetBonus(bonuses, currencies[i].currencyTemplateId);
        rewardElements.items()[i]->Init(*globalContext, currencies[i], bonus);
    }
    animatedCurrencyTextDisplay->object->SetActive(currencies.size() == 1);
    if (currencies.size() == 1) {
        ShowAmount(*globalContext, *animatedCurrencyTextDisplay, currencies[0].currencyTemplateId,
                   currencies[0].amount);
    }
    animator->SetTrigger("Appear");
}

void MetaGameRewardDialog::ShowAllCurrencies() {
    StartRoutine(ShowOneByOne());
}
Routine MetaGameRewardDialog::ShowOneByOne() {
    const std::span<const Ref<MetaGameRewardDialogElement>> shown = rewardElements.activeItems();
    const double interval = totalCurrencyAppearTime / static_cast<double>(std::max<size_t>(shown.size(), 1));
    for (size_t i = 0; i < shown.size(); ++i) {
        shown[i]->Appear(rewardIconSourcePosition);
        Sounds::Play(openAudioClip);
        co_await Wait{interval};
    }
    for (const auto& element : shown) element->ShowMetaBonus();
}

void MetaGameRewardDialog::Collect() {
    if (!confirmButton->IsInteractable()) return;
    confirmButton->SetInteractable(false);
    animator->SetTrigger("Confirm");
    onConfirmPressed();
}
