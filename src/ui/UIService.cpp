#include "ui/UIService.h"

#include "app/Pools.h"
#include "engine/device/Device.h"
#include "engine/ui/Widgets.h"

// Empty when there is none: for those who have another to show.
Sprite UIService::LoadSpriteFromSheet(const std::string& spritesheetName, const std::string& imageName) const {
    return spritesheetPool.GetSprite(spritesheetName, imageName);
}

// A missing sprite clears the image; the player sees a gap, so the log calls it an error.
bool UIService::SetSpriteImage(const std::string& spritesheetName, const std::string& imageName, Image& image) const {
    const Sprite sprite = LoadSpriteFromSheet(spritesheetName, imageName);
    image.SetSprite(sprite);
    if (!sprite && !imageName.empty()) {
        Log::Write(Log::Error, "the sheet " + spritesheetName + " has no sprite " + imageName);
    }
    return bool(sprite);
}
