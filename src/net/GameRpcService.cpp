#include "net/GameRpcService.h"

#include "engine/template/Fields.h"

UI_TEMPLATE(GameRpcService)
