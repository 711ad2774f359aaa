// Small things that all pictures of lands share: where something stands on them, and how it is shown.
#pragma once

#include <string>

#include "schema/config_types.h"
#include "ui/widgets/looks/SpriteReferenceBase.h"

class GlobalContext;
class Image;
class Object;
class ShownLand;
class SpriteOverrider;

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

inline Vec2 Pixels(int32_t x, int32_t y) {
    return {static_cast<float>(x), static_cast<float>(y)};
}

// The look of a building's level or of an item: a sprite in the image, or a template that is put into the container.
void ShowLandLook(const ShownLand& land, GraphicAssetMode mode, const std::string& assetName,
                  const std::string& templateFolder, Image& image, Object& container);

// Of that many stars the first ones shine.
void ShowStars(std::vector<Ref<SpriteOverrider>>& stars, int count, int shining);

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
