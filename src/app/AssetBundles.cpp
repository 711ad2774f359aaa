#include "app/AssetBundles.h"

#include "app/DeviceRecords.h"
#include "app/EnvBuildConfig.h"
#include "app/GameLogger.h"
#include "app/GlobalContext.h"
#include "app/LocalPlayerDataStore.h"
#include "config/GameConfig.h"
#include "config/GameConfigHandler.h"
#include "engine/device/DeviceFiles.h"
#include "engine/device/Log.h"
#include "engine/resources/AssetBundle.h"
#include "schema/config.h"
#include "schema/control.h"
#include "schema/device_files.h"
#include "schema/land_progress.h"
#include "schema/lands.h"

// ---- Settings

namespace {

const AssetBundleConfig* SettingsOf(const GameConfig& config) {
    return config.root->assetBundleConfig.get();
}

// Ids and folders come from a document that was downloaded: they must not lead anywhere else.
bool IsPlainName(std::string_view name) {
    return !name.empty() && name.find_first_of(std::string_view("/\\\0", 3)) == name.npos &&
           name.find("..") == name.npos && name != ".";
}

void Put(std::string& address, std::string_view place, const std::string& value) {
    for (size_t at = 0; (at = address.find(place, at)) != address.npos; at += value.size()) {
        address.replace(at, place.size(), value);
    }
}

}  // namespace

std::string AssetBundleConfigHelper::GetAssetBundleCDNURI(const GameConfig& config, const EnvBuildConfig& build) {
    const AssetBundleConfig* settings = SettingsOf(config);
    return settings ? settings->assetBundleCdnAddress.str() : build.services.assetBundles;
}
std::string AssetBundleConfigHelper::GetFolderName(const GameConfig& config) {
    const AssetBundleConfig* settings = SettingsOf(config);
    return settings ? settings->folderName.str() : FolderName;
}
int AssetBundleConfigHelper::GetDefaultLevelsIncluded(const GameConfig& config) {
    const AssetBundleConfig* settings = SettingsOf(config);
    return settings ? settings->defaultPackageIncludeLevels : DefaultLevelsIncluded;
}
int AssetBundleConfigHelper::GetLevelsPerBundle(const GameConfig& config) {
    const AssetBundleConfig* settings = SettingsOf(config);
    return settings ? settings->levelsPerBundle : LevelsPerBundle;
}
int AssetBundleConfigHelper::GetLevelThatDownloadBundles(const GameConfig& config) {
    const AssetBundleConfig* settings = SettingsOf(config);
    return settings ? settings->levelThatDownloadBundles : LevelThatDownloadBundles;
}

// ---- One bundle

AssetBundleHandler::AssetBundleHandler(const AssetBundleInfo& info, const LocalDownloadedBundleInfo* localBundleInfo,
                                       const GameConfig& config, const EnvBuildConfig& build)
    : id(info.bundleId), latestVersion(info.version) {
    if (!IsPlainName(id)) {
        Log::Write(Log::Warning, "the configuration lists a bundle that is no file name: " + id);
        return;
    }
    path = AssetBundleHelper::GetAssetBundlePath(config, id);
    if (localBundleInfo) latestVersion = std::max(latestVersion, localBundleInfo->version);
    needsUpdate = !localBundleInfo || localBundleInfo->version < info.version || !DeviceFiles::Exists(path);
    if (!needsUpdate) return;
    bundleSize = info.sizeAndroid;
    downloadUri = AssetBundleConfigHelper::GetAssetBundleCDNURI(config, build);
    Put(downloadUri, "{0}", "android");
    Put(downloadUri, "{1}", id);
    Put(downloadUri, "{2}", std::to_string(info.version));
}

HttpRequest AssetBundleHandler::MakeWebRequest() const {
    constexpr int64_t kSmallest = 64'000'000, kLargest = 1'000'000'000;
    HttpRequest request(downloadUri);
    request.SetLimit(static_cast<size_t>(std::clamp(bundleSize, kSmallest, kLargest)));
    return request;
}

// ---- All of them

std::vector<AssetBundleHandler> AssetBundleHelper::FindBundlesToUpdate(const GlobalContext& context) {
    std::vector<AssetBundleHandler> bundles;
    const GameConfig& config = context.Config();
    const auto& here = context.localPlayerDataStore->localData->bundleInfo;
    for (const AssetBundleInfo& info : config.assetBundleInfos) {
        if (context.gameConfigHandler->BundleVersionInBuild(info.bundleId.str()) >= info.version) continue;
        AssetBundleHandler bundle(info, here.Find(info.bundleId), config, *context.buildConfig);
        if (bundle.needsUpdate) bundles.push_back(std::move(bundle));
    }
    return bundles;
}

bool AssetBundleHelper::DoesPlayerNeedAssetBundles(const GlobalContext& context) {
    const int land = context.LandNumber();
    return land >= AssetBundleConfigHelper::GetLevelThatDownloadBundles(context.Config()) &&
           !FindBundlesToUpdate(context).empty();
}

std::string AssetBundleHelper::GetAssetBundlePath(const GameConfig& config, const std::string& id) {
    const std::string folder = AssetBundleConfigHelper::GetFolderName(config);
    return DeviceRecords::PathOf(IsPlainName(folder) ? folder : AssetBundleConfigHelper::FolderName) + "/" + id;
}

const AssetBundleInfo* AssetBundleHelper::FindAssetBundleForLand(const GameConfig& config, const LandTemplate& land,
                                                                 bool isSpecial) {
    const AssetBundleInfo* found = nullptr;
    for (const AssetBundleInfo& info : config.assetBundleInfos) {
        const bool isForSpecialLands = strcasestr(info.bundleId.c_str(), SpecialLandsBundlePrefix);
        if (isForSpecialLands == isSpecial && info.minLevel <= land.order && land.order <= info.maxLevel) found = &info;
    }
    return found;
}

// ---- Those that are open

static std::string IdOf(const AssetBundle& bundle) {
    return bundle.Path().substr(bundle.Path().rfind('/') + 1);
}

Ref<AssetBundle> AssetBundleHelper::GetAssetBundle(const std::string& id, const GlobalContext& context) {
    if (Ref<AssetBundle> open = GetLoadedAssetBundle(id)) return open;
    if (!IsPlainName(id)) return {};
    LocalPlayerDataStore& device = *context.localPlayerDataStore;
    const LocalDownloadedBundleInfo* downloaded = device.localData->bundleInfo.Find(id);
    const int versionInBuild = context.gameConfigHandler->BundleVersionInBuild(id);
    const bool isOwn = versionInBuild > 0 && (!downloaded || downloaded->version <= versionInBuild);
    try {
        return isOwn ? AssetBundle::OpenOwn(id) : AssetBundle::Open(GetAssetBundlePath(context.Config(), id));
    } catch (const BundleError& error) {
        if (downloaded) {
            device.localData->bundleInfo.Erase(id);
            device.SaveFile();
        }
        GameLogger::Error(GameLogger::GeneralError, "Error when trying to load AssetBundle '" + id + "': (" +
                                                        error.what() +
                                                        "). Will try to make player re download this bundle on next "
                                                        "launch. Fix Success: " +
                                                        (downloaded ? "True" : "False"));
        // An older look rather than none
        return versionInBuild > 0 && !isOwn ? GetAssetBundle(id, context) : nullptr;
    }
}

Ref<AssetBundle> AssetBundleHelper::GetLoadedAssetBundle(const std::string& id) {
    for (const Ref<AssetBundle>& bundle : AssetBundle::Opened()) {
        if (IdOf(*bundle) == id) return bundle;
    }
    return {};
}
std::vector<std::string> AssetBundleHelper::LoadedBundleIds() {
    std::vector<std::string> ids;
    for (const Ref<AssetBundle>& bundle : AssetBundle::Opened()) ids.push_back(IdOf(*bundle));
    return ids;
}
void AssetBundleHelper::UnloadAll() {
    AssetBundle::UnloadAll(true);
}
