#include "net/GameRpcService.h"

#include "engine/template/Fields.h"
#include "schema/headers.h"

UI_TEMPLATE(GameRpcService)

Shared<ReqHeaders> GameRpcService::BuildRpcRequestHeader() {
    return protobuf::Make<ReqHeaders>();
}
