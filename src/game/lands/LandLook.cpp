#include "game/lands/LandLook.h"

#include "app/GlobalContext.h"
#include "app/Pools.h"
#include "engine/template/Fields.h"
#include "engine/ui/Widgets.h"
#include "ui/UIService.h"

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

Object* ShowLandLook(GlobalContext& context, const LandLook& look, Image& image, Object& container) {
    container.DestroyChildren();
    image.SetEnabled(look.mode == GraphicAssetMode::Sprite);
    if (look.mode == GraphicAssetMode::Sprite) {
        context.uiService->SetSpriteImage(look.spritesheet, look.assetName, image);
        return nullptr;
    }
    const Object* prefab = context.prefabPool->LoadPrefab(look.templateFolder + look.assetName);
    if (!prefab) return nullptr;
    Object* shown = Instantiate(*prefab, &container);
    shown->FillParent();
    AssignMissingSprites(context, *shown);
    return shown;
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
