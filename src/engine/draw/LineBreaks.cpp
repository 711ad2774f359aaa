#include <thai/thwbrk.h>

#include "engine/draw/Shaping.h"

namespace {

constexpr std::u32string_view kClosing =
    U",.!?:;)]}%、。，．！？：；）］｝〕〉》」』】〗’”…‥・ー々ぁぃぅぇぉっゃゅょァィゥェォッャュョ";
constexpr std::u32string_view kOpening = U"([{（［｛〔〈《「『【〖‘“$";

bool IsThai(char32_t character) {
    return character >= 0x0E00 && character < 0x0E80;
}
// Scripts without spaces, in which any character may begin a line.
bool IsCjk(char32_t character) {
    return (character >= 0x2E80 && character < 0xA4D0) || (character >= 0xF900 && character < 0xFB00) ||
           (character >= 0xFF00 && character < 0xFFF0) || (character >= 0x20000 && character < 0x40000);
}

void FindThaiBreaks(const std::u32string& text, std::vector<bool>& breaks) {
    static ThBrk* const breaker = th_brk_new(nullptr);
    if (!breaker) return;
    for (size_t from = 0; from < text.size(); ++from) {
        if (!IsThai(text[from])) continue;
        size_t end = from;
        while (end < text.size() && IsThai(text[end])) ++end;
        const std::wstring words(text.begin() + static_cast<std::ptrdiff_t>(from),
                                 text.begin() + static_cast<std::ptrdiff_t>(end));
        std::vector<int> places(words.size());
        const int count = th_brk_wc_find_breaks(breaker, words.c_str(), places.data(), places.size());
        for (int i = 0; i < count; ++i) breaks[from + static_cast<size_t>(places[static_cast<size_t>(i)])] = true;
        from = end;
    }
}

}  // namespace

bool IsSpace(char32_t character) {
    return character == ' ' || character == '\t' || character == 0x3000 || character == 0x200B;
}

std::vector<bool> FindLineBreaks(const std::u32string& text) {
    std::vector<bool> breaks(text.size() + 1);
    bool thai = false;
    for (size_t i = 0; i < text.size(); ++i) {
        thai = thai || IsThai(text[i]);
        if (i == 0 || IsSpace(text[i]) || text[i] == kSpriteCharacter) continue;  // a picture stays with its word
        const char32_t before = text[i - 1], here = text[i];
        if (IsSpace(before) || before == '-') {
            breaks[i] = true;
        } else if (IsCjk(before) || IsCjk(here)) {
            breaks[i] = kClosing.find(here) == kClosing.npos && kOpening.find(before) == kOpening.npos;
        }
    }
    if (thai) FindThaiBreaks(text, breaks);
    return breaks;
}
