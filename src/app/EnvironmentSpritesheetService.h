// Brings the sprite sheets of lands and card sets into the shared pool, from wherever they are: the first lands come
// with the game, later ones, special lands and cards in bundles (app/AssetBundles.h). Where there are none, the pool
// has none either, and screens show no picture.
//
//     context.landSpritesheetService->LoadCardSetSpritesheet(set.spriteSheetName.str(), context.Config());
#pragma once

#include <map>
#include <string>
#include <vector>

#include "schema/forward/config.h"
#include "schema/forward/control.h"
#include "schema/forward/lands.h"

class GlobalContext;
class SpritesheetPool;

class EnvironmentSpritesheetService {
public:
    EnvironmentSpritesheetService(SpritesheetPool& pool, const GlobalContext& context)
        : spritesheetPool(pool), context(context) {}

    void CacheLandSpritesheetNumbers(const GameConfig& config);     // at each login
    int GetSpritesheetLandNum(const std::string& sheetName) const;  // the first land that shows it; -1: none

    // Harmless when they are there already.
    void LoadLandSpritesheets(int landNumber, const GameConfig& config);
    void LoadLandSpritesheets(const LandTemplate& land, const GameConfig& config, bool specialLand);
    void LoadLandMainSpritesheet(const GameConfig& config, const LandTemplate& land);
    void ReloadLandSpriteSheet(const std::string& sheetName, const GameConfig& config);
    void LoadCardSetSpritesheet(const std::string& sheetName, const GameConfig& config);
    static bool ArePicturesComing();  // a window leaves out what is still being read

private:
    using SheetNames = std::vector<std::string>;
    void LoadSheets(const SheetNames& sheets, const LandTemplate& land, const GameConfig& config, bool specialLand);
    void LoadSpritesheetsFromBundle(const SheetNames& sheets, const AssetBundleInfo* bundle);

    SpritesheetPool& spritesheetPool;
    const GlobalContext& context;
    std::map<std::string, int> spritesheetLandNumbers;
};
