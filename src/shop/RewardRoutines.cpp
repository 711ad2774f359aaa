#include "shop/RewardRoutines.h"

#include "app/GlobalContext.h"
#include "config/GameConfig.h"
#include "schema/config.h"
#include "ui/Assured.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

Routine ShowChests(Ref<MainDialog> main, std::vector<std::string> gachaIds) {
    if (!main || gachaIds.empty()) co_return;
    Answer<bool> opened;
    main->ShowChest(std::move(gachaIds), true, AssuredAnswer(opened));
    co_await opened;
}
Routine ShowCurrencies(Ref<MainDialog> main, CurrencyList currencies, bool showRewardCard) {
    if (!main || currencies.empty()) co_return;
    Answer<bool> seen;
    main->AddCurrencyWithRewardAnimation(PlayerCurrencyService::CombineCurrencyLists(currencies, {}),
                                         AssuredAnswer(seen), showRewardCard);
    co_await seen;
}

// The received amounts that exceed what was expected; they leave the list.
std::vector<CurrencyChange> TakeBonuses(CurrencyList& currencies, const CurrencyList& expected,
                                        const GameConfig& config) {
    std::vector<CurrencyChange> bonuses;
    CurrencyList others;
    for (const CurrencyAmount& received : std::as_const(currencies)) {
        const CurrencyAmount* plain = nullptr;
        for (const CurrencyAmount& candidate : expected) {
            if (!plain && candidate.currencyTemplateId == received.currencyTemplateId) plain = &candidate;
        }
        const CurrencyTemplate* known = config.currencies.Find(received.currencyTemplateId);
        if (known && plain && plain->amount < received.amount) {
            bonuses.push_back({known->currencyType, plain->amount, received.amount});
        } else {
            others.Add(received.Clone());
        }
    }
    currencies = others;
    return bonuses;
}

}  // namespace

Routine ShopHelper::ShowRewards_Routine(Ref<RootUI> rootUI, Rewards rewards, Action onComplete) {
    const Ref<MainDialog> main = rootUI->GetMainDialog();
    rewards.heldBack.LetGo();
    const HeldBack waiting(*rootUI->Context()->playerCurrencyService, rewards.currencies);
    if (rewards.chestsFirst) co_await ShowChests(main, rewards.gachaIds);
    waiting.LetGo();
    co_await ShowCurrencies(main, rewards.currencies, rewards.showRewardCard);
    if (!rewards.chestsFirst) co_await ShowChests(main, rewards.gachaIds);
    onComplete();
}

Routine ShopHelper::ShowMetaGameRewards_Routine(Ref<RootUI> rootUI, EventRewards rewards, Action onComplete) {
    const Ref<MainDialog> main = rootUI->GetMainDialog();
    const CurrencyList shown = PlayerCurrencyService::CombineCurrencyLists(rewards.currencies, {});
    rewards.heldBack.LetGo();
    if (main && !shown.empty()) {
        Answer<bool> seen;
        main->AddCurrencyWithMetaGameRewardAnimation(shown, rewards.bonuses, rewards.metaGameButtonPosition,
                                                     AssuredAnswer(seen));
        co_await seen;
    }
    co_await ShowChests(main, rewards.gachaIds);
    onComplete();
}

Routine ShopHelper::ShowShopCurrency_Routine(Ref<RootUI> rootUI, Shared<CurrencyAmount> currency,
                                             std::string shopSpriteName, Action onComplete,
                                             Ref<Object> particleTarget) {
    if (MainDialog* main = rootUI->GetMainDialog(); main && currency) {
        Answer<bool> seen;
        main->AddCurrencyWithRewardAnimation(*currency, AssuredAnswer(seen), shopSpriteName, true, particleTarget);
        co_await seen;
    }
    onComplete();
}

Routine ShopHelper::ShowRewardsAndCalculateBonus(Ref<RootUI> rootUI, CurrencyList currencies,
                                                 CurrencyList expectedCurrencies, Action onComplete,
                                                 std::string bonusTitle) {
    const Ref<MainDialog> main = rootUI->GetMainDialog();
    const auto bonuses = TakeBonuses(currencies, expectedCurrencies, rootUI->Context()->Config());
    const HeldBack waiting(*rootUI->Context()->playerCurrencyService, currencies);
    if (main && !bonuses.empty()) {
        Answer<bool> seen;
        main->RefreshCurrencyWithBonus(bonuses, bonusTitle, AssuredAnswer(seen));
        co_await seen;
    }
    waiting.LetGo();
    co_await ShowCurrencies(main, currencies, true);
    onComplete();
}
