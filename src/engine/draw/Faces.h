// The font files, and which of them shows which character. A chain is the list of fonts that are tried in turn. Files
// are opened when a character needs them.
#pragma once

#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb.h>

#include <string>
#include <string_view>

struct Face {
    std::string file;
    float bolder = 0;  // em: how much thicker its strokes are drawn, to stand beside the others
    FT_Face outlines = nullptr;
    hb_font_t* shaping = nullptr;  // its positions are in 1/kShapingUnits of the font size
    bool tried = false;
    bool ordered = false;  // another thread opens it
};
constexpr int kShapingUnits = 4096;

namespace Faces {
FT_Library Library();
void SetChains(const std::string& folder);
bool OpenNext();  // see Fonts::OpenNext

// The number of the face for a character, -1 when there are no fonts at all. `previous` is that of the character
// before, which keeps its marks.
int For(char32_t character, std::string_view chain, int previous);
Face& Get(int number);  // stays valid for the whole run
}  // namespace Faces
