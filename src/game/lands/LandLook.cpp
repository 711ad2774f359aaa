#include "game/lands/LandLook.h"

#include "app/Pools.h"
#include "engine/template/Fields.h"
#include "engine/ui/Widgets.h"
#include "game/lands/ShownLand.h"
#include "ui/UIService.h"
#include "ui/widgets/lists/ScrollItemManager.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(LandSpriteReference, image, spriteName, spritesheetName)

namespace {
Vec2 PivotOf(AnchorPoint point) {
    switch (point) {
        case AnchorPoint::BottomLeft:
            return {0, 0};
        case AnchorPoint::BottomRight:
            return {1, 0};
        case AnchorPoint::TopLeft:
            return {0, 1};
        case AnchorPoint::TopRight:
            return {1, 1};
        default:
            return {0.5f, 0.5f};
    }
}
}  // namespace

void LandFeatureViewSizer::SetSize(Object& element, AnchorPoint anchorPoint, Vec2 background, Vec2 place,
                                   Vec2 itemSize) {
    const Vec2 pivot = PivotOf(anchorPoint);
    const Vec2 low = Vec2{place.x, background.y - place.y} - pivot * itemSize, high = low + itemSize;
    const Vec2 part{1 / background.x, 1 / background.y};
    element.SetSize(Length::Fill, Length::Fill);
    element.SetPlacement({.anchorMin = low * part, .anchorMax = high * part, .pivot = pivot});
}

void ShowLandLook(const ShownLand& land, GraphicAssetMode mode, const std::string& assetName,
                  const std::string& templateFolder, Image& image, Object& container) {
    GlobalContext& context = land.Context();
    const bool isSprite = mode == GraphicAssetMode::Sprite;
    container.DestroyChildren();
    image.SetEnabled(isSprite);
    if (isSprite) return void(context.uiService->SetSpriteImage(land.Land().spritesheet, assetName, image));
    const Object* prefab = context.prefabPool->LoadPrefab(templateFolder + assetName);
    if (!prefab) return;
    Object* shown = Instantiate(*prefab, &container);
    shown->FillParent();
    AssignMissingSprites(context, *shown);
}

void ShowStars(std::vector<Ref<SpriteOverrider>>& stars, int count, int shining) {
    ScrollItemManager<SpriteOverrider>(stars).GetScrollItems(count);
    for (int i = 0; i < count; ++i) stars[i]->SetUseOverrideSprite(i < shining);
}

bool LandSpriteReference::ReferenceMissing() const {
    return !image->GetSprite();
}
void LandSpriteReference::AssignSprite(GlobalContext& context) {
    EnsureSheetIsLoaded(context, spritesheetName);
    context.uiService->SetSpriteImage(spritesheetName, spriteName, *image);
}
void AssignMissingSprites(GlobalContext& context, Object& tree) {
    std::vector<SpriteReferenceBase*> references;
    tree.CollectInChildren(references, true);
    for (SpriteReferenceBase* reference : references) {
        if (reference->ReferenceMissing()) reference->AssignSprite(context);
    }
}
