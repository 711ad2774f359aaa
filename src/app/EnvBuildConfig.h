// The build environment: a JSON text resource that each kind of build brings along. Keys are the field names.
#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "app/GameRpcServiceConfig.h"
#include "engine/net/NetworkClient.h"

// Ids, keys and addresses for other companies' services. Where one is empty, this build goes without that service.
struct ServiceSettings {
    std::string eventAnalyticsAppId, eventAnalyticsDevelopmentAppId, eventAnalyticsReceiver;
    std::string gameAnalyticsAppId;
    std::string attributionAppId, attributionDeveloperKey, pushAppId;
    std::string inviteLinkTemplate;  // of the attribution service, when the configuration names none
    std::string rewardedAdvertUnit, interstitialAdvertUnit;  // production and stage
    std::string rewardedAdvertTestUnit, interstitialAdvertTestUnit;
    std::string storePage;                  // where players get the newest version
    std::string remoteLog, remoteLogStage;  // addresses that take log lines as posted forms; they hold keys
    std::string assetBundles;  // where they are downloaded when the configuration does not say: ".../{0}/{1}_{2}"
    std::string geolocation, geolocationBackup;  // addresses that tell the country of whoever asks; they hold keys
    std::string supportAddress;                  // for mails of players who need help
    std::string privacyPage, termsPage, communityPage, followPage;
};

struct DebugServers {  // hosts whose debug endpoints the developers' console may ask
    std::string local, development, stage;
};

struct EnvBuildConfig {
    std::string clientVersion;  // the program's own; what the resource says is not used
    std::string envName;        // "dev", "stage" or "prod"
    bool devMode = false;
    NetworkConfig netConfig;
    RpcServiceConfig rpcServiceConfig;
    std::map<std::string, std::string> hostShortCuts;
    ServiceSettings services;
    DebugServers debugServers;
    bool hasChosenServer = false;  // somebody named it at the start of the program

    static EnvBuildConfig Load();  // throws FatalError when the build has none that can be read

    // For all that are loaded from now on. Empty: the build's own again.
    static void ChooseServer(std::string address) { chosenServer = std::move(address); }
    void SetServer(const std::string& address);  // "HOST" or "HOST:PORT", and no backup

private:
    static inline std::string chosenServer;
};
