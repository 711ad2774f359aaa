#include "ui/UIService.h"

#include "app/Pools.h"
#include "engine/ui/Widgets.h"

// A missing sprite is no mistake: the image is cleared and the answer is false.
bool UIService::SetSpriteImage(const std::string& spritesheetName, const std::string& imageName, Image& image) const {
    const Sprite sprite = spritesheetPool.GetSprite(spritesheetName, imageName);
    image.SetSprite(sprite);
    return bool(sprite);
}
