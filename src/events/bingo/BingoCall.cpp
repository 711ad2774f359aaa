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
#include "ui/RootUI.h"

namespace {

const char* const kCalled = "Progressive";

void Receive(GlobalContext& context, const MetaGameTemplate& event, const RespCallBingo& response) {
    PlayerTO& player = *context.player;
    context.playerCurrencyService->TopUpCurrency(*player.coreInfo, response.rewards);
    MetaGameProgress& progress =
        MetaGameService::GetMetaGameProgress(player, event, context.Config(), context.serverTime->NowMs());
    NoteOf(progress, kCalled).boolValue = true;
    context.analyticsHelper->LogGainCurrency("MetaGame", response.rewards, event.id.str());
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

Answer<Shared<RespCallBingo>> BingoCall::Send(GlobalContext& context, const MetaGameTemplate& event) {
    Answer<Shared<RespCallBingo>> answer;
    const auto command = std::make_shared<CallBingoCommand>();
    command->request.bingoMetaGameId = event.id;
    const Callback<const RespCallBingo&> answered(
        &context, [&context, event = event.Clone(), answer](const RespCallBingo& response) {
            if (response.status == CallBingoStatus::NoError) Receive(context, *event, response);
            answer(response.Clone());
        });
    AskServer(context, command, answered, {&context, [answer] { answer(nullptr); }});
    return answer;
}

bool BingoCall::IsGranted(const Shared<RespCallBingo>& response) {
    return response && response->status == CallBingoStatus::NoError;
}
void BingoCall::ShowRefusal(GlobalContext& context, const Shared<RespCallBingo>& response) {
    const char* message = response ? MessageOf(response->status) : "BingoCall_GenericFailure";
    context.rootUI->Say(context.localisation->GetTranslation(message));
}
