// Sprite sheets that come in bundles, with the game or after it: which of them the configuration lists, which this
// device has, and those that are open. src/start/AssetBundleDownload.h brings here what is newer than the game's own.
//
//     const AssetBundleInfo* info = AssetBundleHelper::FindAssetBundleForLand(config, land, false);
//     if (!info) return;
//     const Ref<AssetBundle> bundle = AssetBundleHelper::GetAssetBundle(info->bundleId.str(), context);
//     if (bundle) context.spritesheetPool->AddSprites("Land12", bundle->LoadSheet("Land12"));
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/net/Http.h"
#include "schema/forward/config.h"
#include "schema/forward/control.h"
#include "schema/forward/device_files.h"
#include "schema/forward/lands.h"

class AssetBundle;
class GlobalContext;
struct EnvBuildConfig;

namespace AssetBundleConfigHelper {  // what the configuration says, or else the values below
std::string GetAssetBundleCDNURI(const GameConfig& config, const EnvBuildConfig& build);  // with {0}, {1} and {2}
std::string GetFolderName(const GameConfig& config);
int GetDefaultLevelsIncluded(const GameConfig& config);  // the last land whose pictures come with the game
int GetLevelsPerBundle(const GameConfig& config);
int GetLevelThatDownloadBundles(const GameConfig& config);  // the first land on which a login downloads

inline constexpr const char* FolderName = "Resources";
inline constexpr int DefaultLevelsIncluded = 9, LevelsPerBundle = 10, LevelThatDownloadBundles = 6;
}  // namespace AssetBundleConfigHelper

// One of the listed bundles: whether it must be downloaded, and from where.
class AssetBundleHandler {
public:
    AssetBundleHandler(const AssetBundleInfo& info, const LocalDownloadedBundleInfo* localBundleInfo,
                       const GameConfig& config, const EnvBuildConfig& build);

    const std::string& GetAssetBundlesPath() const { return path; }  // its file on this device
    HttpRequest MakeWebRequest() const;                              // not yet sent

    std::string id;
    int latestVersion = 0;
    int64_t bundleSize = 0;  // in bytes, as the configuration tells
    bool needsUpdate = false;

private:
    std::string path, downloadUri;
};

namespace AssetBundleHelper {

inline constexpr const char* CardSetBundleName = "cardsets";
inline constexpr const char* SpecialLandsBundlePrefix = "speciallands";

std::vector<AssetBundleHandler> FindBundlesToUpdate(const GlobalContext& context);
bool DoesPlayerNeedAssetBundles(const GlobalContext& context);  // a new login would download some

// Opens it when it is not open yet: what was downloaded, or what the game brought along if that is no older. Null:
// there is none that can be opened; the next login downloads it again.
Ref<AssetBundle> GetAssetBundle(const std::string& id, const GlobalContext& context);
Ref<AssetBundle> GetLoadedAssetBundle(const std::string& id);
void UnloadAll();
std::vector<std::string> LoadedBundleIds();

const AssetBundleInfo* FindAssetBundleForLand(const GameConfig& config, const LandTemplate& land, bool isSpecial);
std::string GetAssetBundlePath(const GameConfig& config, const std::string& id);

}  // namespace AssetBundleHelper
