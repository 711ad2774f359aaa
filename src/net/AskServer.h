// For answers that change the player's record: they are applied whenever they come, also when nobody waits any more.
//
//     AskServer(*globalContext, command, {globalContext, [](const RespMoveLand& response) { ... }}, onFailed);
//
// `onFailed` runs when the server refuses, or when the player has waited long enough. Then the answer may still come.
#pragma once

#include "app/GlobalContext.h"
#include "net/BackEndServiceCommand.h"
#include "net/GameRpcService.h"

// Not by Reply: whoever gives that up abandons the command, and a new connection then leaves it out.
inline Routine TellWithoutAnswer(std::shared_ptr<BackEndServiceCommand> command, Action onFailed) {
    constexpr double kPatienceSeconds = 20, kStepSeconds = 0.1;
    for (double waited = 0; waited < kPatienceSeconds && !command->IsOver(); waited += kStepSeconds) {
        co_await Wait{kStepSeconds};
    }
    if (!command->IsAnswered()) onFailed();
}

template <class Req, class Resp, GameRequestType Type>
void AskServer(GlobalContext& context, const std::shared_ptr<GameServiceCommand<Req, Resp, Type>>& command,
               Callback<const Resp&> apply, Action onFailed) {
    command->onResponse = {&context, [asked = command.get(), apply = std::move(apply)](const Shared<Resp>& response) {
                               apply(*response);
                               asked->Credited();
                           }};
    context.gameRpcService->ExecuteCmd(command);
    if (onFailed) context.StartRoutine(TellWithoutAnswer(command, std::move(onFailed)));
}
