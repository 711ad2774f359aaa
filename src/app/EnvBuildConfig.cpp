#include "app/EnvBuildConfig.h"

#include <nlohmann/json.hpp>

#include "engine/device/Device.h"
#include "engine/device/System.h"
#include "engine/scene/Scene.h"

namespace {
template <class T>
void Take(const nlohmann::json& from, const char* key, T& value) {
    if (from.contains(key)) from[key].get_to(value);
}
}  // namespace

EnvBuildConfig EnvBuildConfig::Load() {
    const auto text = Resources::Read("envBuildConfig.json");
    if (!text) throw FatalError("this build has no envBuildConfig");
    try {
        const nlohmann::json json = nlohmann::json::parse(*text);
        EnvBuildConfig config;
        Take(json, "envName", config.envName);
        Take(json, "devMode", config.devMode);
        Take(json, "hostShortCuts", config.hostShortCuts);
        const nlohmann::json& net = json.at("netConfig");
        Take(net, "host", config.netConfig.host);
        Take(net, "backupHost", config.netConfig.backupHost);
        Take(net, "port", config.netConfig.port);
        Take(net, "useSsl", config.netConfig.useSsl);
        config.clientVersion = System::AppVersion();
        return config;
    } catch (const nlohmann::json::exception& error) {
        throw FatalError(std::string("this build's envBuildConfig cannot be read: ") + error.what());
    }
}
