// Reads the tags in a text:
//     <color=#FFD95E> <color=gold>     <size=+8> <size=-8> <size=40>
//     <font=title>: the font of a text style; <material=onDark>: its colours and outline
//     <sprite name=coin>     <align=left>, never closed     <b> and <i> change nothing
// Closing tags may come in any order: </color> ends the last colour that is open. What is no tag is shown as it stands,
// also what has the invisible U+2060 behind its "<".
#pragma once

#include "engine/draw/Font.h"

struct TextLook {
    std::shared_ptr<const TextStyle> style;
    Color color;
    float size = 0;
};

struct MarkedText {
    std::u32string characters;    // without the tags; kSpriteCharacter for each sprite
    std::vector<uint16_t> looks;  // of each character: number in allLooks
    std::vector<TextLook> allLooks;
    std::vector<Sprite> sprites;                             // in order
    std::vector<std::pair<uint32_t, TextAlign>> alignments;  // from that character on
};
constexpr char32_t kSpriteCharacter = 0xFFFC, kLiteralMark = 0x2060;

MarkedText ReadMarkup(const TextRequest& request);

char32_t NextCharacter(std::string_view utf8, size_t& at);
