#include "engine/draw/Markup.h"

#include "engine/device/Log.h"
#include "engine/template/Values.h"

char32_t NextCharacter(std::string_view text, size_t& at) {  // invalid UTF-8 becomes U+FFFD
    constexpr char32_t kBroken = 0xFFFD;
    const auto first = static_cast<uint8_t>(text[at++]);
    if (first < 0x80) return first;
    const int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
    if (first < 0xC2 || first > 0xF4 || at + static_cast<size_t>(more) > text.size()) return kBroken;
    char32_t character = first & (0x3F >> more);
    for (int i = 0; i < more; ++i) {
        const auto next = static_cast<uint8_t>(text[at + static_cast<size_t>(i)]);
        if ((next & 0xC0) != 0x80) return kBroken;
        character = character << 6 | (next & 0x3F);
    }
    at += static_cast<size_t>(more);
    return character;
}

namespace {

enum class TagKind : uint8_t { Color, Size, Font, Material, Bold, Italic };
struct OpenTag {
    TagKind kind;
    Color color;
    float size = 0;
    bool relative = false;
    std::shared_ptr<const TextStyle> style;
};

constexpr std::pair<std::string_view, TagKind> kTags[] = {{"color", TagKind::Color}, {"size", TagKind::Size},
                                                          {"font", TagKind::Font},   {"material", TagKind::Material},
                                                          {"b", TagKind::Bold},      {"i", TagKind::Italic}};

std::string_view WithoutQuotes(std::string_view value) {
    if (value.size() >= 2 && value.front() == '"' && value.back() == '"') return value.substr(1, value.size() - 2);
    return value;
}

class MarkupReader {
public:
    explicit MarkupReader(const TextRequest& request) : request(request) {
        base = {request.style, request.style->color, request.fontSize > 0 ? request.fontSize : request.style->size};
        text.allLooks.push_back(base);
    }

    MarkedText Read() {
        const std::string_view all = request.text;
        text.characters.reserve(all.size());
        text.looks.reserve(all.size());
        for (size_t at = 0; at < all.size();) {
            if (all[at] == '<' && request.tags) {
                const size_t end = all.find('>', at);
                if (end != all.npos && ReadTag(all.substr(at + 1, end - at - 1))) {
                    at = end + 1;
                    continue;
                }
            }
            const char32_t character = NextCharacter(all, at);
            if (character != '\r' && character != kLiteralMark) Add(character);
        }
        return std::move(text);
    }

private:
    void Add(char32_t character) {
        text.characters.push_back(character);
        text.looks.push_back(static_cast<uint16_t>(text.allLooks.size() - 1));
    }

    bool ReadTag(std::string_view tag) {  // false: it is none
        if (tag.starts_with('/')) return Close(tag.substr(1));
        if (tag.starts_with("sprite name=")) {
            text.sprites.push_back(Sprites::Need(WithoutQuotes(tag.substr(12))));
            Add(kSpriteCharacter);
            return true;
        }
        if (tag.starts_with("align=")) return Align(WithoutQuotes(tag.substr(6)));
        const size_t equals = std::min(tag.find('='), tag.size());
        for (const auto& [name, kind] : kTags) {
            if (tag.substr(0, equals) != name) continue;
            OpenTag opened{kind};
            if (!ReadValue(opened, WithoutQuotes(tag.substr(std::min(equals + 1, tag.size()))))) return false;
            open.push_back(std::move(opened));
            LookChanged();
            return true;
        }
        return false;
    }

    static bool ReadValue(OpenTag& tag, std::string_view value) {
        switch (tag.kind) {
            case TagKind::Color:
                return ParseValue(tag.color, value);
            case TagKind::Size:
                tag.relative = value.starts_with('+') || value.starts_with('-');
                if (value.starts_with('+')) value.remove_prefix(1);
                return ParseValue(tag.size, value);
            case TagKind::Font:
            case TagKind::Material:
                tag.style = Theme::FindStyle(value);
                if (!tag.style) Log::Write(Log::Error, "a text asks for the unknown style " + std::string(value));
                return true;
            case TagKind::Bold:
            case TagKind::Italic:
                return value.empty();
        }
        return false;
    }

    bool Close(std::string_view name) {
        for (const auto& [known, kind] : kTags) {
            if (name != known) continue;
            const auto last =
                std::find_if(open.rbegin(), open.rend(), [kind = kind](auto& t) { return t.kind == kind; });
            if (last != open.rend()) open.erase(std::next(last).base());
            LookChanged();
            return true;
        }
        return false;
    }

    bool Align(std::string_view word) {
        TextAlign align;
        if (!ParseValue(align, word)) return false;
        text.alignments.push_back({static_cast<uint32_t>(text.characters.size()), align});
        return true;
    }

    void LookChanged() {
        TextLook look = base;
        for (const OpenTag& tag : open) {
            if (tag.kind == TagKind::Color) look.color = tag.color;
            if (tag.kind == TagKind::Size) look.size = std::max(1.f, tag.relative ? look.size + tag.size : tag.size);
            if (!tag.style) continue;
            auto mixed = std::make_shared<TextStyle>(tag.kind == TagKind::Font ? *look.style : *tag.style);
            mixed->font = tag.kind == TagKind::Font ? tag.style->font : look.style->font;
            if (tag.kind == TagKind::Material) look.color = mixed->color;
            look.style = std::move(mixed);
        }
        text.allLooks.push_back(std::move(look));
    }

    const TextRequest& request;
    MarkedText text;
    TextLook base;
    std::vector<OpenTag> open;
};

}  // namespace

MarkedText ReadMarkup(const TextRequest& request) {
    return MarkupReader(request).Read();
}
