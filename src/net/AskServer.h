// For answers that change the player's record: they are applied whenever they come, also when nobody waits any more.
//
//     AskServer(*globalContext, command, {globalContext, [](const RespMoveLand& response) { ... }}, onFailed);
//
// `onFailed` runs when the server refuses, or when the player has waited long enough. Then the answer may still come.
#pragma once

#include "app/GlobalContext.h"
#include "net/BackEndServiceCommand.h"
#include "net/GameRpcService.h"

template <class Command>
Routine TellWithoutAnswer(std::shared_ptr<Command> command, Action onFailed) {
    constexpr double kPatienceSeconds = 20;  // with all attempts to send it again
    co_await command->Reply(kPatienceSeconds);
    if (!command->response) onFailed();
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
