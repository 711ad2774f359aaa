#include "events/bingo/BingoCall.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "events/base/EventRun.h"
#include "events/base/MetaGameProgressDisplayManager.h"
#include "events/base/MetaGameUI.h"
#include "game/board/MetaGameManager.h"
#include "model/EventNotes.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "net/AskServer.h"
#include "schema/event_requests.h"
#include "schema/progress.h"
#include "schema/request_types.h"
#include "schema/tournaments.h"
#include "ui/DialogQueue.h"
#include "ui/RootUI.h"
#include "ui/main/Greetings.h"

namespace {

bool IsWithPictures(const MetaGameTemplate& event) {
    return &event.GetClass() == &BingoTournamentMetaGameTemplate::Info;
}
bool IsMarket(const MetaGameTemplate& event) {
    return &event.GetClass() == &FruitLottoTournamentMetaGameTemplate::Info;
}
bool HasCalled(const MetaGameTemplate& event, const MetaGameProgress& progress) {
    return IsMarket(event) ? progress.lastClaimedLevel == 1 : BingoCall::WasGranted(progress);
}

Rewards Receive(GlobalContext& context, const MetaGameTemplate& event, const RespCallBingo& response) {
    context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, response.rewards);
    context.analyticsHelper->LogGainCurrency("MetaGame", response.rewards,
                                             IsMarket(event)         ? "FruitLotto"
                                             : IsWithPictures(event) ? "BingoV1"
                                                                     : "BingoV2");
    Rewards prizes{.heldBack = HeldBack(*context.playerCurrencyService, response.rewards)};
    const std::string points(MetaGame::Of(event)->GetAssociatedCurrencyID());
    for (const CurrencyAmount& reward : response.rewards) {
        if (reward.currencyTemplateId != points) prizes.currencies.Add(reward.Clone());
    }
    return prizes;
}

std::string MessageOf(CallBingoStatus status, bool isWithPictures) {
    const std::string family = isWithPictures ? "BingoCall_" : "BingoBallsCall_";
    switch (status) {
        case CallBingoStatus::NoBingoGameInProgress:
            return family + "NoBingoGameInProgress";
        case CallBingoStatus::NotEnoughCurrency:
            return isWithPictures ? "BingoCall_NotEnoughCurrency" : "MetaGame_NotEnoughCurrency";
        case CallBingoStatus::AlreadyCalledBingo:
            return family + "AlreadyCalledBingo";
        default:
            return family + "GenericFailure";
    }
}

}  // namespace

bool BingoCall::WasGranted(const MetaGameProgress& progress) {
    return NoteOf(progress, EventNote::Progressive).boolValue;
}
bool BingoCall::IsDue(GlobalContext& context, const MetaGameTemplate& event) {
    const auto* market = dynamic_cast<const FruitLottoTournamentMetaGameTemplate*>(&event);
    const int32_t needed =
        market ? int32_t{market->currencyAmountRequiredToCallBingo} : MetaGame::Of(event)->PointsOfFullCard();
    const bool isRunning =
        MetaGameService::IsInProgress(*context.player, context.Config(), event, context.serverTime->NowMs());
    return needed > 0 && isRunning &&
           AmountOf(*context.player->coreInfo, MetaGame::Of(event)->GetAssociatedCurrencyID()) >= needed &&
           !HasCalled(event, ProgressOf(context, event));
}

static void OpenToCall(GlobalContext& context, const std::string& eventId, const Action& whenClosed) {
    const MetaGameTemplate* event = context.Config().GetMetaGameById(eventId);
    if (event && BingoCall::IsDue(context, *event)) {
        MetaGameUI::Of(*event)->ShowMetaGameDialog(context, {.onClosed = whenClosed});
    }
}
// Once the points are there and nothing else is open. Columns that are full may have opened the market already.
static Routine OpenWhenSeen(Ref<GlobalContext> context, std::string eventId) {
    constexpr const char* kMarket = "FruitLottoDialog";
    co_await MetaGameManager::UntilBoardMayOpen(context, kMarket);
    if (!context->rootUI->IsDialogOpen(kMarket)) OpenToCall(*context, eventId, {});
}

// Opens cards when they are full, and at the next login if they were left before the call: each player who calls bingo
// earlier takes a better prize.
static void OpenFullCards(GlobalContext& context) {
    for (const MetaGameTemplate* event :
         MetaGameService::GetAllInProgressMetaGames(*context.player, context.Config(), context.serverTime->NowMs())) {
        if (!BingoCall::IsDue(context, *event)) continue;
        const auto open = [&context, id = event->id.str()](const Action& whenClosed) {
            OpenToCall(context, id, whenClosed);
        };
        context.dialogQueue->AddPopupToQueueForPage({&context, open}, MainDialogPageType::Merge);
    }
    MetaGameProgressDisplayManager& buttons = MetaGameManager::Of(context)->displayManager();
    const auto gained = [&context, &buttons, opening = RoutineHandle()](const MetaGameTemplate& event) mutable {
        if (opening.Running() || !BingoCall::IsDue(context, event)) return;
        opening = buttons.StartLastingRoutine(OpenWhenSeen(&context, event.id.str()));
    };
    buttons.onGained.Add({&buttons, gained});
}
GREETING(55, OpenFullCards)

bool BingoCall::IsUnderWay(GlobalContext& context, const MetaGameTemplate& event, Action whenOver) {
    return IsAwaited(context, event.id, {GameRequestType::CallBingo}, std::move(whenOver));
}
Answer<BingoCall::Called> BingoCall::Send(GlobalContext& context, const MetaGameTemplate& event) {
    Answer<Called> answer;
    const auto command = std::make_shared<CallBingoCommand>();
    command->request.bingoMetaGameId = event.id;
    const Callback<const RespCallBingo&> answered(
        &context, [&context, event = event.Clone(), answer](const RespCallBingo& response) {
            Called called{response.Clone(), {}};
            MetaGameProgress& progress = ProgressOf(context, *event);
            if (HasCalled(*event, progress))
                called.response->status = CallBingoStatus::AlreadyCalledBingo;  // paid once
            const bool isGranted = IsGranted(called.response);
            if (isGranted) {
                called.prizes = Receive(context, *event, response);
                called.unseen = ShowUnlessSeen(context, called.prizes);
            }
            if (isGranted || response.status == CallBingoStatus::AlreadyCalledBingo) {  // its answer may have been lost
                if (IsMarket(*event))
                    progress.lastClaimedLevel = 1;
                else
                    NoteOf(progress, EventNote::Progressive).boolValue = true;
            }
            answer(called);
        });
    AskServer(context, command, answered, {&context, [answer] { answer(Called()); }});
    return answer;
}

void BingoCall::ShowRefusal(GlobalContext& context, const MetaGameTemplate& event,
                            const Shared<RespCallBingo>& response, const Action& close) {
    if (!response && IsOver(context, event)) return;  // the screen says so, and its result follows
    const CallBingoStatus status = response ? response->status : CallBingoStatus(-1);
    context.rootUI->Say(context.localisation->GetTranslation(MessageOf(status, IsWithPictures(event))),
                        response ? close : Action());
}
