#include "social/base/FacebookPopups.h"

#include "app/LocalisationRepository.h"
#include "app/TextFormatSettings.h"
#include "engine/core/Assured.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "schema/config.h"
#include "social/base/FacebookService.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/currency/CurrencyDisplay.h"

UI_TEMPLATE(FacebookLoginPopup, freeCurrencyText, facebookConnectButton)
UI_TEMPLATE(FacebookConfirmationPopup, connectButton, cancelButton, rewardCurrencyDisplay)
UI_TEMPLATE(FacebookLoginRewardPopup, rewardText, currencyDisplays)

// In the letters of that currency.
static Markup InItsLetters(const GlobalContext& context, const CurrencyAmount& reward, const std::string& text) {
    const CurrencyTemplate* currency = context.Config().currencies.Find(reward.currencyTemplateId);
    const CurrencyType type = currency ? currency->currencyType : CurrencyType{};
    return {TextFormatSettings::ApplyMaterialToTextForCurrency(text, type)};
}

void FacebookLoginPopup::Init(Action onLoginSuccess, bool showConfirmationPopupOnClose, Action onCloseWithoutLogin) {
    asksOnClose = showConfirmationPopupOnClose;
    whenClosed = std::move(onCloseWithoutLogin);
    whenLoggedIn = std::move(onLoginSuccess);
    facebookConnectButton->SetAction<&FacebookLoginPopup::OnConnectClicked>(this);
    const CurrencyAmount* reward = FacebookService::LoginReward(*globalContext);
    freeCurrencyText->object->SetActive(reward != nullptr);
    if (!reward) return;
    const LocalisationRepository& texts = *globalContext->localisation;
    freeCurrencyText->SetText(texts.GetFormattedTranslation(
        "FacebookLoginDialog_FreeCurrency",
        InItsLetters(*globalContext, *reward, CurrencyHelper::FormatCurrencyAmount(reward->amount)),
        InItsLetters(*globalContext, *reward, texts.GetCurrencyName(reward->currencyTemplateId, reward->amount))));
}

// A player who changes their mind, or is refused, counts as having closed the popup without a login.
static Routine Connect(GlobalContext& context, Action loggedIn, Action withoutLogin) {
    const bool wasLinked = FacebookService::IsFacebookLinked(*context.player->coreInfo);
    co_await context.facebookService->LinkWithFacebookAndWaitForFriends(std::move(loggedIn));
    if (wasLinked || !FacebookService::IsFacebookLinked(*context.player->coreInfo)) withoutLogin();
}
void FacebookLoginPopup::OnConnectClicked() {
    GlobalContext& context = *globalContext;
    const Action loggedIn = whenLoggedIn, withoutLogin = std::exchange(whenClosed, {});
    CloseForGood();
    context.rootUI->StartRoutine(Connect(context, loggedIn, withoutLogin));
}

void FacebookLoginPopup::Close() {
    if (!asksOnClose) return CloseForGood();
    globalContext->rootUI->OpenAbove<FacebookConfirmationPopup>(FacebookService::LoginReward(*globalContext),
                                                                Action::To<&FacebookLoginPopup::OnConnectClicked>(this),
                                                                Action::To<&FacebookLoginPopup::CloseForGood>(this));
}

void FacebookLoginPopup::CloseForGood() {
    const Action closed = std::exchange(whenClosed, {});
    UIPopup::Close();
    closed();
}

void FacebookConfirmationPopup::Init(const CurrencyAmount* reward, Action onConfirmed, Action onCancelled) {
    rewardCurrencyDisplay->InitDependencies(*globalContext);
    rewardCurrencyDisplay->object->SetActive(reward != nullptr);
    if (reward)
        rewardCurrencyDisplay->ShowCurrency(
            *reward, {.iconPrefix = "metaGame_", .usePlusSign = true, .showSingleAmount = true, .showAnimation = true});
    connectButton->SetAction(Answer(std::move(onConfirmed)));
    cancelButton->SetAction(Answer(std::move(onCancelled)));
}

Action FacebookConfirmationPopup::Answer(Action given) {
    return {this, [this, given = std::move(given)] {
                const Action answer = given;
                Close();
                answer();
            }};
}

void FacebookLoginRewardPopup::Init(const CurrencyList& rewards, Action onComplete) {
    ShowCurrencies(*globalContext, currencyDisplays, rewards);
    if (!rewards.empty()) {
        const CurrencyAmount& first = rewards[0];
        const LocalisationRepository& texts = *globalContext->localisation;
        const std::string gift = CurrencyHelper::FormatCurrencyAmount(first.amount) + " " +
                                 texts.GetCurrencyName(first.currencyTemplateId, first.amount);
        rewardText->SetText(texts.GetFormattedTranslation("FacebookNotificationDialog_ConnectedFacebookMessage",
                                                          InItsLetters(*globalContext, first, gift)));
    }
    uncollected = rewards;
    heldBack = HeldBack(*globalContext->playerCurrencyService, rewards);
    AddCloseAction(Assured(std::move(onComplete)));
}
void FacebookLoginRewardPopup::Close() {
    heldBack.LetGo();
    const CurrencyList collected = std::exchange(uncollected, {});
    MainDialog* main = globalContext->rootUI->GetMainDialog();
    for (size_t i = 0; main && i < collected.size(); ++i) {
        main->AddCurrencyShowParticles(collected[i], &currencyDisplays[i]->Icon());
    }
    UIPopup::Close();
}
