#include "ui/rewards/RewardDialog.h"

#include "app/GlobalContext.h"
#include "engine/core/Assured.h"
#include "engine/device/Log.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "ui/RootUI.h"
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
    for (const Queued& show : std::exchange(shows, {})) show.callbacks.onAnimationFinished();
}

void RewardDialog::Init(const CurrencyAmount& currency, RewardCallbacks callbacks,
                        const std::string& shopRewardSprite) {
    Add({.currencies = ListOf(currency), .callbacks = std::move(callbacks), .shopSprite = shopRewardSprite});
}
void RewardDialog::Init(const CurrencyList& currencies, RewardCallbacks callbacks) {
    Add({.currencies = currencies, .callbacks = std::move(callbacks)});
}
void RewardDialog::Init(const AmountAlone& gained) {
    Queued show{.callbacks = {.onConfirmPressed = gained.whenShown, .onAnimationFinished = gained.whenFinished},
                .hasCards = false,
                .source = gained.source};
    if (gained.bonusCurrency) show.bonus = gained.bonusCurrency->Clone();
    const bool isWorthIt = gained.bonusCurrency || gained.currency.amount >= gained.minNumberToShow;
    if (isWorthIt) show.currencies = ListOf(gained.currency);
    Add(std::move(show));
}

// ---- One after the other

void RewardDialog::Add(Queued show) {
    show.callbacks.onAnimationFinished = Assured(std::move(show.callbacks.onAnimationFinished));
    shows.push_back(std::move(show));
    if (shows.size() == 1) BeginNext();
}
void RewardDialog::BeginNext() {
    if (!shows.front().currencies.empty()) return Begin(Queued(shows.front()));
    if (shows.front().hasCards) Log::Write(Log::Warning, "No currencies received in Reward dialog");
    shows.front().callbacks.onConfirmPressed();
    OnCollectRewardEnd();
}
void RewardDialog::Begin(const Queued& show) {
    object->SetPosition({});
    if (show.source) object->SetWorldPosition({object->WorldPosition().x, show.source->WorldPosition().y});
    if (show.hasCards) {
        BeginCards(show);
    } else {
        BeginAmount(show);
    }
}

// `onAnimationFinished` may add another show, or close the dialog.
void RewardDialog::OnCollectRewardEnd() {
    if (shows.size() == 1) return Close();
    const Action finished = shows.front().callbacks.onAnimationFinished;
    shows.pop_front();
    finished();
    if (!IsDestroyed()) BeginNext();
}

// ---- In cards

void RewardDialog::BeginCards(const Queued& show) {
    // An amount that flew past may have moved this dialog above all others.
    object->SetParent(globalContext->rootUI->DialogLayer());
    confirmButton->SetLabelText(Translate("Standard_OK"));
    confirmButton->SetAction<&RewardDialog::OnConfirmButtonPressed>(this);
    SetButtonInteractable(true);
    rewardCurrencyCards.GetScrollItems(static_cast<int>(show.currencies.size()));
    for (size_t i = 0; i < show.currencies.size(); ++i) {
        RewardDialogCard& card = *rewardCurrencyCards.items()[i];
        if (show.shopSprite.empty()) {
            card.InitCurrency(*globalContext, show.currencies[i]);
        } else {
            card.InitShopPurchase(*globalContext, show.currencies[i], show.shopSprite);
        }
    }
    animatedCurrencyTextDisplay->object->SetActive(false);
    if (show.currencies.size() == 1) ShowInLargeLetters(show.currencies[0]);
    animator->SetTrigger("Open");
    StartRoutine(ShowCards());
}

Routine RewardDialog::ShowCards() {
    const std::span<const Ref<RewardDialogCard>> active = rewardCurrencyCards.activeItems();
    const std::vector<Ref<RewardDialogCard>> cards(active.begin(), active.end());
    const double interval = totalCurrencyAppearTime / static_cast<double>(cards.size());
    for (const auto& card : cards) {
        card->Appear();
        Sounds::Play(openAudioClip);
        co_await Wait{interval};
    }
}

void RewardDialog::SetButtonInteractable(bool interactable) {
    confirmButton->SetInteractable(interactable);
}
void RewardDialog::ShowInLargeLetters(const CurrencyAmount& single) {
    animatedCurrencyTextDisplay->object->SetActive(true);
    animatedCurrencyTextDisplay->ShowCurrency(single, kSingle);
}
void RewardDialog::OnConfirmButtonPressed() {
    SetButtonInteractable(false);
    animator->SetTrigger("Confirm");
    shows.front().callbacks.onConfirmPressed();
}

// ---- An amount alone

void RewardDialog::BeginAmount(const Queued& show) {
    rewardCurrencyCards.HideAll();
    DrawWithParticles();
    ShowInLargeLetters(show.currencies[0]);
    if (show.bonus) animatedBonusCurrencyTextDisplay->ShowCurrency(*show.bonus, kSingle);
    animator->SetTrigger(show.bonus ? "ConfirmBonus" : "ShowAmount");
    show.callbacks.onConfirmPressed();
}

// Draws this dialog among the flying currencies, above all others.
void RewardDialog::DrawWithParticles() {
    const ParticleCurrencyAnimator* particles = globalContext->particleCurrencyAnimator.get();
    if (particles && object->Parent() != particles->object->Parent()) object->SetParent(*particles->object->Parent());
}

void RewardDialog::OnCombineTotalCurrency() {
    animatedCurrencyTextDisplay->ShowCurrencyValue(animatedCurrencyTextDisplay->Value() +
                                                   animatedBonusCurrencyTextDisplay->Value());
}

// ---- With a bonus

void BonusRewardDialog::Init(const std::vector<CurrencyChange>& bonusCurrencies, const std::string& title,
                             RewardCallbacks callbacks) {
    Queued show{.callbacks = std::move(callbacks), .changes = bonusCurrencies, .title = title};
    for (const CurrencyChange& change : bonusCurrencies) {
        show.currencies.Add(protobuf::Make<CurrencyAmount>(CurrencyHelper::CurrencyTemplateId(change.currencyType),
                                                           change.previousValue));
    }
    Add(std::move(show));
}

void BonusRewardDialog::Begin(const Queued& show) {
    RewardDialog::Begin(show);
    titleText->SetText(show.title);
    SetBannerVisibility(!show.title.empty());  // rewards without a title may follow in the same dialog
    if (show.changes.empty()) return;
    SetButtonInteractable(false);
    StartRoutine(ShowBonuses(show.changes));
}

Routine BonusRewardDialog::ShowBonuses(std::vector<CurrencyChange> bonusCurrencies) {
    co_await Wait{totalCurrencyAppearTime + timeBeforeBonus};
    const auto& cards = Cards().items();
    for (size_t i = 0; i < std::min(cards.size(), bonusCurrencies.size()); ++i) {
        cards[i]->ShowBonus(bonusCurrencies[i].newValue);
    }
    if (bonusCurrencies.size() == 1) {
        const CurrencyChange& change = bonusCurrencies[0];
        ShowInLargeLetters(CurrencyAmount(CurrencyHelper::CurrencyTemplateId(change.currencyType), change.newValue));
    }
    co_await Wait{minTimeBeforeCloseAfterShowingCurrency};
    SetButtonInteractable(true);
    appearAnimationPlayer->Play();
}
