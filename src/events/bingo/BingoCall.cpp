#include "events/bingo/BingoCall.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "events/base/EventRun.h"
#include "model/EventNotes.h"
#include "model/MetaGame.h"
#include "model/PlayerCurrencyService.h"
#include "net/AskServer.h"
#include "schema/event_requests.h"
#include "schema/progress.h"
#include "schema/tournaments.h"
#include "ui/RootUI.h"

namespace {

const char* const kCalled = "Progressive";

bool IsWithBalls(const MetaGameTemplate& event) {
    return &event.GetClass() == &BingoTournamentVersion2MetaGameTemplate::Info;
}

Rewards Receive(GlobalContext& context, const MetaGameTemplate& event, const RespCallBingo& response) {
    context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, response.rewards);
    context.analyticsHelper->LogGainCurrency("MetaGame", response.rewards, IsWithBalls(event) ? "BingoV2" : "BingoV1");
    Rewards prizes{.heldBack = HeldBack(*context.playerCurrencyService, response.rewards)};
    const std::string points(MetaGame::Of(event)->GetAssociatedCurrencyID());
    for (const CurrencyAmount& reward : response.rewards) {
        if (reward.currencyTemplateId != points) prizes.currencies.Add(reward.Clone());
    }
    return prizes;
}

const char* MessageOf(CallBingoStatus status, bool isWithBalls) {
    switch (status) {
        case CallBingoStatus::NoBingoGameInProgress:
            return isWithBalls ? "BingoBallsCall_NoBingoGameInProgress" : "BingoCall_NoBingoGameInProgress";
        case CallBingoStatus::NotEnoughCurrency:
            return isWithBalls ? "MetaGame_NotEnoughCurrency" : "BingoCall_NotEnoughCurrency";
        case CallBingoStatus::AlreadyCalledBingo:
            return isWithBalls ? "BingoBallsCall_AlreadyCalledBingo" : "BingoCall_AlreadyCalledBingo";
        default:
            return isWithBalls ? "BingoBallsCall_GenericFailure" : "BingoCall_GenericFailure";
    }
}

}  // namespace

bool BingoCall::WasGranted(const MetaGameProgress& progress) {
    const AdditionalMetaProgressInfo* called = progress.additionalProgressInfo.Find(kCalled);
    return called && called->boolValue;
}

Answer<BingoCall::Called> BingoCall::Send(GlobalContext& context, const MetaGameTemplate& event) {
    Answer<Called> answer;
    const auto command = std::make_shared<CallBingoCommand>();
    command->request.bingoMetaGameId = event.id;
    const Callback<const RespCallBingo&> answered(
        &context, [&context, event = event.Clone(), answer](const RespCallBingo& response) {
            Called called{response.Clone(), {}};
            const bool isGranted = response.status == CallBingoStatus::NoError;
            if (isGranted) {
                called.prizes = Receive(context, *event, response);
                called.unseen = ShowUnlessSeen(context, called.prizes);
            }
            if (isGranted || response.status == CallBingoStatus::AlreadyCalledBingo) {  // no answer may have come then
                NoteOf(ProgressOf(context, *event), kCalled).boolValue = true;
            }
            answer(called);
        });
    AskServer(context, command, answered, {&context, [answer] { answer(Called()); }});
    return answer;
}

bool BingoCall::IsGranted(const Shared<RespCallBingo>& response) {
    return response && response->status == CallBingoStatus::NoError;
}
void BingoCall::ShowRefusal(GlobalContext& context, const MetaGameTemplate& event,
                            const Shared<RespCallBingo>& response) {
    const CallBingoStatus status = response ? response->status : CallBingoStatus(-1);
    context.rootUI->Say(context.localisation->GetTranslation(MessageOf(status, IsWithBalls(event))));
}
