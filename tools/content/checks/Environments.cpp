// What a build is told about its surroundings. The game takes a misspelt setting for one that was left out.
#include "../Checks.h"
#include "../Source.h"
#include "app/EnvBuildJson.h"

CONFIG_CHECK(Environments) {
    for (const auto& [name, path] : folder.environments) {
        const std::string file = "environments/" + path.filename().string();
        const nlohmann::json written(ReadJson(path));
        for (const char* part : {"netConfig", "rpcServiceConfig"}) {
            AtText(file, part);
            Need(written.contains(part), "is missing: {} stands for the usual settings");
        }
        EnvBuildConfig environment;
        AtText(file, "all");
        try {
            environment = written.get<EnvBuildConfig>();
        } catch (const nlohmann::json::exception& error) {
            Need(false, std::string("has a setting of the wrong kind: ") + error.what());
            continue;
        }
        const nlohmann::json known = environment;
        for (const auto& [setting, value] : written.items()) {
            AtText(file, setting);
            Need(known.contains(setting), "is no setting: see app/EnvBuildConfig.h");
            if (!value.is_object() || setting == "hostShortCuts" || !known.contains(setting)) continue;
            for (const auto& [part, unused] : value.items()) {
                AtText(file, setting + "." + part);
                Need(known[setting].contains(part), "is no setting: see app/EnvBuildConfig.h");
            }
        }
        AtText(file, "envName");
        Need(environment.envName == name, "must be \"" + name + "\", as its file is called");
        AtText(file, "devMode");
        Need(!environment.devMode || name != "prod", "gives players the developers' logins: it must be false");
        AtText(file, "netConfig");
        const NetworkConfig& net = environment.netConfig;
        Need(!net.host.empty() && net.port > 0 && net.port < 65536, "needs a host, and a port from 1 to 65535");
        Need(net.inBufferSize > 0 && net.tcpConnectingTimeoutSeconds > 0,
             "needs an inBufferSize and a tcpConnectingTimeoutSeconds");
        Need(net.useSsl || name != "prod", "would send players' logins for everybody to read: useSsl must be true");
        AtText(file, "rpcServiceConfig");
        const RpcServiceConfig& rpc = environment.rpcServiceConfig;
        Need(rpc.MaxRequestWaitingSecs > 0 && rpc.CoroutineInterval > 0 && rpc.RpcMaxRetries >= 0,
             "needs MaxRequestWaitingSecs and a CoroutineInterval above 0");
    }
}
