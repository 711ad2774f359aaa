#include "app/StaticLoggly.h"

#include "app/EnvBuildConfig.h"
#include "app/GameLogger.h"
#include "engine/device/System.h"
#include "engine/template/Fields.h"

UI_TEMPLATE(StaticLoggly)

Ref<StaticLoggly> StaticLoggly::instance;

void StaticLoggly::LogOnLoggly(const std::string& logType, const std::string& logString) {
    try {
        const std::string address = EnvBuildConfig::Load().services.remoteLog;
        if (instance && !address.empty()) Http::PostForm(address, FormOf(logType, logString));
    } catch (const std::exception& error) {
        GameLogger::Log(error.what());
    }
}

Http::Form StaticLoggly::FormOf(const std::string& logType, const std::string& logString) {
    return {{"VERSION", System::AppVersion()},
            {"TYPE", logType},
            {"Message", logString},
            {"Device_Model", System::DeviceModel()}};
}
