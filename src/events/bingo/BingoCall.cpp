#include "events/bingo/BingoCall.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "model/EventNotes.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "net/AskServer.h"
#include "schema/event_requests.h"
#include "schema/tournaments.h"
#include "ui/RootUI.h"

namespace {

const char* const kCalled = "Progressive";

HeldBack Receive(GlobalContext& context, const MetaGameTemplate& event, const RespCallBingo& response) {
    PlayerTO& player = *context.player;
    context.playerCurrencyService->TopUpCurrency(*player.coreInfo, response.rewards);
    MetaGameProgress& progress =
        MetaGameService::GetMetaGameProgress(player, event, context.Config(), context.serverTime->NowMs());
    NoteOf(progress, kCalled).boolValue = true;
    const bool withBalls = &event.GetClass() == &BingoTournamentVersion2MetaGameTemplate::Info;
    context.analyticsHelper->LogGainCurrency("MetaGame", response.rewards, withBalls ? "BingoV2" : "BingoV1");
    return {*context.playerCurrencyService, response.rewards};
}

const char* MessageOf(CallBingoStatus status) {
    switch (status) {
        case CallBingoStatus::NoBingoGameInProgress:
            return "BingoCall_NoBingoGameInProgress";
        case CallBingoStatus::NotEnoughCurrency:
            return "BingoCall_NotEnoughCurrency";
        case CallBingoStatus::AlreadyCalledBingo:
            return "BingoCall_AlreadyCalledBingo";
        default:
            return "BingoCall_GenericFailure";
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
            if (response.status == CallBingoStatus::NoError) called.prizes = Receive(context, *event, response);
            answer(called);
        });
    AskServer(context, command, answered, {&context, [answer] { answer(Called()); }});
    return answer;
}

bool BingoCall::IsGranted(const Shared<RespCallBingo>& response) {
    return response && response->status == CallBingoStatus::NoError;
}
void BingoCall::ShowRefusal(GlobalContext& context, const Shared<RespCallBingo>& response) {
    const char* message = response ? MessageOf(response->status) : "BingoCall_GenericFailure";
    context.rootUI->Say(context.localisation->GetTranslation(message));
}
