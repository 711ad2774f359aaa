#include "offline/MockGameRpcService.h"

#include "app/GlobalContext.h"
#include "config/GameConfigHandler.h"
#include "engine/device/Device.h"
#include "engine/template/Fields.h"
#include "model/PlayerCurrencyService.h"
#include "net/Commands.h"
#include "schema/currency.h"
#include "schema/request_types.h"

UI_TEMPLATE(MockGameRpcService)

void MockGameRpcService::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    mockRegistry = {{GameRequestType::Spin, &MockGameRpcService::MockSpinMiniGame}};
    context.playerCurrencyService->onToppedUp.Add<&MockGameRpcService::OnToppedUp>(this);
}

void MockGameRpcService::ExecuteCmd(std::shared_ptr<BackEndServiceCommand> command) {
    const auto handler = mockRegistry.find(command->RpcType());
    if (handler != mockRegistry.end()) (this->*handler->second)(command);
    SaveMockPlayer();
}

void MockGameRpcService::MockSpinMiniGame(const Command& command) {
    const auto request = protobuf::MessageReader::Read<ReqSpin>(command->BuildRequestBody());
    const Shared<RespSpin> response = AnswerSpin(*request, globalContext->Config(), spinState);
    SendResponse(command, *response, response->currencies);
}

void MockGameRpcService::SendResponse(const Command& command, const protobuf::Message& response,
                                      const protobuf::MessageList<CurrencyAmount>& rewards) {
    for (const CurrencyAmount& reward : rewards) owedRewards[reward.currencyTemplateId.str()] += reward.amount;
    StartRoutine(Respond(command, protobuf::MessageWriter::ToBytes(response)));
}

Routine MockGameRpcService::Respond(Command command, std::string bytes) {
    co_await Wait{ResponseDelayTime};
    command->ReceivedResponseBodyPayload(bytes);
    SaveMockPlayer();
}

void MockGameRpcService::OnToppedUp(std::string_view templateId, int64_t amount) {
    const auto owed = owedRewards.find(templateId);
    if (owed == owedRewards.end()) return;
    owed->second -= amount;
    if (owed->second <= 0) owedRewards.erase(owed);
}

std::string MockGameRpcService::PlayerFile() {
    return DeviceFiles::Folder() + "/mockplayer.bytes";
}

void MockGameRpcService::SaveMockPlayer() {
    Shared<PlayerTO> saved = globalContext->player->Clone();
    PlayerCurrencyService balances;
    for (const auto& [templateId, amount] : owedRewards) balances.TopUpCurrency(*saved->coreInfo, templateId, amount);
    DeviceFiles::Write(PlayerFile(), protobuf::MessageWriter::ToBytes(*saved));
}
