// For requests that cost something or change the player's record. The answer counts whenever it comes, also when nobody
// waits any more, and what was paid comes back when the server says no, however late.
//
//     if (!PayFor(*globalContext, *command, CurrencyType::ScratchCard, 1)) return ShowShop();
//     AskServer(*globalContext, command, {globalContext, [](const RespPlayScratchCard& response) { ... }}, onFailed);
//
// The callback adds to the record all that the answer brings. With a `status` other than NoError the price is back
// already. `onFailed` runs when the server refuses, or has been silent for long though the connection holds: then the
// answer may still come.
#pragma once

#include "app/GameRpcService.h"
#include "app/GlobalContext.h"
#include "net/AuditedCurrencies.h"
#include "net/BackEndServiceCommand.h"
#include "schema/request_types.h"

// ---- The price. It belongs to the request from here on.

bool TakePrice(GlobalContext& context, const CurrencyList& price);      // all of it, or false
void GiveBack(GlobalContext& context, BackEndServiceCommand& command);  // for answers that refuse without a `status`

// False: the player cannot pay, and nothing has changed. Requests that tell the balances around it are filled in.
template <class Req, class Resp, GameRequestType Type>
[[nodiscard]] bool PayFor(GlobalContext& context, GameServiceCommand<Req, Resp, Type>& command,
                          const CurrencyList& price) {
    const AuditedCurrencies currencies(context.player->coreInfo->currencies);
    if (!TakePrice(context, price)) return false;
    if constexpr (requires { command.request.currenciesBefore; }) currencies.Tell(command.request);
    command.price = price;
    command.onFailure = {&context, [&context, &command] { GiveBack(context, command); }};
    return true;
}
template <class Command>
[[nodiscard]] bool PayFor(GlobalContext& context, Command& command, const CurrencyId& currency, int64_t amount) {
    return PayFor(context, command, ListOf(currency, amount));
}

// ---- The question

struct AskedRequests {  // those of this login that wait for an answer
    struct Asked {
        std::weak_ptr<BackEndServiceCommand> command;
        std::string eventId;
        int64_t timeMs = 0;
    };
    std::vector<Asked> all;
};

// While an answer is due, nothing may be settled that it will change in the record.
bool IsAnswerDue(const GlobalContext& context);
bool IsAnswerDueSince(const GlobalContext& context, int64_t timeMs);         // to what was asked before then
bool IsAnswerDueIn(const GlobalContext& context, std::string_view eventId);  // to a move in that event's game
void NoteAsked(const GlobalContext& context, const std::shared_ptr<BackEndServiceCommand>& command,
               std::string_view eventId);
CurrencyList PricesOfAsked(const GlobalContext& context);
// Null: no answer is due to such a request, or to one that asks for the same.
std::shared_ptr<BackEndServiceCommand> FindAsked(const GlobalContext& context, GameRequestType type);
std::shared_ptr<BackEndServiceCommand> FindAsked(const GlobalContext& context, const BackEndServiceCommand& same);
// False: no answer to such a move is due in that event's game. Otherwise the action runs when it has come, or after a
// while.
bool IsAwaited(GlobalContext& context, std::string_view eventId, std::initializer_list<GameRequestType> moves,
               Action whenOver);
Routine UntilOver(std::shared_ptr<BackEndServiceCommand> command);  // or for as long as a player waits
Routine TellWithoutAnswer(Ref<GlobalContext> context, std::shared_ptr<BackEndServiceCommand> command, Action onFailed);

template <class Req>
std::string_view EventAskedAbout(const Req& request) {  // empty: it is about none
    if constexpr (requires { request.metaGameId; }) {
        return request.metaGameId;
    } else if constexpr (requires { request.bingoMetaGameId; }) {
        return request.bingoMetaGameId;
    } else {
        return {};
    }
}

template <class Req, class Resp, GameRequestType Type>
void AskServer(GlobalContext& context, const std::shared_ptr<GameServiceCommand<Req, Resp, Type>>& command,
               Callback<const Resp&> apply, Action onFailed) {
    command->onResponse = {&context,
                           [&context, asked = command.get(), apply = std::move(apply)](const Shared<Resp>& response) {
                               if constexpr (requires { decltype(Resp::status)::NoError; }) {
                                   const bool isDone = response->status == decltype(Resp::status)::NoError;
                                   if (!isDone) GiveBack(context, *asked);
                               }
                               apply(*response);
                           }};
    context.gameRpcService->ExecuteCmd(command);
    NoteAsked(context, command, EventAskedAbout(command->request));
    if (onFailed) context.StartRoutine(TellWithoutAnswer(&context, command, std::move(onFailed)));
}

template <class Resp>
bool IsGranted(const Shared<Resp>& response) {
    return response && response->status == decltype(Resp::status)::NoError;
}
// For a routine that awaits the answer; null: there is none. Only one that grants the request is applied.
//
//     const auto apply = [](const RespPlayPickMeta& response) { ... };
//     Answer<Shared<RespPlayPickMeta>> answer = AskServer(*globalContext, command, apply);
//     const Shared<RespPlayPickMeta> response = co_await answer;
//
// Asking the same again only waits for the first answer: the server would do it twice.
template <class Req, class Resp, GameRequestType Type, class Apply>
Answer<Shared<Resp>> AskServer(GlobalContext& context,
                               const std::shared_ptr<GameServiceCommand<Req, Resp, Type>>& command, Apply apply) {
    Answer<Shared<Resp>> answer;
    const Action unanswered(&context, [answer] { answer(nullptr); });
    if (const auto asked =
            std::static_pointer_cast<GameServiceCommand<Req, Resp, Type>>(FindAsked(context, *command))) {
        GiveBack(context, *command);
        asked->onResponse = {&context, [apply = asked->onResponse, answer](const Shared<Resp>& response) {
                                 apply(response);
                                 answer(response);
                             }};
        context.StartRoutine(TellWithoutAnswer(&context, asked, unanswered));
        return answer;
    }
    const auto answered = [apply = std::move(apply), answer](const Resp& told) {
        const Shared<Resp> response = told.Clone();
        if (IsGranted(response)) apply(*response);
        answer(response);
    };
    AskServer(context, command, {&context, answered}, unanswered);
    return answer;
}
