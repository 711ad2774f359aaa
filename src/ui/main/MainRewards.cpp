// How the main screen shows what a feature has given: cards, an amount that flies past, a shield that finds its place.
#include "app/Pools.h"
#include "config/GameConfig.h"
#include "engine/core/Assured.h"
#include "engine/sound/Sounds.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "schema/currency_types.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/currency/HeldBack.h"
#include "ui/effects/SpecialIcon.h"
#include "ui/main/ShieldDisplay.h"
#include "ui/rewards/MetaGameRewardDialog.h"
#include "ui/rewards/RewardDialog.h"
#include "ui/widgets/displays/ImageFillSlider.h"

namespace {

bool IsShields(const CurrencyAmount& currency, const GameConfig& config) {
    const CurrencyTemplate* known = config.currencies.Find(currency.currencyTemplateId);
    return known && known->currencyType == CurrencyType::Shields;
}
// Shows each shield by itself, and then the rest by `show`. False: there are no shields.
bool ShowShieldsFirst(GlobalContext& context, MainDialog& main, CurrencyList currencies, const Action& whenShown,
                      const std::function<void(const CurrencyList&)>& show) {
    for (size_t i = currencies.size(); i-- > 0;) {
        if (!IsShields(currencies[i], context.Config())) continue;
        const Shared<CurrencyAmount> shields = currencies.At(i);
        currencies.Erase(i);
        const HeldBack waiting(*context.playerCurrencyService, currencies);
        main.PlayShieldAppearanceAnimation(*shields, {&main, [currencies, whenShown, show, waiting] {
                                                          waiting.LetGo();
                                                          if (currencies.empty()) {
                                                              whenShown();
                                                          } else {
                                                              show(currencies);
                                                          }
                                                      }});
        return true;
    }
    return false;
}

}  // namespace

void MainDialog::AddCurrencyWithRewardAnimation(const CurrencyAmount& currency, Action onAnimationFinished,
                                                const std::string& shopRewardSprite, bool showRewardCard,
                                                Ref<Object> particleTarget) {
    if (IsShields(currency, globalContext->Config()))
        return PlayShieldAppearanceAnimation(currency, std::move(onAnimationFinished));
    const Shared<CurrencyAmount> reward = currency.Clone();
    if (!showRewardCard) {
        AddCurrencyShowParticles(*reward, nullptr, nullptr, std::move(onAnimationFinished), true);
        return;
    }
    const HeldBack inCard(*globalContext->playerCurrencyService, currency);
    const Action fly(this, [this, reward, particleTarget, inCard] {
        inCard.LetGo();
        AddCurrencyShowParticles(*reward, nullptr, particleTarget.get());
    });
    globalContext->rootUI->Open<RewardDialog>(
        *reward, RewardCallbacks{.onConfirmPressed = fly, .onAnimationFinished = onAnimationFinished},
        shopRewardSprite);
}

void MainDialog::AddCurrencyWithRewardAnimation(CurrencyList currencies, Action onAnimationFinished,
                                                bool showRewardCard) {
    const auto showRest = [=, this](const CurrencyList& rest) {
        AddCurrencyWithRewardAnimation(rest, onAnimationFinished, showRewardCard);
    };
    if (ShowShieldsFirst(*globalContext, *this, currencies, onAnimationFinished, showRest)) return;
    if (showRewardCard) {
        const Action fly = FlyWhenSeen(currencies);
        globalContext->rootUI->Open<RewardDialog>(
            currencies, RewardCallbacks{.onConfirmPressed = fly, .onAnimationFinished = onAnimationFinished});
        return;
    }
    for (const CurrencyAmount& currency : currencies) AddCurrencyShowParticles(currency, nullptr, nullptr, {}, true);
    onAnimationFinished();
}

// For rewards in cards: held back until the player has collected them.
Action MainDialog::FlyWhenSeen(CurrencyList currencies) {
    const HeldBack inCards(*globalContext->playerCurrencyService, currencies);
    return {this, [this, currencies = std::move(currencies), inCards] {
                inCards.LetGo();
                for (const CurrencyAmount& currency : currencies) AddCurrencyShowParticles(currency, nullptr);
            }};
}

void MainDialog::RefreshCurrencyWithBonus(const std::vector<CurrencyChange>& bonusCurrencies,
                                          const std::string& bonusTitle, Action onAnimationFinished) {
    CurrencyList won;
    for (const CurrencyChange& change : bonusCurrencies) {
        won.Add(
            protobuf::Make<CurrencyAmount>(CurrencyHelper::CurrencyTemplateId(change.currencyType), change.newValue));
    }
    const std::string title = bonusTitle.empty() ? Translate("Standard_Bonus") : bonusTitle;
    const RewardCallbacks callbacks{.onConfirmPressed = FlyWhenSeen(won),
                                    .onAnimationFinished = Assured(std::move(onAnimationFinished))};
    const Action show(this, [this, bonusCurrencies, title, callbacks] {
        globalContext->rootUI->Open<BonusRewardDialog>(bonusCurrencies, title, callbacks);
    });
    auto* others = globalContext->rootUI->GetDialog<RewardDialog>();
    if (!others || others->isClosing() || dynamic_cast<BonusRewardDialog*>(others)) return show();
    others->Closed.Add({this, [show](const std::string&) { show(); }});
}

// For rewards whose button the player has just pressed, with more such buttons perhaps waiting: they fly without cards.
void MainDialog::RefreshCurrenciesWithRewardAnimation(CurrencyList currencies, Action onAnimationFinished) {
    AddCurrencyWithRewardAnimation(std::move(currencies), Assured(std::move(onAnimationFinished)), false);
}

void MainDialog::PlayShieldAppearanceAnimation(const CurrencyAmount& shields, Action onAnimationFinished) {
    const HeldBack flying(*globalContext->playerCurrencyService, shields);
    FlyShield(shields.amount, {this, [flying, onAnimationFinished] {
                                   flying.LetGo();
                                   onAnimationFinished();
                               }});
}
void MainDialog::ShowConvertedShields(const CurrencyAmount& received, Action onAnimationFinished) {
    auto* dialog =
        globalContext->rootUI->Open<ConvertedShieldDialog>(received, GetShieldAnimTarget().WorldRect().Center());
    if (!dialog) return onAnimationFinished();
    const HeldBack shown(*globalContext->playerCurrencyService, received);
    dialog->onAnimationEnd.Add({this, [this, shown] {
                                    shown.LetGo();
                                    shieldDisplay->PlayShieldBreakAnimation();
                                }});
    dialog->onAnimationEnd.Add(Assured(std::move(onAnimationFinished)));
}
// One icon stands for several, with their number: the counter may be hidden, as in the shop.
void MainDialog::FlyShield(int64_t amount, Action arrived) {
    const Object* animator = globalContext->prefabPool->LoadPrefab("UI/AnimatedIcons/SpecialIconAnimator");
    const Object* shield = globalContext->prefabPool->LoadPrefab("UI/AnimatedIcons/Shield");
    if (!animator || !shield) return arrived();
    Sounds::Play(Sounds::Find("shield"));
    auto* flight = Instantiate<SpecialIconAnimator>(*animator, object->Parent());
    flight->ShowAnimatedIconForTime(*shield, 1.15f, {.end = &GetShieldAnimTarget()}, arrived);
    Text* number = flight->object->GetInChildren<Text>();
    if (number && amount > 1) number->SetText("x" + std::to_string(amount));
}

void MainDialog::AddCurrencyWithMetaGameRewardAnimation(const CurrencyList& rewards, const CurrencyList& bonuses,
                                                        Vec2 metaGameButtonPosition, Action onAnimationFinished) {
    const auto showRest = [=, this](const CurrencyList& rest) {
        AddCurrencyWithMetaGameRewardAnimation(rest, bonuses, metaGameButtonPosition, onAnimationFinished);
    };
    if (ShowShieldsFirst(*globalContext, *this, rewards, onAnimationFinished, showRest)) return;
    const RewardCallbacks callbacks{.onConfirmPressed = FlyWhenSeen(rewards),
                                    .onAnimationFinished = Assured(std::move(onAnimationFinished))};
    const Action show(this, [=, this] {
        globalContext->rootUI->Open<MetaGameRewardDialog>(rewards, bonuses, metaGameButtonPosition, callbacks);
    });
    // Waits until the amount that has reached this reward has flown past.
    auto* others = globalContext->rootUI->GetDialog<RewardDialog>();
    if (!others || others->isClosing()) return show();
    others->Closed.Add({this, [show](const std::string&) { show(); }});
}
