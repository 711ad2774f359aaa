#include "app/EnvBuildConfig.h"

#include <cstdlib>

#include "app/EnvBuildJson.h"
#include "engine/device/Resources.h"
#include "engine/device/System.h"
#include "engine/scene/Scene.h"

void EnvBuildConfig::SetServer(const std::string& address) {
    const size_t colon = address.find(':');
    const bool hasPort = colon != address.npos && colon == address.rfind(':');  // with more of them it is IPv6
    netConfig.host = hasPort ? address.substr(0, colon) : address;
    if (hasPort) netConfig.port = std::atoi(address.c_str() + colon + 1);
    netConfig.backupHost.clear();
    if (netConfig.host == "localhost") netConfig.useSsl = false;  // ./dev server has no certificate
}

EnvBuildConfig EnvBuildConfig::Load() {
    const auto text = Resources::Read("envBuildConfig.json");
    if (!text) throw FatalError("this build has no envBuildConfig");
    try {
        const nlohmann::json json = nlohmann::json::parse(*text);
        for (const char* needed : {"netConfig", "rpcServiceConfig"}) json.at(needed);
        EnvBuildConfig config = json;
        config.clientVersion = System::AppVersion();
        config.hasChosenServer = !chosenServer.empty();
        if (config.hasChosenServer) config.SetServer(chosenServer);
        return config;
    } catch (const nlohmann::json::exception& error) {
        throw FatalError(std::string("this build's envBuildConfig cannot be read: ") + error.what());
    }
}
