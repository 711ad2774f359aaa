// A text as glyphs in the order of reading, before it is broken into lines. Lengths are canvas units at the size that
// was asked for.
#pragma once

#include "engine/draw/Markup.h"

class ShapedText {
public:
    struct Glyph {
        uint32_t character = 0, id = 0;
        uint16_t font = 0, look = 0, word = 0;
        uint16_t sprite = 0;  // number in sprites, from 1
        float advance = 0;
        Vec2 offset;
        bool canBreakBefore = false, isSpace = false, isNewLine = false;
    };
    std::u32string characters;
    std::vector<int8_t> levels;  // of each character: odd ones are written from the right. Empty: none is
    std::vector<Glyph> glyphs;
    std::vector<TextLook> looks;
    std::vector<Sprite> sprites;
    std::vector<std::pair<uint32_t, TextAlign>> alignments;
    float fontSize = 0;

    bool IsFromRight(size_t character) const { return !levels.empty() && levels[character] % 2 != 0; }
};

bool IsSpace(char32_t character);

// Whether a line may end before each character: after spaces, between Thai words, between Chinese characters but not
// before closing marks.
std::vector<bool> FindLineBreaks(const std::u32string& text);

constexpr uint16_t kNoFont = 0xFFFF;  // its file is missing: the letters are shown as blocks

// An inline sprite fills its line.
constexpr float kLineHeight = 1.16f, kAscent = 0.93f;  // in em; so capitals stand in the middle of the line
