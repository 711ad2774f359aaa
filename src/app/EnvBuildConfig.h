// The build environment: a JSON text resource that each kind of build brings along. Keys are the field names.
#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "net/GameRpcServiceConfig.h"

struct NetworkConfig {
    std::string host = "localhost", backupHost = "localhost";
    int port = 8000;
    bool useSsl = false;
    int frameLengthSize = 4;
    int inBufferSize = 10000;
    int maxUdpDatagramSize = 508;
    int sendTimeout = 500, receiveTimeout = 500;  // milliseconds
    bool autoReconnecting = true;
    int64_t maxAutoReconnectingMillsecs = 180000;
    bool tcpNoDelay = true;
    int tcpSendTimeoutSeconds = 1000, tcpConnectingTimeoutSeconds = 10;
    bool tcpKeepAlive = true;
};

// What this build uses of other companies' services. Empty: it goes without.
struct ServiceSettings {
    std::string eventAnalyticsAppId, eventAnalyticsDevelopmentAppId, eventAnalyticsReceiver;
    std::string gameAnalyticsAppId;
    std::string attributionAppId;
    std::string remoteLog, remoteLogStage;  // addresses that take log lines as posted forms; they hold keys
};

struct EnvBuildConfig {
    std::string clientVersion;  // the program's own; what the resource says is not used
    std::string envName;        // "dev", "stage" or "prod"
    bool devMode = false;
    NetworkConfig netConfig;
    RpcServiceConfig rpcServiceConfig;
    std::map<std::string, std::string> hostShortCuts;
    ServiceSettings services;

    static EnvBuildConfig Load();  // throws FatalError when the build has none that can be read
};
