// Plays the game server's part inside the client: answers each command it knows after a second, from the player's
// record and the configuration, and keeps the record in a device file.
#pragma once

#include <functional>
#include <map>

#include "net/GameRpcService.h"
#include "offline/SpinRules.h"
#include "schema/headers.h"

class MockGameRpcService : public GameRpcService {
    UI_COMPONENT(MockGameRpcService, GameRpcService)
public:
    void InitDependencies(GlobalContext& context) override;
    void ExecuteCmd(std::shared_ptr<BackEndServiceCommand> command) override;

    void SaveMockPlayer();
    void QueueMockSpinResult(std::string_view slotWeightingId) { ForceSpinResult(spinState, slotWeightingId); }

    static std::string PlayerFile();
    static constexpr double ResponseDelayTime = 1.0;

private:
    using Command = std::shared_ptr<BackEndServiceCommand>;
    void MockSpinMiniGame(const Command& command);

    void SendResponse(const Command& command, const protobuf::Message& response,
                      const protobuf::MessageList<CurrencyAmount>& rewards);
    Routine Respond(Command command, std::string bytes);
    void OnToppedUp(std::string_view templateId, int64_t amount);

    Ref<GlobalContext> globalContext;
    std::map<GameRequestType, void (MockGameRpcService::*)(const Command&)> mockRegistry;
    SpinState spinState;
    // Rewards already decided that the screens have yet to credit, as they wait for their animations. The file holds
    // them from the start, as a server would: whoever quits while the reels turn has won all the same.
    std::map<std::string, int64_t, std::less<>> owedRewards;
};
