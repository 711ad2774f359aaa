// Pictures as templates name them: "red,blue", or "coin_*" for coin_1, coin_2 and so on, in order; all of one sheet.
#pragma once

#include <string_view>
#include <vector>

#include "engine/draw/Sprite.h"

struct SpriteList {
    std::vector<Sprite> all;
    static constexpr const char* kWants = "sprites: one,two or one_*";
};
bool ParseValue(SpriteList& value, std::string_view text);
