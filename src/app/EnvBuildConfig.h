// The build environment: a JSON text resource that each kind of build brings along. Keys are the field names.
#pragma once

#include <map>
#include <string>

struct NetworkConfig {
    std::string host = "localhost", backupHost = "localhost";
    int port = 8000;
    bool useSsl = false;
};

struct EnvBuildConfig {
    std::string clientVersion;  // the program's own; what the resource says is not used
    std::string envName;        // "dev", "stage" or "prod"
    bool devMode = false;
    NetworkConfig netConfig;
    std::map<std::string, std::string> hostShortCuts;

    static EnvBuildConfig Load();  // throws FatalError when the build has none that can be read
};
