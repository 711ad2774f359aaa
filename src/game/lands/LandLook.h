// Small things that all pictures of lands share: where something stands on them, and how it is shown.
#pragma once

#include <string>

#include "schema/config_types.h"
#include "ui/widgets/looks/SpriteReferenceBase.h"

class GlobalContext;
class Image;
class Object;

// Places an element by the pixels of a land's picture, x from the left and y from the top. It keeps its place when the
// picture is shown in another size.
struct LandFeatureViewSizer {
    static void SetSize(Object& element, AnchorPoint anchorPoint, Vec2 background, Vec2 place, Vec2 itemSize);
};

// A point for what flies onto a land: world units, and how far away that is, from 80 in front to 100 at the far end.
struct LandPoint {
    Vec2 place;
    float depth = 0;
};

// The look of a building's level or of an item: a sprite in the image, or a template that is put into the container.
// The answer is that template's copy; null: it is a sprite, or there is no such template.
struct LandLook {
    GraphicAssetMode mode = GraphicAssetMode::Sprite;
    std::string spritesheet, assetName, templateFolder;
};
Object* ShowLandLook(GlobalContext& context, const LandLook& look, Image& image, Object& container);

// An image whose sheet may come later than its template, as those of special lands do.
class LandSpriteReference final : public SpriteReferenceBase {
    UI_COMPONENT(LandSpriteReference, SpriteReferenceBase)
public:
    bool ReferenceMissing() const override;
    void AssignSprite(GlobalContext& context) override;

private:
    Ref<Image> image;
    std::string spriteName, spritesheetName;
};
void AssignMissingSprites(GlobalContext& context, Object& tree);
