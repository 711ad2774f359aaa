// Lists of sprites, as the art build writes them:
//     page SHEET NUMBER WIDTH HEIGHT                     its picture is SHEET-NUMBER.png
//     sprite SHEET NAME PAGE X Y WIDTH HEIGHT SCALE      in pixels; SCALE: pixels for one canvas unit
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/draw/Sprite.h"

struct SheetIndex {
    struct Page {
        std::shared_ptr<SpritePage> picture;
        Vec2 size;
    };
    struct Sheet {
        std::map<int, Page> pages;
        std::map<std::string, std::shared_ptr<SpriteInfo>, std::less<>> sprites;
        void Load() const;     // ahead of time
        void Release() const;  // pages that nothing shows are freed
    };
    using OpenPage = std::function<std::shared_ptr<SpritePage>(const std::string& file, int width, int height)>;

    std::string Add(const std::string& list, const OpenPage& open);  // the lines that are wrong, or nothing

    std::map<std::string, Sheet, std::less<>> sheets;

private:
    bool AddLine(const std::string& line, const OpenPage& open);
};

const SheetIndex::Sheet* FindOwnSheet(std::string_view name);  // of those that the game brings along
