#include "ui/rewards/ShowRewards.h"

#include "app/GlobalContext.h"
#include "config/GameConfig.h"
#include "engine/core/After.h"
#include "engine/core/Assured.h"
#include "schema/config.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/currency/ParticleCurrencyAnimator.h"

namespace {

OpenChests openChests = nullptr;

Routine UntilLanded(Ref<GlobalContext> context) {
    while (AreRewardsShown(*context)) co_await NextFrame{};
}
Routine ShowChests(Ref<GlobalContext> context, std::vector<std::string> gachaIds) {
    if (gachaIds.empty()) co_return;
    co_await UntilLanded(context);
    if (!context->rootUI->GetMainDialog()) co_return;
    Answer<bool> opened;
    openChests(*context, std::move(gachaIds), AssuredAnswer(opened));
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

bool AreRewardsShown(const GlobalContext& context) {
    const ParticleCurrencyAnimator* flights = context.particleCurrencyAnimator.get();
    return context.rootUI->IsDialogOpen("RewardDialog") || (flights && flights->IsFlying());
}

void OpenRewardedChestsBy(OpenChests open) {
    openChests = open;
}

Routine UntilRewardsSeen(Ref<GlobalContext> context, Rewards rewards) {
    const Ref<MainDialog> main = context->rootUI->GetMainDialog();
    if (rewards.heldBack.IsForgotten(*context->playerCurrencyService)) rewards.currencies = {};
    rewards.heldBack.LetGo();
    const HeldBack waiting(*context->playerCurrencyService, rewards.currencies);
    if (rewards.chestsFirst) co_await ShowChests(context, rewards.gachaIds);
    waiting.LetGo();
    co_await ShowCurrencies(main, rewards.currencies, rewards.showRewardCard);
    if (!rewards.chestsFirst) co_await ShowChests(context, rewards.gachaIds);
}
void ShowRewards(GlobalContext& context, Rewards rewards, Action whenSeen) {
    context.coroutineRepository->StartRoutine(
        After(UntilRewardsSeen(&context, std::move(rewards)), std::move(whenSeen)));
}

Routine UntilEventRewardsSeen(Ref<GlobalContext> context, EventRewards rewards) {
    const Ref<MainDialog> main = context->rootUI->GetMainDialog();
    const CurrencyList shown = PlayerCurrencyService::CombineCurrencyLists(rewards.currencies, {});
    rewards.heldBack.LetGo();
    if (main && !shown.empty()) {
        Answer<bool> seen;
        main->AddCurrencyWithMetaGameRewardAnimation(shown, rewards.bonuses, rewards.metaGameButtonPosition,
                                                     AssuredAnswer(seen));
        co_await seen;
        co_await UntilLanded(context);
    }
    co_await ShowChests(context, rewards.gachaIds);
}

void ShowPurchase(GlobalContext& context, const CurrencyAmount& currency, const std::string& shopSpriteName,
                  Action whenSeen, Ref<Object> particleTarget) {
    MainDialog* main = context.rootUI->GetMainDialog();
    if (!main) return whenSeen();
    main->AddCurrencyWithRewardAnimation(currency, Assured(std::move(whenSeen)), shopSpriteName, true, particleTarget);
}

static Routine ShowBonusesThenRest(Ref<GlobalContext> context, Ref<MainDialog> main,
                                   std::vector<CurrencyChange> bonuses, CurrencyList others, HeldBack waiting,
                                   Action whenSeen) {
    if (!bonuses.empty()) {
        Answer<bool> seen;
        main->RefreshCurrencyWithBonus(bonuses, {}, AssuredAnswer(seen));
        co_await seen;
    }
    waiting.LetGo();
    co_await ShowCurrencies(main, others, true);
    co_await UntilLanded(context);
    whenSeen();
}
void ShowRewardsWithBonus(GlobalContext& context, CurrencyList currencies, const CurrencyList& expected,
                          Action whenSeen) {
    MainDialog* main = context.rootUI->GetMainDialog();
    if (!main) return whenSeen();
    const auto bonuses = TakeBonuses(currencies, expected, context.Config());
    const HeldBack waiting(*context.playerCurrencyService, currencies);
    context.coroutineRepository->StartRoutine(
        ShowBonusesThenRest(&context, main, bonuses, currencies, waiting, std::move(whenSeen)));
}
