#include "game/board/mysterybox/MysteryBoxDialog.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GameLogger.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "engine/core/Assured.h"
#include "engine/ui/Animator.h"
#include "game/board/items/MergeItemService.h"
#include "game/board/mysterybox/FruitMachineMiniGameUI.h"
#include "game/board/mysterybox/MiniGameService.h"
#include "game/combat/AttackRaidCrateTransition.h"
#include "game/combat/AttackRaidService.h"
#include "model/PlayerCurrencyService.h"
#include "net/AskServer.h"
#include "schema/mini_game_requests.h"
#include "schema/request_types.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/Greetings.h"
#include "ui/rewards/ShowRewards.h"

UI_TEMPLATE(MysteryBoxDialog, fruitMachine)
UI_TRIGGERS(MysteryBoxDialog, animator, {"Open", {}}, {"Close", {"CloseImmediate"}})

// ---- From the board, or after a restart

void GoOnWithGame(GlobalContext& context) {
    if (!context.miniGameService->FindInProgressMiniGameTicket()) return;
    const auto playOn = [&context](const Action& whenClosed) { MysteryBoxDialog::Resume(context, whenClosed); };
    context.dialogQueue->AddPopupToQueueForPage({&context, playOn}, MainDialogPageType::Merge);
}
GREETING(50, GoOnWithGame)
// Not at once, and less and less often: as long as the server says nothing the player has other things to do.
static Routine GoOnSoon(Ref<GlobalContext> context) {
    double& pause = context->miniGameService->secondsToNextTry;
    co_await Wait{std::exchange(pause, 2 * pause)};
    GoOnWithGame(*context);
}

void MysteryBoxDialog::Redeem(GlobalContext& context, const Position& ticketItem, Action whenRedeemed) {
    if (context.attackRaidService->ResumeWaiting()) return;  // the box may hold another fight
    AttackRaidService::NoteBet(1);
    const Ref dialog = context.rootUI->Open<MysteryBoxDialog>();
    if (!dialog) return;
    const auto command = std::make_shared<RedeemMiniGameTicketCommand>();
    command->request.itemPosition = ticketItem.Clone();
    const auto answered = [&context, dialog, whenRedeemed](const RespRedeemMiniGameTicket& response) {
        const bool isRedeemed = response.status == RedeemMiniGameTicketStatus::NoError && response.miniGameTicketInfo;
        if (isRedeemed) {
            context.miniGameService->Keep(*response.miniGameTicketInfo);
            context.analyticsHelper->LogMysteryBox("redeem_ticket");
            whenRedeemed();
        }
        if (!dialog) return GoOnWithGame(context);  // the box has closed meanwhile
        if (isRedeemed) {
            dialog->InitAndPlayMinigame(*response.miniGameTicketInfo);
        } else {
            dialog->OnFail();
        }
    };
    const auto failed = [&context, dialog] {
        constexpr const char* kFailure = "Failed to Redeem MiniGameTicket. Response failed";
        if (context.IsProduction()) {
            GameLogger::Error(GameLogger::GeneralError, kFailure);
        } else {
            GameLogger::Warn(kFailure);
        }
        if (dialog) dialog->OnFail();
    };
    AskServer(context, command, {&context, answered}, {&context, failed});
}

void MysteryBoxDialog::Resume(GlobalContext& context, Action whenClosed) {
    const Action closed = Assured(std::move(whenClosed));
    const MiniGameTicketInfo* ticket = context.miniGameService->FindInProgressMiniGameTicket();
    MysteryBoxDialog* dialog = ticket ? context.rootUI->Open<MysteryBoxDialog>() : nullptr;
    if (!dialog) return;
    dialog->onClosed = closed;
    dialog->InitAndPlayMinigame(*ticket);
}

void MysteryBoxDialog::InitAndPlayMinigame(const MiniGameTicketInfo& ticket) {
    miniGameId = protobuf::NameOf(ticket.miniGameType);
    const MiniGameTemplate* machine = globalContext->Config().miniGames.Find(miniGameId);
    if (!machine) return Close();
    // An answer that is still due brings the box back. Asking again would pay for another run.
    using enum GameRequestType;
    if (FindAsked(*globalContext, PlayMiniGame) || FindAsked(*globalContext, ClaimMiniGameReward)) return OnFail();
    fruitMachine->onComplete.Add<&MysteryBoxDialog::ClaimReward>(this);
    fruitMachine->onFail.Add<&MysteryBoxDialog::OnFail>(this);
    fruitMachine->Init(*globalContext, *machine);
    animator->SetTrigger("Open");
}

void MysteryBoxDialog::OnClosed() {
    std::exchange(afterwards, {})();
    std::exchange(onClosed, {})();
}
void MysteryBoxDialog::OnFail() {
    globalContext->rootUI->Say(Translate("TimeOut_No_Reponse"));
    globalContext->StartRoutine(GoOnSoon(globalContext));
    CloseImmediate();
}

// ---- The prize. It is the player's at once, and shown when the box is gone.

static Rewards RewardsIn(const GlobalContext& context, const RespClaimMiniGameReward& prize) {
    Rewards rewards{.currencies = prize.currenciesRewarded,
                    .heldBack = HeldBack(*context.playerCurrencyService, prize.currenciesRewarded),
                    .chestsFirst = true};
    for (const protobuf::Str& chest : prize.rewardChests) rewards.gachaIds.emplace_back(chest);
    return rewards;
}

void MysteryBoxDialog::ClaimReward() {
    // The server must know which cells are free: a crate may come with the answer.
    globalContext->mergeItemService->SendMoveOrGenerateMergeItemsAudit();
    const auto command = std::make_shared<ClaimMiniGameReward>();
    command->request.miniGameId = miniGameId;
    const auto answered = [context = globalContext, self = Ref(this)](const RespClaimMiniGameReward& prize) {
        if (prize.status != ClaimMiniGameRewardStatus::NoError) {
            if (self) self->OnFail();
            return;
        }
        context->miniGameService->Credit(prize);
        if (self) return self->HandOut(prize);
        const GameState fight = prize.gameStateAfterClaiming;
        if (fight == GameState::Base) {
            ShowRewards(*context, RewardsIn(*context, prize));
        } else {
            context->attackRaidService->FightWhenFree(fight, 1);
        }
    };
    AskServer(*globalContext, command, {globalContext.get(), answered}, Action::To<&MysteryBoxDialog::OnFail>(this));
}

void MysteryBoxDialog::HandOut(const RespClaimMiniGameReward& prize) {
    if (const GameState fight = prize.gameStateAfterClaiming; fight != GameState::Base) {
        afterwards = {globalContext.get(),
                      [context = globalContext, fight] { context->attackRaidService->ChangeGameState(fight); }};
        return Close();
    }
    const Rewards rewards = RewardsIn(*globalContext, prize);
    const Action show(globalContext.get(), [context = globalContext, rewards] {
        if (rewards.currencies.empty() && rewards.gachaIds.empty()) return;
        ShowRewards(*context, rewards);
    });
    if (prize.rewardCrates.empty()) {
        afterwards = show;
        return Close();
    }
    const Action behindIt(this, [this] {
        if (MainDialog* main = globalContext->rootUI->GetMainDialog()) {
            main->SetPageImmediate(MainDialogPageType::Merge);  // the crates fly there
        }
        CloseImmediate();
    });
    globalContext->rootUI->Open<AttackRaidCrateTransition>(behindIt, prize.rewardCrates, show);
}
