#include "game/lands/LandViewPage.h"

#include "app/LocalisationRepository.h"
#include "app/Pools.h"
#include "config/GameConfig.h"
#include "config/Lands.h"
#include "engine/template/Fields.h"
#include "engine/ui/Widgets.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "schema/lands.h"
#include "ui/UIService.h"

UI_TEMPLATE(LandViewPage, landParent, landName)

void LandViewPage::InitPage() {
    ShowLand();
}

void LandViewPage::ShowLand() {
    const GameConfig& config = globalContext->Config();
    const LandProgressTO& progress = *globalContext->player->coreInfo->landProgress;
    const LandTemplate* land = config.GetLandById(progress.landNumber);
    const Object* picture = land ? globalContext->prefabPool->LoadPrefab("Lands/" + land->prefab.str()) : nullptr;
    landParent->DestroyChildren();
    if (!picture) return;
    Instantiate(*picture, landParent.get());
    for (const LandFeatureTemplate& feature : land->landFeatures) ShowFeature(*land, feature);
    if (const Object* front = globalContext->prefabPool->LoadPrefab("Lands/" + land->prefab.str() + "Front")) {
        Instantiate(*front, landParent.get());
    }
    landName->SetText(globalContext->localisation->GetTranslation("LandName_" + std::to_string(land->order)));
}

// Stands on its point of the picture, which counts from the top.
void LandViewPage::ShowFeature(const LandTemplate& land, const LandFeatureTemplate& feature) {
    const int built =
        PlayerService::GetCurrentFeatureLevelNumber(feature, globalContext->player->coreInfo->landProgress);
    const LandFeatureLevel* level = feature.GetLandFeatureLevel(built);
    if (!level) return;
    Object* shown = landParent->AddChild(feature.id.str());
    Image* image = shown->Add<Image>();
    globalContext->uiService->SetSpriteImage(land.spritesheet.str(), level->assetName.str(), *image);
    image->catchesTouches = false;
    shown->SetPlacement({.anchorMin = {0, 0}, .anchorMax = {0, 0}, .pivot = {0.5f, 0}});
    shown->SetSize({static_cast<float>(level->spriteWidth), static_cast<float>(level->spriteHeight)});
    shown->SetPosition({static_cast<float>(feature.xPosition), static_cast<float>(land.height - feature.yPosition)});
}
