#include "app/EnvironmentSpritesheetService.h"

#include "app/AssetBundles.h"
#include "app/Pools.h"
#include "config/GameConfig.h"
#include "engine/draw/SpritePage.h"
#include "engine/resources/AssetBundle.h"
#include "model/LandHelper.h"
#include "schema/control.h"
#include "schema/lands.h"

namespace {
std::vector<std::string> SheetsOf(const LandTemplate& land) {
    std::vector<std::string> sheets = {land.spritesheet.str()};
    for (const auto& sheet : land.additionalSpritesheets) sheets.emplace_back(sheet);
    return sheets;
}
}  // namespace

void EnvironmentSpritesheetService::CacheLandSpritesheetNumbers(const GameConfig& config) {
    spritesheetLandNumbers.clear();
    for (const LandTemplate& land : config.lands) {
        for (const std::string& sheet : SheetsOf(land)) spritesheetLandNumbers.emplace(sheet, land.order);
    }
}
int EnvironmentSpritesheetService::GetSpritesheetLandNum(const std::string& sheetName) const {
    const auto found = spritesheetLandNumbers.find(sheetName);
    return found == spritesheetLandNumbers.end() ? -1 : found->second;
}

void EnvironmentSpritesheetService::LoadLandSpritesheets(int landNumber, const GameConfig& config) {
    if (const LandTemplate* land = config.GetLandById(landNumber)) LoadLandSpritesheets(*land, config, false);
}
void EnvironmentSpritesheetService::LoadLandSpritesheets(const LandTemplate& land, const GameConfig& config,
                                                         bool specialLand) {
    LoadSheets(SheetsOf(land), land, config, specialLand);
}
void EnvironmentSpritesheetService::LoadLandMainSpritesheet(const GameConfig& config, const LandTemplate& land) {
    LoadSheets({land.spritesheet.str()}, land, config, false);
}
void EnvironmentSpritesheetService::ReloadLandSpriteSheet(const std::string& sheetName, const GameConfig& config) {
    const LandTemplate* land = LandHelper::GetFirstLandWithSpritesheet(sheetName, config);
    if (land) LoadSheets({sheetName}, *land, config, false);
}
void EnvironmentSpritesheetService::LoadCardSetSpritesheet(const std::string& sheetName, const GameConfig& config) {
    LoadSpritesheetsFromBundle({sheetName}, config.assetBundleInfos.Find(AssetBundleHelper::CardSetBundleName));
}

bool EnvironmentSpritesheetService::ArePicturesComing() {
    return SpritesAreComing();
}

void EnvironmentSpritesheetService::LoadSheets(const SheetNames& sheets, const LandTemplate& land,
                                               const GameConfig& config, bool specialLand) {
    if (specialLand || land.order > AssetBundleConfigHelper::GetDefaultLevelsIncluded(config)) {
        const AssetBundleInfo* bundle = AssetBundleHelper::FindAssetBundleForLand(config, land, specialLand);
        return LoadSpritesheetsFromBundle(sheets, bundle);
    }
    for (const std::string& sheet : sheets) spritesheetPool.LoadSpritesheet(sheet);
}

void EnvironmentSpritesheetService::LoadSpritesheetsFromBundle(const SheetNames& sheets, const AssetBundleInfo* info) {
    SheetNames missing;
    for (const std::string& sheet : sheets) {
        if (!sheet.empty() && !spritesheetPool.HasLoadedSheet(sheet)) missing.push_back(sheet);
    }
    if (missing.empty() || !info) return;
    const Ref<AssetBundle> bundle = AssetBundleHelper::GetAssetBundle(info->bundleId.str(), context);
    if (!bundle) return;
    for (const std::string& sheet : missing) spritesheetPool.AddSprites(sheet, bundle->LoadSheet(sheet));
}
