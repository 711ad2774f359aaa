// Values of fields that name something: how their text is read.
#pragma once

#include <string_view>

#include "engine/draw/Font.h"
#include "engine/draw/Sprite.h"

bool ParseValue(Sprite& value, std::string_view text);
bool ParseValue(StyleRef& value, std::string_view text);

bool ParseNumbers(std::string_view text, float* values, int count);  // "10,-4"; exactly that many
