#include "net/AskServer.h"

#include "app/ServerTime.h"
#include "engine/core/After.h"
#include "engine/core/Contains.h"

bool TakePrice(GlobalContext& context, const CurrencyList& price) {
    PlayerCoreTO& core = *context.player->coreInfo;
    const PlayerCurrencyService& balances = *context.playerCurrencyService;
    return balances.HasEnoughCurrency(core, price) && balances.ConsumeCurrencies(core, price);
}

void GiveBack(GlobalContext& context, BackEndServiceCommand& command) {
    const CurrencyList price = std::exchange(command.price, {});
    context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, price);
}

using Asked = AskedRequests::Asked;

static std::vector<Asked>& UnderWay(const GlobalContext& context) {
    std::vector<Asked>& all = context.askedRequests->all;
    std::erase_if(all, [](const Asked& one) {
        const auto command = one.command.lock();
        return !command || command->IsOver();
    });
    return all;
}
bool IsAnswerDue(const GlobalContext& context) {
    return !UnderWay(context).empty();
}
bool IsAnswerDueSince(const GlobalContext& context, int64_t timeMs) {
    return std::ranges::any_of(UnderWay(context), [&](const Asked& one) { return one.timeMs < timeMs; });
}
bool IsAnswerDueIn(const GlobalContext& context, std::string_view eventId) {
    return std::ranges::count(UnderWay(context), eventId, &Asked::eventId) > 0;
}
void NoteAsked(const GlobalContext& context, const std::shared_ptr<BackEndServiceCommand>& command,
               std::string_view eventId) {
    UnderWay(context).push_back({command, std::string(eventId), context.serverTime->NowMs()});
}

CurrencyList PricesOfAsked(const GlobalContext& context) {
    CurrencyList prices;
    for (const Asked& one : UnderWay(context)) {
        prices = PlayerCurrencyService::CombineCurrencyLists(prices, one.command.lock()->price);
    }
    return prices;
}

std::shared_ptr<BackEndServiceCommand> FindAsked(const GlobalContext& context, GameRequestType type) {
    for (const Asked& one : UnderWay(context)) {
        if (const auto command = one.command.lock(); command->RpcType() == type) return command;
    }
    return nullptr;
}
std::shared_ptr<BackEndServiceCommand> FindAsked(const GlobalContext& context, const BackEndServiceCommand& same) {
    for (const Asked& one : UnderWay(context)) {
        const auto command = one.command.lock();
        if (command->RpcType() == same.RpcType() && command->BuildRequestBody() == same.BuildRequestBody())
            return command;
    }
    return nullptr;
}

bool IsAwaited(GlobalContext& context, std::string_view eventId, std::initializer_list<GameRequestType> moves,
               Action whenOver) {
    for (const Asked& one : UnderWay(context)) {
        const auto command = one.command.lock();
        if (one.eventId != eventId || !Contains(moves, command->RpcType())) continue;
        context.coroutineRepository->StartRoutine(After(UntilOver(command), std::move(whenOver)));
        return true;
    }
    return false;
}

static constexpr double kStepSeconds = 0.1;

Routine UntilOver(std::shared_ptr<BackEndServiceCommand> command) {
    constexpr double kPatienceSeconds = 25;  // longer than it takes to find a connection lost
    constexpr double kTurnSeconds = 60;      // a slow connection is not a lost one
    const auto isItsTurn = [&command] { return !command->awaitsItsTurn; };
    const auto isOver = [&command] { return command->IsOver(); };
    co_await Until(std::ref(isItsTurn), kStepSeconds, kTurnSeconds);
    co_await Until(std::ref(isOver), kStepSeconds, kPatienceSeconds);
}
Routine TellWithoutAnswer(Ref<GlobalContext> context, std::shared_ptr<BackEndServiceCommand> command, Action onFailed) {
    const auto isConnected = [&context] { return !context->gameRpcService->IsReconnecting(); };
    co_await UntilOver(command);
    while (!command->IsOver() && !isConnected()) {
        co_await Until(std::ref(isConnected), kStepSeconds);
        co_await UntilOver(command);
    }
    if (!command->IsAnswered()) onFailed();
}
