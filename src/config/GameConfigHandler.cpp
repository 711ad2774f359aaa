#include "config/GameConfigHandler.h"

#include <charconv>
#include <functional>
#include <nlohmann/json.hpp>

#include "codec/Codec.h"
#include "config/BinaryPatch.h"
#include "config/GameConfigConstants.h"
#include "config/PlayableConfig.h"
#include "engine/device/DeviceFiles.h"
#include "engine/device/Log.h"
#include "engine/device/Resources.h"
#include "engine/device/Threads.h"
#include "engine/device/Time.h"
#include "engine/net/Http.h"
#include "engine/scene/Scene.h"
#include "schema/control.h"
#include "schema/headers.h"

namespace {

constexpr int64_t kMaxDocumentBytes = 64'000'000;
constexpr double kTurnCheckSeconds = 0.2, kServerAnswerSeconds = 30, kRetrySeconds = 60;
constexpr double kDownloadSeconds = 60;  // the login waits for it; after that the game server is asked

// Throws when the bytes are no document, or one that nobody could play with.
Shared<GameConfig> ReadConfigBytes(std::string_view bytes) {
    Shared<GameConfig> document = protobuf::MessageReader::Read<GameConfig>(bytes);
    if (const std::string why = WhyNotPlayable(*document); !why.empty()) throw protobuf::ParseError(why);
    return document;
}

ContentVersion VersionOf(const GameConfig& document) {
    return ContentVersion(document.root->version);
}

// The newest version that the cache's index names, and its file.
std::pair<int32_t, std::string> NewestCached(const std::string& indexPath) {
    std::pair<int32_t, std::string> newest(-1, "");
    const auto text = DeviceFiles::Read(indexPath);
    if (!text) return newest;
    try {
        for (const auto& [key, path] : nlohmann::json::parse(*text).get<std::map<std::string, std::string>>()) {
            int32_t version = -1;
            const char* end = key.data() + key.size();
            if (std::from_chars(key.data(), end, version).ptr == end && version > newest.first)
                newest = {version, path};
        }
    } catch (const nlohmann::json::exception&) {
        DeviceFiles::SetAside(indexPath);
    }
    return newest;
}

}  // namespace

GameConfigHandler::GameConfigHandler(std::string configDirectoryPath, AskServer onDirectDownloadError,
                                     RemoteLog remoteLog)
    : configDirectoryPath(std::move(configDirectoryPath)),
      onDirectDownloadError(std::move(onDirectDownloadError)),
      remoteLog(std::move(remoteLog)) {
    try {
        DeviceFiles::CreateFolder(this->configDirectoryPath);
    } catch (const DeviceError&) {
        Complain("Could not create cache config path " + this->configDirectoryPath);
    }
    InstallLocalConfig();
}

void GameConfigHandler::Complain(const std::string& what) const {
    Log::Write(Log::Warning, what);
    remoteLog(what);
}

void GameConfigHandler::InstallLocalConfig() {
    Shared<GameConfig> builtIn;
    std::string mistake = "there is none";
    try {
        if (const auto bytes = Resources::Read("config.bytes")) builtIn = ReadConfigBytes(*bytes);
    } catch (const protobuf::ParseError& error) {
        mistake = error.what();
    }
    if (!builtIn) Complain("failed to load baked config. Exception: " + mistake);
    if (builtIn) {
        for (const AssetBundleInfo& bundle : builtIn->assetBundleInfos) {
            bundlesInBuild[bundle.bundleId.str()] = bundle.version;
        }
    }

    const auto [version, path] = NewestCached(configDirectoryPath + GameConfigConstants::ConfigVersionsFileName);
    const auto bytes = version > (builtIn ? VersionOf(*builtIn).num : 0) ? DeviceFiles::Read(path) : std::nullopt;
    if (bytes && Accept(*bytes, ContentVersion(std::to_string(version)), "Cannot merge previous config file.")) {
        configVersions = {{version, path}};
        return;
    }
    if (bytes) DeviceFiles::SetAside(path);
    if (!builtIn) throw FatalError("this build's configuration cannot be read: " + mistake);
    Use(std::move(builtIn));
}

ContentVersion GameConfigHandler::GetVersion() const {
    return VersionOf(*config);
}

int32_t GameConfigHandler::BundleVersionInBuild(const std::string& id) const {
    const auto found = bundlesInBuild.find(id);
    return found == bundlesInBuild.end() ? 0 : found->second;
}

void GameConfigHandler::Use(Shared<GameConfig> document) {
    LimitCounts(*document);
    config = document.get();
    documents.push_back(std::move(document));
}

// Accepts only the version expected: a patch for another document may well give one that can be read, and a server's
// error page may be empty.
bool GameConfigHandler::Accept(const std::string& bytes, const ContentVersion& expected, const std::string& complaint) {
    try {
        Shared<GameConfig> document = ReadConfigBytes(bytes);
        const ContentVersion version = VersionOf(*document);
        if (version.num != expected.num) throw protobuf::ParseError("it is version " + version.version);
        Use(std::move(document));
        return true;
    } catch (const protobuf::ParseError& error) {
        Complain(complaint + " Exception " + error.what());
        return false;
    }
}

// A version that waits for its turn or is on its way. However its routine ends, the next one may begin.
class GameConfigHandler::Update {
public:
    Update(GameConfigHandler& handler, int32_t version) : handler(&handler), version(version) {}
    Update(const Update&) = delete;
    ~Update() { End(); }
    void Begin() { handler->isUpdating = hasTurn = true; }
    std::vector<Action> End() {  // gives those who wait for it
        if (!handler) return {};
        if (hasTurn) handler->isUpdating = false;
        return std::move(std::exchange(handler, nullptr)->announced.extract(version).mapped());
    }

private:
    GameConfigHandler* handler;
    const int32_t version;
    bool hasTurn = false;
};

Routine GameConfigHandler::OnNewConfigReceived(Shared<ConfigInfo> configInfo, Action onNewConfigUpgraded) {
    if (!configInfo) co_return;
    const ContentVersion version(configInfo->version);
    const bool isKnown = announced.contains(version.num);  // every answer of the server repeats its announcement
    if (!isKnown && version.num == failedVersion && !onNewConfigUpgraded && Time::Seconds() < retryTime) co_return;
    announced[version.num].push_back(std::move(onNewConfigUpgraded));
    if (isKnown) co_return onLoadingStart();

    Update update(*this, version.num);
    while (isUpdating) co_await Wait{kTurnCheckSeconds};
    onLoadingStart();
    const ContentVersion current = GetVersion();
    if (version.num == current.num) co_return;
    update.Begin();
    const std::string address = configInfo->urlToDownload.str();
    if (version.num < current.num) {
        DeleteCachedConfig();
    } else if (int64_t{version.num} - current.num <= GameConfigConstants::MaxDiffVersions) {
        const std::string patch = address + "/diffs/diff-" + current.version + "-" + version.version + ".bytes";
        co_await LoadRemoteDiffConfig(patch, version);
    }
    const auto isInPlace = [&] { return GetVersion().num == version.num; };
    if (!isInPlace()) co_await LoadRemoteFullConfig(address + "/config-" + version.version + ".bytes", version);
    if (!isInPlace()) co_await DirectDownloadFailed(version);
    if (isInPlace()) {
        if (version.num < current.num) {
            Complain("new content version: " + version.version +
                     " is old than current version: " + std::to_string(current.num));
        }
        co_await SaveAllConfig();
    } else {
        failedVersion = version.num;
        retryTime = Time::Seconds() + kRetrySeconds;
    }
    const bool hasCome = isInPlace();
    const std::vector<Action> waiting = update.End();
    if (hasCome) onLoadingComplete();
    for (const Action& action : waiting) action();  // may reload the game, and this handler with it
}

Routine GameConfigHandler::LoadRemoteDiffConfig(std::string url, ContentVersion version) {
    HttpRequest request(url);
    request.Send();
    const HttpResult result = co_await request.Within(kDownloadSeconds);
    if (result != HttpResult::Success) Complain("Error downloading config: " + request.Error());
    struct Made {  // of what has come: nothing, or a server's error page, is no patch
        std::string bytes, mistake;
    };
    const std::string complaint =
        "Failed to apply diff from url: " + url + " , diff size " + std::to_string(request.Body().size()) + ",";
    const auto apply = [old = protobuf::MessageWriter::ToBytes(*config), patch = request.TakeBody()] {
        Made made;
        try {
            made.bytes = ApplyPatch(old, patch, kMaxDocumentBytes);
        } catch (const PatchError& error) {
            made.mistake = error.what();
        }
        return made;
    };
    Answer<Made> answer;
    Background::Run(apply, answer);
    const Made& made = co_await answer;
    if (made.mistake.empty()) {
        Accept(made.bytes, version, complaint);
    } else {
        Complain(complaint + " Exception " + made.mistake);
    }
}

Routine GameConfigHandler::LoadRemoteFullConfig(std::string url, ContentVersion version) {
    HttpRequest request(url);
    request.Send();
    const HttpResult result = co_await request.Within(kDownloadSeconds);
    if (result == HttpResult::Success) {
        Accept(request.Body(), version, "Failed to merge downloaded config from url: " + url + ",");
    } else {
        Complain("Error downloading config: " + request.Error());
    }
}

Routine GameConfigHandler::DirectDownloadFailed(ContentVersion version) {
    if (!onDirectDownloadError) co_return;
    const auto holder = std::make_shared<GameConfigHolder>();
    onDirectDownloadError(holder);
    const auto hasAnswer = [&] { return holder->config || holder->hasFailed; };
    co_await Until(std::ref(hasAnswer), kTurnCheckSeconds, kServerAnswerSeconds);
    const std::string why = holder->config ? WhyNotPlayable(*holder->config) : "the game server has none";
    if (!why.empty()) {
        Complain("Error downloading config: " + why);
    } else if (VersionOf(*holder->config).num == version.num) {
        Use(holder->config);
    }
}

Routine GameConfigHandler::SaveAllConfig() {
    if (!cachesConfigs) co_return;
    const int32_t version = GetVersion().num;
    const std::string path = configDirectoryPath + std::to_string(version) + GameConfigConstants::ConfigBaseFileName;
    Answer<std::optional<DeviceError>> written;
    DeviceFiles::WriteSoon({{path, protobuf::MessageWriter::ToBytes(*config)}}, written);
    const std::optional<DeviceError>& mistake = co_await written;
    try {
        if (mistake) throw *mistake;
        configVersions[version] = path;
        nlohmann::json index = nlohmann::json::object();
        for (const auto& [cached, file] : configVersions) index[std::to_string(cached)] = file;
        DeviceFiles::Write(configDirectoryPath + GameConfigConstants::ConfigVersionsFileName,
                           index.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace));
    } catch (const DeviceError& error) {
        Complain(std::string("Failed to save config file. Exception ") + error.what());
    }
}

// The server has gone back to an older version. Caching it would not help: the next start takes the newest there is.
void GameConfigHandler::DeleteCachedConfig() {
    cachesConfigs = false;
    try {
        for (const std::string& name : DeviceFiles::List(configDirectoryPath)) {
            const bool isOurs = name == GameConfigConstants::ConfigVersionsFileName ||
                                name.ends_with(GameConfigConstants::ConfigBaseFileName);
            if (isOurs) DeviceFiles::Delete(configDirectoryPath + name);
        }
        if (DeviceFiles::List(configDirectoryPath).empty()) DeviceFiles::Delete(configDirectoryPath);
        Log::Write(Log::Info, "Cache folder: " + configDirectoryPath + " is deleted");
    } catch (const DeviceError& error) {
        Complain(std::string("Failed to delete cache. Exception ") + error.what());
    }
}
