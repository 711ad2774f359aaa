// Gives the pixels of the sprites on a page of a sheet, or of one picture from elsewhere.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "engine/draw/Pixels.h"
#include "engine/draw/Sprite.h"

class SheetFiles;
class SheetPictures;

class SpritePage {
public:
    SpritePage() = default;  // the placeholder for what is missing
    SpritePage(const std::string& pageFile, std::shared_ptr<const SheetFiles> files, int width, int height);
    using Read = std::function<Pixels()>;  // on another thread, as often as it is needed
    explicit SpritePage(Read whole) : whole(std::move(whole)) {}

    Pixels ReadSprite(const SpriteInfo& sprite) const;  // on any thread
    bool IsQuick() const;                               // a sprite is read without the whole page
    void AddSprite(int x, int y, int numberInSheet) { numbers[{x, y}] = numberInSheet; }

    bool IsHeld() const { return only.use_count() > 1; }  // by more than its texture

    const int width = 0, height = 0;
    bool released = false;                 // its sprites leave memory as soon as a frame does without them
    std::weak_ptr<const SpriteInfo> only;  // the sprite of a picture from elsewhere

private:
    std::shared_ptr<const SheetPictures> pictures;
    std::map<std::pair<int, int>, int> numbers;  // by their place
    Read whole;
};

// Sprites that LoadSheet has asked for and that are in no texture yet.
std::vector<Sprite>& SpritesAhead();
bool& SpritesAreComing();  // the window still reads some of these, or sprites that it has to show
