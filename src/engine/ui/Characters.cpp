#include "engine/ui/Characters.h"

#include <hb.h>

#include "engine/draw/Markup.h"

namespace {

constexpr char32_t kJoiner = 0x200D;

bool IsFlagLetter(char32_t c) {
    return c >= 0x1F1E6 && c <= 0x1F1FF;
}

// Belongs to the character before it.
bool Extends(char32_t c) {
    if (c < 0x300) return false;
    if (c == kJoiner || c == 0x0E33 || c == 0x0EB3) return true;  // Thai and Lao AM are written as letters
    if ((c >= 0x1F3FB && c <= 0x1F3FF) || (c >= 0xE0020 && c <= 0xE007F)) return true;  // skin colours, tags
    switch (hb_unicode_general_category(hb_unicode_funcs_get_default(), c)) {
        case HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK:
        case HB_UNICODE_GENERAL_CATEGORY_ENCLOSING_MARK:
        case HB_UNICODE_GENERAL_CATEGORY_SPACING_MARK:
            return true;
        default:
            return false;
    }
}

bool IsBlank(char32_t c) {
    constexpr std::u32string_view kEmptyLetters = U"\u200B\u2800\u3164\uFFA0";  // a space, Braille, Hangul
    switch (hb_unicode_general_category(hb_unicode_funcs_get_default(), c)) {
        case HB_UNICODE_GENERAL_CATEGORY_CONTROL:
        case HB_UNICODE_GENERAL_CATEGORY_SPACE_SEPARATOR:
        case HB_UNICODE_GENERAL_CATEGORY_LINE_SEPARATOR:
        case HB_UNICODE_GENERAL_CATEGORY_PARAGRAPH_SEPARATOR:
            return true;
        default:
            return kEmptyLetters.find(c) != kEmptyLetters.npos;
    }
}

}  // namespace

std::u32string Characters::Of(std::string_view utf8) {
    std::u32string characters;
    for (size_t at = 0; at < utf8.size();) characters += NextCharacter(utf8, at);
    return characters;
}

std::string Characters::ToUtf8(std::u32string_view characters) {
    std::string utf8;
    for (const char32_t c : characters) {
        if (c < 0x80) {
            utf8 += static_cast<char>(c);
            continue;
        }
        const int more = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
        constexpr int kFirst[] = {0, 0xC0, 0xE0, 0xF0};
        utf8 += static_cast<char>(kFirst[more] | static_cast<int>(c >> 6 * more));
        for (int i = more; i-- > 0;) utf8 += static_cast<char>(0x80 | (c >> 6 * i & 0x3F));
    }
    return utf8;
}

size_t Characters::Next(std::u32string_view text, size_t at) {
    if (at >= text.size()) return text.size();
    const bool flag = IsFlagLetter(text[at++]);
    if (flag && at < text.size() && IsFlagLetter(text[at])) ++at;
    while (at < text.size() && (Extends(text[at]) || text[at - 1] == kJoiner)) ++at;
    return at;
}

size_t Characters::Previous(std::u32string_view text, size_t at) {
    size_t start = 0;
    for (size_t next = 0; next < at; next = Next(text, next)) start = next;
    return start;
}

std::u32string_view Characters::FirstOf(std::u32string_view text, size_t most) {
    size_t end = 0;
    for (size_t next = 0; end < text.size() && (next = Next(text, end)) <= most;) end = next;
    return text.substr(0, end);
}

std::u32string_view Characters::WithoutBlanksAround(std::u32string_view text) {
    while (!text.empty() && IsBlank(text.front())) text.remove_prefix(1);
    while (!text.empty() && IsBlank(text.back())) text.remove_suffix(1);
    return text;
}
