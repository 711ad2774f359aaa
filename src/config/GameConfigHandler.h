// Owns the configuration document that every feature reads, and brings it up to date. At the start it is the one built
// in, or a newer one from the device's cache. When the server announces another version, that is made by a patch or
// fetched whole, and takes its place only when it can be read and played and is the version announced.
//
// Documents are kept until the program ends: screens may go on holding parts of an older one after a newer one has
// come.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "config/ContentVersion.h"
#include "engine/core/Callback.h"
#include "engine/core/Routine.h"
#include "schema/config.h"
#include "schema/forward/headers.h"

// The game server's answer when a document could not be downloaded: one of the two is filled in.
struct GameConfigHolder {
    Shared<GameConfig> config;
    bool hasFailed = false;
};

class GameConfigHandler {
public:
    using AskServer = Callback<std::shared_ptr<GameConfigHolder>>;
    using RemoteLog = Callback<const std::string&>;  // hears of documents that could not be had

    // The folder is for this handler's files and ends with a separator; others may use it too. Throws FatalError when
    // neither the build nor the cache has a document that can be read.
    explicit GameConfigHandler(std::string configDirectoryPath, AskServer onDirectDownloadError = {},
                               RemoteLog remoteLog = {});

    const GameConfig& Config() const { return *config; }
    ContentVersion GetVersion() const;
    void Use(Shared<GameConfig> document);  // from now on; tests have their own

    // The version of a bundle of sprite sheets that came with the game, from the document in the build; 0: it has none.
    int32_t BundleVersionInBuild(const std::string& id) const;

    // Run it on the shared runner for every announcement. The action runs once the update is over, however it ended;
    // not when there was nothing to update.
    Routine OnNewConfigReceived(Shared<ConfigInfo> configInfo, Action onNewConfigUpgraded);
    bool isConfigVersionUpdating() const { return isUpdating; }  // the login waits until it is not

    Event<> onLoadingStart;     // for each announcement, except while a failed version waits
    Event<> onLoadingComplete;  // the version announced is in place

private:
    class Update;
    void InstallLocalConfig();
    void Complain(const std::string& what) const;
    bool Accept(const std::string& bytes, const ContentVersion& expected, const std::string& complaint);
    Routine LoadRemoteDiffConfig(std::string url, ContentVersion version);
    Routine LoadRemoteFullConfig(std::string url, ContentVersion version);
    Routine DirectDownloadFailed(ContentVersion version);
    Routine SaveAllConfig();
    void DeleteCachedConfig();

    std::vector<Shared<GameConfig>> documents;
    const GameConfig* config = nullptr;
    std::map<std::string, int32_t> bundlesInBuild;

    const std::string configDirectoryPath;
    const AskServer onDirectDownloadError;
    const RemoteLog remoteLog;
    std::map<int32_t, std::string> configVersions;  // the cached documents' files
    bool cachesConfigs = true;

    std::map<int32_t, std::vector<Action>> announced;  // versions that wait or are on their way, and who waits for them
    bool isUpdating = false;
    int32_t failedVersion = -1;
    double retryTime = 0;
};
