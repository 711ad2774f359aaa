#include "../Checks.h"
#include "schema/chests.h"
#include "schema/control.h"
#include "schema/lands.h"

// Cards and special lands have no pictures but those of their bundles.
CONFIG_CHECK(BundledSheets) {
    const auto need = [&](std::string_view sheet, const std::string& bundle) {
        const auto list = folder.bundles.find(bundle);
        Need(sheet.empty() || (list != folder.bundles.end() && list->second.contains(std::string(sheet))),
             "has its pictures in " + std::string(sheet) + ": add that to bundles/" + bundle + ".txt");
    };
    for (const CardSetTemplate& set : config.cardSets) {
        At("cardSets", set.cardSetId);
        need(set.spriteSheetName, "cardsets");
        need(set.iconSpritesheetName, "cardsets");
    }
    for (const LandTemplate& land : config.specialLands) {
        At("specialLands", land.order);
        const AssetBundleInfo* bundle = config.assetBundleInfos.Find("speciallands");
        Need(bundle && bundle->minLevel <= land.order && land.order <= bundle->maxLevel,
             "is not among the levels of speciallands in assetBundleInfos");
        need(land.spritesheet, "speciallands");
        for (const auto& sheet : land.additionalSpritesheets) need(sheet, "speciallands");
    }
    for (const auto& [bundle, sheets] : folder.bundles) {
        At("assetBundleInfos", bundle);
        const AssetBundleInfo* info = config.assetBundleInfos.Find(bundle);
        Need(info && info->version > 0, "needs a row with a version");
        for (const std::string& sheet : sheets)
            Need(folder.HasSheet(sheet), "lists " + sheet + ", but art/ has no such folder with a sheet.txt");
    }
    for (const AssetBundleInfo& info : config.assetBundleInfos) {
        At("assetBundleInfos", info.bundleId);
        Need(folder.bundles.contains(info.bundleId.str()),
             "has no sheets: list them in bundles/" + info.bundleId.str() + ".txt");
    }
}

CONFIG_CHECK(Bundles) {
    if (!root.assetBundleConfig) return;
    const int lands = static_cast<int>(config.lands.size());
    AtRoot("assetBundleConfig");
    Need(root.assetBundleConfig->defaultPackageIncludeLevels >= lands &&
             root.assetBundleConfig->levelThatDownloadBundles > lands,
         "needs a defaultPackageIncludeLevels of " + std::to_string(lands) +
             " or more and a higher levelThatDownloadBundles: all lands ship with the game");
}
