// A turn of the platform game. The record has all of it as soon as the answer is here; this shows it, and whoever
// leaves in the middle loses nothing.
#include "app/GlobalContext.h"
#include "config/GameConfig.h"
#include "engine/core/Assured.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "events/journey/PlatformGameDialog.h"
#include "events/journey/PlatformGameView.h"
#include "events/journey/PrizeWheel.h"
#include "schema/event_games.h"
#include "shop/MiniGameShop.h"
#include "ui/SimpleDialog.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/currency/ParticleCurrencyAnimator.h"
#include "ui/currency/PassingBalances.h"
#include "ui/rewards/RewardDialog.h"
#include "ui/rewards/ShowRewards.h"
#include "ui/widgets/displays/SliderController.h"

using PlatformActions::Refusal;
using PlatformActions::Turn;

void PlatformGameDialog::OnSpinClicked() {
    if (turning.Running() || !view->InteractionEnabled()) return;
    const bool isSent =
        PlatformActions::Spin(*globalContext, *event, Callback<const Turn&>::To<&PlatformGameDialog::OnAnswered>(this),
                              Callback<Refusal>::To<&PlatformGameDialog::OnRefused>(this));
    if (isSent) {
        StartTurn();
    } else {
        RefreshButtons();
    }
}
void PlatformGameDialog::OnAnswered(const Turn& turn) {
    answers.push_back(turn);
    if (!turning.Running()) StartTurn();  // an answer that nobody waited for any more
}
void PlatformGameDialog::OnRefused(Refusal reason) {
    if (turning.Running() && answers.empty()) refusal = reason;
}
void PlatformGameDialog::StartTurn() {
    refusal = {};
    turning = StartRoutine(PlayTurns());
    RefreshButtons();
}

Routine PlatformGameDialog::PlayTurns() {
    do {
        prizeWheel->Spin();
        while (answers.empty() && !refusal) co_await NextFrame{};
        Routine rest = answers.empty() ? StopWheel(0) : PlayAnswer();
        co_await std::move(rest);
    } while (!answers.empty());
    turning = {};
    RefreshButtons();
    const std::optional<Refusal> reason = std::exchange(refusal, {});
    if (!reason) co_return;
    if (*reason == Refusal::NoSpins) co_return OpenShop();
    ShowMessage(*reason == Refusal::EventIsOver ? "MetaGame_Invalid" : "Christmas_GenericFailure");
}
Routine PlatformGameDialog::PlayAnswer() {
    const Turn turn = answers.front();
    answers.pop_front();
    refusal = {};  // the answer has come after all
    co_await StopWheel(PlaceOf(turn));
    Routine play = PlatformGame::HasReachedBoss(*event, turn.from) ? Fight(turn) : Move(turn);
    co_await std::move(play);
}
Routine PlatformGameDialog::StopWheel(int place) {
    prizeWheel->StopSpinning(place);
    while (prizeWheel->IsTurning()) co_await NextFrame{};
}

// ---- On the way

Routine PlatformGameDialog::Move(Turn turn) {
    for (int32_t platform = turn.from; platform <= turn.to; ++platform) {
        if (platform > turn.from) {
            co_await view->JumpTo(platform);
            UpdateProgress(platform);
        }
        if (!turn.IsPaidAt(platform)) continue;
        turn.unseen[platform].CallOff();
        co_await Collect(platform, turn.heldBack[platform]);
    }
    view->EndJump(false);
    if (isAtBoss || !PlatformGame::HasReachedBoss(*event, turn.to)) co_return;
    stage->SetTrigger("BossMode");
    co_await view->EnterBossMode();
}

// One currency is picked up in passing; for a gift the hero rests until the player has taken it.
Routine PlatformGameDialog::Collect(int32_t number, HeldBack waiting) {
    constexpr double kToSeeIt = 1;
    PlatformGamePlatform* platform = view->GetPlatform(number);
    const MetaGameReward* reward = event->passPlatformRewards.Find(number);
    if (!platform || !reward) co_return;
    const CurrencyList won = PlatformActions::RewardsOf(*globalContext, *event, *reward);
    const Ref<PlatformGamePlatform> floe = platform;
    floe->CollectReward();
    if (won.size() < 2) {
        waiting.LetGo();
        for (const CurrencyAmount& amount : won) {
            FlyTo(amount, floe->RewardPlace());
            globalContext->rootUI->Open<RewardDialog>(AmountAlone{.currency = amount, .minNumberToShow = 0});
        }
        co_return;
    }
    view->EndJump(true);
    co_await Wait{kToSeeIt};
    co_await ShowWinnings(won, waiting);
    floe->RemoveRewardsAfterCollection();
}

// In cards, until the player has collected them: then they fly to their counters.
Routine PlatformGameDialog::ShowWinnings(CurrencyList won, HeldBack waiting) {
    const Action fly(this, [this, won, waiting] {
        waiting.LetGo();
        for (const CurrencyAmount& amount : won) FlyTo(amount, *object);
    });
    Answer<bool> taken;
    globalContext->rootUI->Open<RewardDialog>(
        won, RewardCallbacks{.onConfirmPressed = fly, .onAnimationFinished = AssuredAnswer(taken)});
    co_await taken;
}

void PlatformGameDialog::FlyTo(const CurrencyAmount& won, Object& source) {
    constexpr int64_t kFewestParticles = 20, kAmountOfEach = 1000;
    const CurrencyTemplate* currency = globalContext->Config().GetCurrencyById(won.currencyTemplateId);
    CurrencyDisplay* display = currency ? currencyDisplays.GetCurrencyDisplay(currency->currencyType) : nullptr;
    if (!display) return;
    for (const auto& visitor : visitors) {
        if (visitor->Type() == currency->currencyType) visitor->Stay();
    }
    const HeldBack flying(*globalContext->playerCurrencyService, won);
    const Action arrived(this, [flying] { flying.LetGo(); });
    const int64_t particles = std::max(won.amount / kAmountOfEach, kFewestParticles);
    if (!globalContext->particleCurrencyAnimator->AddCurrency(
            &source, display->Icon(), currency->currencyType,
            static_cast<int>(std::min<int64_t>(particles, ParticleCurrencyAnimator::MaxParticles)), arrived)) {
        arrived();
    }
}

// ---- At its end

Routine PlatformGameDialog::Fight(Turn turn) {
    bossHealthSlider->Set(PlatformGame::GetCurrentBossHealth(*event, turn.to),
                          {.animationDelayTime = updateDelayAfterBossAttack});
    co_await view->AttackBoss(turn.amount);
    if (turn.to >= 0) {
        constexpr double kUntilItAnswers = .35;
        co_await Wait{kUntilItAnswers};
        view->FightBack();
        co_return;
    }
    co_await ShowEndOfLevel(turn);
}

Routine PlatformGameDialog::ShowEndOfLevel(Turn turn) {
    constexpr double kNewWheel = 1, kCheer = 1.9, kEnjoy = .6, kCount = 1.5;
    closeButton->SetInteractable(false);
    co_await view->PlayBossDestroyedAnimation();
    stage->SetTrigger("EndOfLevel");
    co_await Wait{kNewWheel};
    prizeWheel->Spin();
    co_await StopWheel(0);
    co_await view->PlayEndOfLevelAnimation();
    co_await Wait{kCheer};
    stage->SetTrigger("Chest");
    co_await view->ShowEndOfLevelChest();
    co_await Wait{kEnjoy};
    if (event->finalBossReward) {
        const CurrencyList won = PlatformActions::RewardsOf(*globalContext, *event, *event->finalBossReward);
        turn.unseen[Turn::kBoss].CallOff();
        co_await ShowWinnings(won, turn.heldBack[Turn::kBoss]);
        while (AreRewardsShown(*globalContext)) co_await NextFrame{};  // the balances leave with the end
        co_await Wait{kCount};
    }
    stage->SetTrigger("TheEnd");
    completeDialog->object->SetActive(true);
    completeDialog->Init(Translate("Christmas_CompleteTitle"), Translate("Christmas_CompleteText"));
    completeDialog->SetButtonLabel(Translate("Christmas_TheEnd"));
    completeDialog->Closed.Add({this, [this](const std::string&) { Close(); }});
}
