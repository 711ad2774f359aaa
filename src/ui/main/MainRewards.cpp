// How the main screen shows what a feature has given: cards, an amount that flies past, a shield that finds its place.
#include "app/LocalisationRepository.h"
#include "app/Pools.h"
#include "config/GameConfig.h"
#include "engine/sound/Sounds.h"
#include "ui/Assured.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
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
bool TakeShields(CurrencyList& currencies, const GameConfig& config) {  // one entry; false: there is none
    for (size_t i = currencies.size(); i-- > 0;) {
        if (!IsShields(currencies[i], config)) continue;
        currencies.Erase(i);
        return true;
    }
    return false;
}

}  // namespace

void MainDialog::AddCurrencyWithRewardAnimation(const CurrencyAmount& currency, Action onAnimationFinished,
                                                const std::string& shopRewardSprite, bool showRewardCard,
                                                Ref<Object> particleTarget) {
    if (IsShields(currency, globalContext->Config()))
        return PlayShieldAppearanceAnimation(std::move(onAnimationFinished));
    const Shared<CurrencyAmount> reward = currency.Clone();
    if (!showRewardCard) {
        AddCurrencyShowParticles(*reward, nullptr, nullptr, std::move(onAnimationFinished), true);
        return;
    }
    const Action fly(
        this, [this, reward, particleTarget] { AddCurrencyShowParticles(*reward, nullptr, particleTarget.get()); });
    globalContext->rootUI->Open<RewardDialog>(
        *reward, RewardCallbacks{.onConfirmPressed = fly, .onAnimationFinished = onAnimationFinished},
        shopRewardSprite);
}

// The shields first, each by itself, then the rest.
void MainDialog::AddCurrencyWithRewardAnimation(CurrencyList currencies, Action onAnimationFinished,
                                                bool showRewardCard) {
    if (TakeShields(currencies, globalContext->Config())) {
        return PlayShieldAppearanceAnimation({this, [this, currencies, onAnimationFinished, showRewardCard] {
                                                  if (currencies.empty()) return onAnimationFinished();
                                                  AddCurrencyWithRewardAnimation(currencies, onAnimationFinished,
                                                                                 showRewardCard);
                                              }});
    }
    const Action fly(this, [this, currencies] {
        for (const CurrencyAmount& currency : currencies) AddCurrencyShowParticles(currency, nullptr);
    });
    const RewardCallbacks callbacks{.onConfirmPressed = fly, .onAnimationFinished = onAnimationFinished};
    if (showRewardCard && globalContext->rootUI->Open<RewardDialog>(currencies, callbacks)) return;
    fly();
    onAnimationFinished();
}

void MainDialog::RefreshCurrencyWithBonus(const std::vector<CurrencyChange>& bonusCurrencies,
                                          const std::string& bonusTitle, Action onAnimationFinished) {
    const Action fly(this, [this, bonusCurrencies] {
        for (const CurrencyChange& change : bonusCurrencies) RefreshCurrencyShowParticles(change.currencyType, nullptr);
    });
    const std::string title =
        bonusTitle.empty() ? globalContext->localisation->GetTranslation("Standard_Bonus") : bonusTitle;
    const RewardCallbacks callbacks{.onConfirmPressed = fly, .onAnimationFinished = onAnimationFinished};
    if (globalContext->rootUI->Open<BonusRewardDialog>(bonusCurrencies, title, callbacks)) return;
    fly();  // other rewards are being shown
    onAnimationFinished();
}

void MainDialog::RefreshCurrenciesWithRewardAnimation(CurrencyList currencies, Action onAnimationFinished,
                                                      const std::string& shopRewardSprite) {
    StartRoutine(ShowRewardsOneByOne(std::move(currencies), Assured(std::move(onAnimationFinished)), shopRewardSprite));
}
Routine MainDialog::ShowRewardsOneByOne(CurrencyList currencies, Action onAnimationFinished,
                                        std::string shopRewardSprite) {
    for (size_t i = 0; i < currencies.size(); ++i) {
        const auto isOver = std::make_shared<bool>(false);
        const Action over(this, [isOver] { *isOver = true; });
        AddCurrencyWithRewardAnimation(currencies[i], over, shopRewardSprite);
        while (!*isOver) co_await NextFrame{};
    }
    onAnimationFinished();
}

void MainDialog::PlayShieldAppearanceAnimation(Action onAnimationFinished) {
    FlyShield({this, [this, onAnimationFinished] {
                   RefreshCurrency(CurrencyType::Shields);
                   onAnimationFinished();
               }});
}
void MainDialog::ShowConvertedShields(const CurrencyAmount& received, Action onAnimationFinished) {
    auto* dialog =
        globalContext->rootUI->Open<ConvertedShieldDialog>(received, GetShieldAnimTarget().WorldRect().Center());
    if (!dialog) return onAnimationFinished();
    dialog->onAnimationEnd.Add({this, [this] {
                                    RefreshAllCurrencies();
                                    shieldDisplay->PlayShieldBreakAnimation();
                                }});
    dialog->onAnimationEnd.Add(Assured(std::move(onAnimationFinished)));
}
void MainDialog::FlyShield(Action arrived) {
    const Object* animator = globalContext->prefabPool->LoadPrefab("UI/AnimatedIcons/SpecialIconAnimator");
    const Object* shield = globalContext->prefabPool->LoadPrefab("UI/AnimatedIcons/Shield");
    if (!animator || !shield) return arrived();
    Sounds::Play(Sounds::Find("shield"));
    Instantiate<SpecialIconAnimator>(*animator, object->Parent())
        ->ShowAnimatedIconForTime(*shield, 1.15f, {.end = &GetShieldAnimTarget()}, arrived);
}

void MainDialog::AddCurrencyWithMetaGameRewardAnimation(const CurrencyList& rewards, const CurrencyList& bonuses,
                                                        Vec2 metaGameButtonPosition, Action onAnimationFinished) {
    CurrencyList currencies = rewards;
    if (TakeShields(currencies, globalContext->Config())) {
        const auto rest = [this, currencies, bonuses, metaGameButtonPosition, onAnimationFinished] {
            if (currencies.empty()) return onAnimationFinished();
            AddCurrencyWithMetaGameRewardAnimation(currencies, bonuses, metaGameButtonPosition, onAnimationFinished);
        };
        return PlayShieldAppearanceAnimation({this, rest});
    }
    const Action fly(this, [this, currencies] {
        for (const CurrencyAmount& currency : currencies) AddCurrencyShowParticles(currency, nullptr);
    });
    globalContext->rootUI->Open<MetaGameRewardDialog>(
        currencies, bonuses, metaGameButtonPosition,
        RewardCallbacks{.onConfirmPressed = fly, .onAnimationFinished = std::move(onAnimationFinished)});
}
