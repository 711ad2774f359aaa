// How long requests wait and how often they are sent again.
#pragma once

#include <cstdint>

struct RpcServiceConfig {
    float FlushAuditDelaySeconds = 5;
    float FlushAuditsAtCount = 10;
    float CoroutineInterval = 0.2f;  // seconds between two looks at what has come
    int64_t MaxRequestWaitingSecs = 5;
    int RpcMaxRetries = 3;
    bool isGatewayRequest = true;
    int udpRequestIntervalMS = 10, udpWaitingWarningMS = 3000, udpTimeoutMS = 5000, udpContinousLoseTimeMs = 5000;
};

struct GameRpcServiceConfig : RpcServiceConfig {};
