#include "ui/currency/CurrencyDisplay.h"

#include "app/AudioService.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/TextFormatSettings.h"
#include "engine/device/Time.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Button.h"
#include "model/CurrencyHelper.h"
#include "schema/config.h"
#include "ui/UIDialog.h"
#include "ui/UIService.h"
#include "ui/currency/CurrencyIcon.h"
#include "ui/widgets/lists/ScrollItemManager.h"

UI_TEMPLATE(CurrencyDisplay, iconImage, amountText, button, iconMoves, useCurrencyMaterial)
UI_TEMPLATE(CurrencyDisplayAnimated, appearanceAnimation, waitTimeBeforeAddingCurrency)

bool CurrencyDisplay::HasChanged(const CurrencyAmount& currency, const std::string& prefix) const {
    return currency.currencyTemplateId != currencyId || currency.amount != currencyValue ||
           prefix != shownWith.iconPrefix;
}

void CurrencyDisplay::ShowCurrency(const CurrencyAmount& currency, const ShowCurrencyOptions& options) {
    if (!HasChanged(currency, options.iconPrefix)) return;
    currencyId = currency.currencyTemplateId;
    currencyValue = currency.amount;
    shownWith = options;
    if (const CurrencyTemplate* known = globalContext->Config().currencies.Find(currencyId)) {
        ShowIcon(*known);
        if (useCurrencyMaterial) TextFormatSettings::ApplyMaterialToTextForCurrency(*amountText, known->currencyType);
    }
    ShowCurrencyValue(currencyValue);
}

void CurrencyDisplay::ShowIcon(const CurrencyTemplate& currency) const {
    const UIService& ui = *globalContext->uiService;
    const std::string plain = currency.iconName.str();
    for (const std::string& name : {shownWith.iconPrefix + plain, plain}) {
        if (const Sprite icon = ui.LoadSpriteFromSheet(shownWith.spritesheetName, name)) {
            return iconImage->SetSprite(icon);
        }
    }
    const Sprite icon = CurrencyIcon(*globalContext, currency);
    // Without an icon, SetSpriteImage logs that it is missing.
    if (icon) {
        iconImage->SetSprite(icon);
    } else {
        ui.SetSpriteImage("CommonUI", plain, *iconImage);
    }
}

void CurrencyDisplay::ShowCurrencyValue(int64_t amount) {
    if (amount <= 1 && !shownWith.showSingleAmount) return amountText->SetText("");
    std::string text = (shownWith.usePlusSign ? "+" : "") + CurrencyHelper::FormatCurrencyAmount(amount);
    if (shownWith.addCurrencyName) text += " " + globalContext->localisation->GetCurrencyName(currencyId, amount);
    amountText->SetText(text);
}

void CurrencyDisplay::PlayIconMove(std::string_view name) const {
    if (SimpleAnimation* moves = iconMoves.get()) moves->Play(name);
}

void CurrencyDisplay::AddListenerOnButton(Action onClick) {
    if (CustomButton* pressed = button.get()) pressed->SetAction(std::move(onClick));
}

void CurrencyDisplayAnimated::ShowCurrency(const CurrencyAmount& currency, const ShowCurrencyOptions& options) {
    const bool grows = currency.currencyTemplateId == currencyId && currency.amount > currencyValue;
    if (!HasChanged(currency, options.iconPrefix)) return;
    counting.Stop();
    if (std::exchange(isCounting, false)) PlayIconMove("Pulse");  // or it would move on for good
    const int64_t previousValue = currencyValue;
    ShowCurrencyOptions plain = options;
    plain.showSingleAmount = true;
    CurrencyDisplay::ShowCurrency(currency, plain);
    if (grows && options.showAnimation && AcceptsRoutines()) {
        counting = StartRoutine(CountUp(previousValue, currency.amount));
    }
}

float CurrencyDisplayAnimated::PlayAppearance(std::string_view clip) const {
    SimpleAnimation* appearance = appearanceAnimation.get();
    const SimpleAnimationState* played = appearance ? appearance->GetClip(clip) : nullptr;
    if (!played) return 0;
    appearance->Play(clip);
    return played->SpeedAdjustedLength();
}
Routine CurrencyDisplayAnimated::CountUp(int64_t previousValue, int64_t newValue) {
    constexpr float kSeenSeconds = 1;
    isCounting = true;
    ShowCurrencyValue(previousValue);
    co_await NextFrame{};
    const float before = PlayAppearance("currencyAppearing") + waitTimeBeforeAddingCurrency;
    if (before > 0) co_await Wait{before};
    co_await Count(previousValue, newValue);
    if (!appearanceAnimation) co_return;
    co_await Wait{kSeenSeconds};
    PlayAppearance("currencyDisappearing");
}

// Forty units or more take two seconds, fewer a twentieth of a second each.
Routine CurrencyDisplayAnimated::Count(int64_t previousValue, int64_t newValue) {
    struct CountingSound {  // ends with the routine, however that ends; one for all that count on a screen
        explicit CountingSound(Object* screen) : screen(screen) {
            AudioService::Instance().PlayNumberChangeSound(screen);
        }
        ~CountingSound() { AudioService::Instance().StopNumberChangeSound(screen.get()); }
        Ref<Object> screen;
    };
    const float difference = static_cast<float>(newValue - previousValue);
    const float seconds = std::min(2.f, difference / 20);
    const UIDialog* dialog = object->GetInParents<UIDialog>();
    const CountingSound sound(dialog ? dialog->object : object);
    PlayIconMove("Count");
    for (float part = 0; part < 1;) {
        part = std::min(1.f, part + Time::FramePart(seconds));
        ShowCurrencyValue(previousValue + static_cast<int64_t>(difference * part));
        co_await NextFrame{};
    }
    isCounting = false;
    ShowCurrencyValue(newValue);
    PlayIconMove("Pulse");
}
void CurrencyDisplayAnimated::OnDisabled() {
    if (std::exchange(isCounting, false)) ShowCurrencyValue(currencyValue);
}

void ShowCurrencies(GlobalContext& context, std::vector<Ref<CurrencyDisplay>>& displays, const CurrencyList& amounts,
                    const ShowCurrencyOptions& options) {
    ShowEach(displays, amounts, [&](CurrencyDisplay& display, const CurrencyAmount& amount) {
        display.InitDependencies(context);
        display.ShowCurrency(amount, options);
    });
}
