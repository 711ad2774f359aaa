#include "engine/draw/Shaping.h"

#include <fribidi.h>

#include "engine/draw/Faces.h"

namespace {

constexpr float kSpriteMargin = 0.06f;  // em, on both sides of an inline sprite

// By Unicode's bidirectional algorithm, for each paragraph. The game's own texts are written from the left whatever
// name they begin with; what players write goes by its first letter.
std::vector<int8_t> FindLevels(const std::u32string& text, bool isOwn) {
    constexpr char32_t kHebrew = 0x590;  // the first letters that are written from the right
    const auto isFromRight = [](char32_t c) { return c >= kHebrew && FRIBIDI_IS_RTL(fribidi_get_bidi_type(c)); };
    if (std::none_of(text.begin(), text.end(), isFromRight)) return {};
    std::vector<int8_t> levels(text.size());
    std::vector<FriBidiCharType> types(text.size());
    std::vector<FriBidiBracketType> brackets(text.size());
    for (size_t from = 0; from < text.size();) {
        const size_t end = std::min(text.find('\n', from), text.size() - 1) + 1;
        const auto length = static_cast<FriBidiStrIndex>(end - from);
        const auto* characters = reinterpret_cast<const FriBidiChar*>(&text[from]);
        FriBidiParType direction = isOwn ? FRIBIDI_PAR_LTR : FRIBIDI_PAR_ON;
        fribidi_get_bidi_types(characters, length, types.data());
        fribidi_get_bracket_types(characters, length, types.data(), brackets.data());
        if (!fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), length, &direction, &levels[from])) {
            return {};  // no memory
        }
        from = end;
    }
    return levels;
}

// Takes over the glyphs of one stretch of characters that share font, look and direction.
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
    hb_buffer_set_direction(buffer, shaped.IsFromRight(from) ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(Faces::Get(font).shaping, buffer, nullptr, 0);
    if (shaped.IsFromRight(from)) hb_buffer_reverse(buffer);  // into the order of reading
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
    for (ShapedText::Glyph& glyph : shaped.glyphs) {
        glyph.isSpace = IsSpace(shaped.characters[glyph.character]);
        glyph.canBreakBefore = breaks[glyph.character];
        glyph.word = word;
        if (glyph.isSpace || glyph.isNewLine) ++word;
    }
}

// An outline takes nothing from the blank between it and text without one.
void WidenBlanks(ShapedText& shaped) {
    const auto outline = [&](const ShapedText::Glyph& glyph) {
        const TextLook& look = shaped.looks[glyph.look];
        return look.style->outline * look.size;
    };
    for (size_t i = 1; i < shaped.glyphs.size(); ++i) {
        ShapedText::Glyph &left = shaped.glyphs[i - 1], &right = shaped.glyphs[i];
        if (left.look == right.look || left.isSpace == right.isSpace) continue;
        ShapedText::Glyph& blank = left.isSpace ? left : right;
        blank.advance += std::abs(outline(left) - outline(right));
    }
}

std::shared_ptr<const ShapedText> ShapeMarked(const TextRequest& request) {
    MarkedText text = ReadMarkup(request);
    auto shaped = std::make_shared<ShapedText>();
    shaped->fontSize = request.fontSize > 0 ? request.fontSize : request.style->size;
    shaped->looks = std::move(text.allLooks);
    shaped->sprites = std::move(text.sprites);
    shaped->alignments = std::move(text.alignments);
    shaped->characters = std::move(text.characters);
    const std::u32string& characters = shaped->characters;
    shaped->levels = FindLevels(characters, request.tags);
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
               characters[end] != kSpriteCharacter && shaped->IsFromRight(end) == shaped->IsFromRight(from) &&
               Faces::For(characters[end], chain, font) == font) {
            ++end;
        }
        ShapeRun(*shaped, characters, from, end, font, look);
        from = end;
    }
    MarkWords(*shaped);
    WidenBlanks(*shaped);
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
    return Remember(request, ShapeMarked(request));
}

bool Fonts::OpenNext() {
    return Faces::OpenNext();
}

void Fonts::Load(const std::string& folder) {
    Faces::SetChains(folder);
    recent.clear();
    older.clear();
}
