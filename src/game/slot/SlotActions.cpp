#include "game/slot/SlotActions.h"

#include "game/combat/AttackRaidService.h"
#include "net/AskServer.h"
#include "schema/currency_types.h"
#include "schema/model_types.h"

std::shared_ptr<BackEndServiceCommand> SlotActions::Spin(GlobalContext& context, int bet,
                                                         Callback<const RespSpin&, const SlotTurn&> whenCredited) {
    const auto command = std::make_shared<SpinCommand>();
    command->request.numOfSpins = bet;
    if (!PayFor(context, *command, CurrencyType::Spins, bet)) return nullptr;
    if (!context.attackRaidService->IsFightDue()) AttackRaidService::NoteBet(bet);
    const auto credit = [&context, bet, whenCredited](const RespSpin& response) {
        context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, response.currencies);
        const SlotTurn turn = NoteSlotTurn(*context.player, context.Config(), response);
        if (response.newGameState != GameState::Base) AttackRaidService::NoteBet(bet);
        whenCredited(response, turn);
    };
    AskServer(context, command, {&context, credit}, {});
    return command;
}
