#include "net/NetworkHelper.h"

#include "analytics/AnalyticsHelper.h"
#include "app/EnvBuildConfig.h"
#include "app/GlobalContext.h"
#include "engine/device/Log.h"
#include "engine/device/System.h"
#include "engine/net/Http.h"
#include "engine/template/Fields.h"
#include "schema/config.h"
#include "schema/control.h"

UI_TEMPLATE(NetworkHelper)

namespace {

constexpr int kNoNetwork = -2;  // in place of a time; a ping that fails takes -1

struct PingSettings {
    std::string host;
    int checkSeconds = 30, lagMilliseconds = 200, lagReportSeconds = 5;
};

PingSettings ReadSettings(const GlobalContext& context) {
    const NetworkConfig& server = context.buildConfig->netConfig;
    PingSettings settings{.host = server.host + ":" + std::to_string(server.port)};
    const NetworkControlConfig& control = *context.Config().root->networkControlConfig;
    if (!control.pingDefaultIP.empty()) settings.host = control.pingDefaultIP;
    if (control.pingCheckIntervalSeconds > 0) settings.checkSeconds = control.pingCheckIntervalSeconds;
    if (control.pingLagThresholdMilliSeconds > 0) settings.lagMilliseconds = control.pingLagThresholdMilliSeconds;
    if (control.pingLagReportIntervalSeconds > 0) settings.lagReportSeconds = control.pingLagReportIntervalSeconds;
    return settings;
}

void WriteLog(const std::string& text) {
    Log::Write(Log::Info, "==== PING " + text);
}

}  // namespace

void NetworkHelper::Init(GlobalContext& context) {
    globalContext = &context;
    StartRoutine(PingCheck());
}

Routine NetworkHelper::PingCheck() {
    const PingSettings settings = ReadSettings(*globalContext);
    WriteLog("Check Loop Start === : IP " + settings.host + " interval " + std::to_string(settings.checkSeconds) +
             "s and threshold " + std::to_string(settings.lagMilliseconds) + "ms and report interval " +
             std::to_string(settings.lagReportSeconds) + "s");
    while (true) {
        int milliseconds = kNoNetwork;
        const bool isOnline = System::IsOnline();
        WriteLog(isOnline ? "Start ===" : "NO Network ===");
        if (isOnline) {
            Answer<int> ping;
            Http::Ping(settings.host, ping);
            milliseconds = co_await ping;
        }
        const bool isLag = milliseconds < 0 || milliseconds > settings.lagMilliseconds;
        const AnalyticsHelper& analytics = *globalContext->analyticsHelper;
        if (isLag) {
            analytics.LogNetworkPingCheckDelayHappen(milliseconds);
        } else {
            analytics.LogNetworkPingCheckDelayRegular(milliseconds);
        }
        WriteLog(std::string(isOnline ? "Check" : "NO Network") + " Send " + (isLag ? "Delay" : "Regular") +
                 " Event === : " + std::to_string(milliseconds));
        co_await Wait{static_cast<double>(isLag ? settings.lagReportSeconds : settings.checkSeconds)};
    }
}
