// Text: styles from the theme, shaping, and the glyphs as a list that can be read and moved.
//
// A text goes through: parse tags -> split by style and font -> shape -> break lines -> place. It is shaped once, at a
// fixed size; fitting it into a box only repeats the line breaking.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Geometry.h"
#include "engine/draw/Sprite.h"

struct Effect;

struct TextStyle {
    std::string name, font = "body";  // "title" or "body"
    float size = 40;
    Color color, outlineColor;
    Color lowColor{0, 0, 0, -1};  // of the letters' feet, when `color` is only that of their tops
    float outline = 0;            // width in em; 0: none
    float shadow = 0;             // how far the outline is drawn again lower, in em
};

struct StyleRef {
    std::shared_ptr<const TextStyle> style;
    static constexpr const char* kWants = "a text style";
    const TextStyle* operator->() const { return style.get(); }
    explicit operator bool() const { return bool(style); }
};

// Justified lines are as wide as the box, but for the last one of a paragraph; flush ones all are.
enum class TextAlign : uint8_t { Left, Center, Right, Justified, Flush };
enum class TextPlace : uint8_t { Top, Middle, Bottom };  // in a box that is higher than the text

// One thing that is drawn: a glyph or an inline sprite.
struct TextItem {
    char32_t letter = 0;
    uint32_t character = 0;  // index of its first character in the text without tags
    uint16_t line = 0, word = 0, font = 0;
    uint32_t glyph = 0;
    Sprite sprite;  // set: an inline sprite instead of a glyph
    Vec2 origin;    // on the baseline, in the element's coordinates
    float size = 0, advance = 0;
    Vec2 across{1, 0}, up{0, 1};  // where its sides point; other values turn, stretch or slant it
    Color color;
    std::shared_ptr<const TextStyle> style;
    bool visible = true;     // spaces are not
    bool fromRight = false;  // the letter before it stands at its right

    // Of its cell: lower left, upper left, upper right, lower right.
    std::array<Vec2, 4> Corners() const;
    void Turn(float degrees);  // counter-clockwise, around the middle of its baseline
};

struct TextLayout {
    std::vector<TextItem> items;  // in the order of reading: Hebrew and Arabic begin at the right
    Vec2 size;                    // of the text, without the box around it
    int lines = 0;
    float fontSize = 0;       // after fitting
    bool splitsWord = false;  // one is longer than a line

    std::vector<std::pair<size_t, size_t>> Words() const;  // each the first item and the one after its last
};

struct TextRequest {
    std::string_view text;
    std::shared_ptr<const TextStyle> style;
    float fontSize = 0;  // 0: the style's
    float smallest = 0;  // above 0: shrink down to this to fit into the box
    Vec2 box{-1, -1};    // -1: as large as it likes
    TextAlign align = TextAlign::Center;
    TextPlace place = TextPlace::Middle;
    bool wrap = false;
    bool tags = true;  // off for what players wrote
};

class ShapedText;  // result of the steps that do not depend on the box

namespace Fonts {
void Load(const std::string& folder);
// Opens a font that no text has needed yet, so that the first text in its script is quick; false: all are open.
bool OpenNext();
std::shared_ptr<const ShapedText> Shape(const TextRequest& request);
TextLayout LayOut(const ShapedText& shaped, const TextRequest& request);
}  // namespace Fonts

namespace Theme {
void SetColor(std::string name, Color color);
void SetEffect(std::string name, const Effect& effect);
const Effect* FindEffect(std::string_view name);
std::vector<std::string> EffectNames();
// The colours and outline of one style on the font and size of another.
std::shared_ptr<const TextStyle> WithMaterial(const std::shared_ptr<const TextStyle>& style,
                                              const std::shared_ptr<const TextStyle>& material);
void SetStyle(TextStyle style);
const Color* FindColor(std::string_view name);
std::shared_ptr<const TextStyle> FindStyle(std::string_view name);
std::vector<std::string> ColorNames();
std::vector<std::string> StyleNames();
void Clear();
}  // namespace Theme
