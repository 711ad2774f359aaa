// Reads what templates write for a sprite, text style, effect, rectangle or alignment (`icon=coin`). Include it in the
// .cpp whose UI_TEMPLATE names a field of such a type.
#pragma once

#include <string_view>

#include "engine/draw/Canvas.h"
#include "engine/draw/Font.h"
#include "engine/draw/Sprite.h"
#include "engine/motion/Interpolator.h"
#include "engine/template/Fields.h"
#include "engine/ui/Widgets.h"

bool ParseValue(Sprite& value, std::string_view text);
bool ParseValue(StyleRef& value, std::string_view text);
bool ParseValue(Effect& value, std::string_view text);
bool ParseValue(Rect& value, std::string_view text);
template <>
inline constexpr const char* kWantsOf<TextAlign> = "left, center, right, justified or flush";
bool ParseValue(TextAlign& value, std::string_view text);
template <>
inline constexpr const char* kWantsOf<TextPlace> = "top, middle or bottom";
bool ParseValue(TextPlace& value, std::string_view text);

template <>
inline constexpr const char* kWantsOf<FillFrom> = "left, right, bottom, top or radial";
bool ParseValue(FillFrom& value, std::string_view text);
template <>
inline constexpr const char* kWantsOf<Side> = "start, center or end";
bool ParseValue(Side& value, std::string_view text);
template <>
inline constexpr const char* kWantsOf<InterpolationMode> = "Linear, EaseIn, EaseOut, EaseInOut or Wobble";
bool ParseValue(InterpolationMode& value, std::string_view text);

// For enumerations: finds a word in a list whose order is that of the values.
template <class T>
bool ParseWord(T& value, std::string_view text, std::initializer_list<std::string_view> words) {
    const auto found = std::find(words.begin(), words.end(), text);
    if (found == words.end()) return false;
    value = static_cast<T>(found - words.begin());
    return true;
}

// Why a value finds not all the sprites that it names ("bird", "0:bird_1,.1:bird_2", "bird_*"): "; did you mean
// 'bard'?"
std::string SpriteHint(std::string_view value);

bool ParseNumbers(std::string_view text, float* values, int count);  // "10,-4"; exactly that many
