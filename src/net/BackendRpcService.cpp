#include "net/BackendRpcService.h"

#include "app/GlobalContext.h"
#include "engine/device/Device.h"
#include "engine/template/Fields.h"
#include "net/AuditChange.h"
#include "net/BackEndServiceCommand.h"

UI_TEMPLATE(BackendRpcService)

void BackendRpcService::InitDependencies(GlobalContext& context) {
    globalContext = &context;
}
void BackendRpcService::StartService(Action) {
    Log::Write(Log::Warning, "this build cannot reach a game server yet");
}
void BackendRpcService::Close(bool) {}
void BackendRpcService::Reconnect(const std::string&) {}
bool BackendRpcService::IsConnected() const {
    return false;
}
void BackendRpcService::QueueAuditChange(std::shared_ptr<IAuditChange> change) {
    change->auditSeq = globalContext->auditSeq++;
}
void BackendRpcService::ExecuteCmd(std::shared_ptr<BackEndServiceCommand> command, bool) {
    command->Fail();
}
void BackendRpcService::Disconnect() {}
void BackendRpcService::SwitchOffSilentMode() {
    silentMode = false;
}
void BackendRpcService::HandleAuditSequences(const RespHeaders&) {}
Shared<ReqHeaders> BackendRpcService::BuildRpcRequestHeader() {
    return GameRpcService::BuildRpcRequestHeader();
}
