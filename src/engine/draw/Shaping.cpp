#include "engine/draw/Shaping.h"

#include "engine/draw/Faces.h"

namespace {

constexpr float kSpriteMargin = 0.06f;  // em, on both sides of an inline sprite

// Takes over the glyphs of one stretch of characters that share font and look.
void ShapeRun(ShapedText& shaped, const std::u32string& characters, size_t from, size_t end, int font, uint16_t look) {
    static hb_buffer_t* const buffer = hb_buffer_create();
    const size_t first = shaped.glyphs.size();
    const float size = shaped.looks[look].size;
    if (font < 0 || !Faces::Get(font).shaping) {  // without fonts a text still has its place
        for (size_t i = from; i < end; ++i) {
            shaped.glyphs.push_back(
                {.character = static_cast<uint32_t>(i), .font = kNoFont, .look = look, .advance = size / 2});
        }
        return;
    }
    hb_buffer_clear_contents(buffer);
    hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(characters.data()),
                        static_cast<int>(characters.size()), static_cast<unsigned>(from), static_cast<int>(end - from));
    hb_buffer_guess_segment_properties(buffer);  // a name in Arabic or Hebrew comes out in the order of reading
    hb_shape(Faces::Get(font).shaping, buffer, nullptr, 0);
    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, &count);
    const float unit = size / kShapingUnits;
    shaped.glyphs.reserve(first + count);
    for (unsigned i = 0; i < count; ++i) {
        ShapedText::Glyph glyph;
        glyph.character = infos[i].cluster;
        glyph.id = infos[i].codepoint;
        glyph.font = static_cast<uint16_t>(font);
        glyph.look = look;
        glyph.advance = static_cast<float>(positions[i].x_advance) * unit;
        glyph.offset = {static_cast<float>(positions[i].x_offset) * unit,
                        static_cast<float>(positions[i].y_offset) * unit};
        shaped.glyphs.push_back(glyph);
    }
}

// Where words begin, and where a line may end.
void MarkWords(ShapedText& shaped) {
    const std::vector<bool> breaks = FindLineBreaks(shaped.characters);
    uint16_t word = 0;
    ShapedText::Glyph* wordBegins = nullptr;
    for (ShapedText::Glyph& glyph : shaped.glyphs) {
        glyph.isSpace = IsSpace(shaped.characters[glyph.character]);
        glyph.canBreakBefore = breaks[glyph.character];
        glyph.word = word;
        if (glyph.isSpace || glyph.isNewLine) {
            ++word;
            wordBegins = nullptr;
        } else if (!wordBegins) {
            wordBegins = &glyph;
        } else if (glyph.character < wordBegins->character) {  // written from the right: its first letter comes last
            wordBegins->canBreakBefore |= std::exchange(glyph.canBreakBefore, false);
        }
    }
}

std::shared_ptr<const ShapedText> ShapeMarked(MarkedText text, float fontSize) {
    auto shaped = std::make_shared<ShapedText>();
    shaped->fontSize = fontSize;
    shaped->looks = std::move(text.allLooks);
    shaped->sprites = std::move(text.sprites);
    shaped->alignments = std::move(text.alignments);
    shaped->characters = std::move(text.characters);
    const std::u32string& characters = shaped->characters;
    const size_t count = characters.size();
    uint16_t nextSprite = 0;
    int font = -1;
    for (size_t from = 0; from < count;) {
        const uint16_t look = text.looks[from];
        const char32_t first = characters[from];
        if (first == '\n' || (first == kSpriteCharacter && nextSprite < shaped->sprites.size())) {
            ShapedText::Glyph glyph{.character = static_cast<uint32_t>(from), .look = look};
            glyph.isNewLine = first == '\n';
            if (!glyph.isNewLine) {
                const Vec2 natural = shaped->sprites[nextSprite]->size;
                glyph.sprite = ++nextSprite;
                glyph.advance = shaped->looks[look].size * (kLineHeight * natural.x / natural.y + 2 * kSpriteMargin);
            }
            shaped->glyphs.push_back(glyph);
            ++from;
            continue;
        }
        const std::string& chain = shaped->looks[look].style->font;
        font = Faces::For(first, chain, font);
        size_t end = from + 1;
        while (end < count && text.looks[end] == look && characters[end] != '\n' &&
               characters[end] != kSpriteCharacter && Faces::For(characters[end], chain, font) == font) {
            ++end;
        }
        ShapeRun(*shaped, characters, from, end, font, look);
        from = end;
    }
    MarkWords(*shaped);
    return shaped;
}

// ---- Results are kept: most texts are shaped again and again with every opening of a screen.

struct ShapeKey {
    std::string text;
    std::shared_ptr<const TextStyle> style;  // kept, so that its address is not used again
    float fontSize;
    bool tags;
};
struct ShapeKeyView {
    std::string_view text;
    const TextStyle* style;
    float fontSize;
    bool tags;
    ShapeKeyView(const TextRequest& request)
        : text(request.text), style(request.style.get()), fontSize(request.fontSize), tags(request.tags) {}
    ShapeKeyView(const ShapeKey& key)
        : text(key.text), style(key.style.get()), fontSize(key.fontSize), tags(key.tags) {}
    bool operator==(const ShapeKeyView&) const = default;
};
struct ShapeHash {
    using is_transparent = void;
    size_t operator()(const ShapeKeyView& key) const {
        return std::hash<std::string_view>()(key.text) ^ std::hash<const void*>()(key.style) ^
               std::hash<float>()(key.fontSize);
    }
};
struct ShapeEqual {
    using is_transparent = void;
    bool operator()(const ShapeKeyView& a, const ShapeKeyView& b) const { return a == b; }
};
using ShapeCache = std::unordered_map<ShapeKey, std::shared_ptr<const ShapedText>, ShapeHash, ShapeEqual>;

constexpr size_t kCacheSize = 500;
ShapeCache recent, older;  // a full one becomes the older one, so what is in use stays

std::shared_ptr<const ShapedText> Remember(const TextRequest& request, std::shared_ptr<const ShapedText> shaped) {
    if (recent.size() >= kCacheSize) {
        older = std::move(recent);
        recent.clear();
    }
    recent.emplace(ShapeKey{std::string(request.text), request.style, request.fontSize, request.tags}, shaped);
    return shaped;
}

}  // namespace

std::shared_ptr<const ShapedText> Fonts::Shape(const TextRequest& request) {
    if (!request.style) {
        static const auto plain = std::make_shared<const TextStyle>();
        TextRequest styled = request;
        styled.style = plain;
        return Shape(styled);
    }
    if (const auto known = recent.find(ShapeKeyView(request)); known != recent.end()) return known->second;
    if (const auto known = older.find(ShapeKeyView(request)); known != older.end()) {
        return Remember(request, known->second);
    }
    const float fontSize = request.fontSize > 0 ? request.fontSize : request.style->size;
    return Remember(request, ShapeMarked(ReadMarkup(request), fontSize));
}

bool Fonts::OpenNext() {
    return Faces::OpenNext();
}

void Fonts::Load(const std::string& folder) {
    Faces::SetChains(folder);
    recent.clear();
    older.clear();
}
