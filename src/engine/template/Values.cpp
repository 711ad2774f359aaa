#include "engine/template/Values.h"

#include <charconv>

#include "engine/template/Lists.h"
#include "engine/template/Node.h"

bool ParseNumbers(std::string_view text, float* values, int count) {
    for (int i = 0; i < count; ++i) {
        const size_t comma = i + 1 < count ? text.find(',') : text.npos;
        if (i + 1 < count && comma == text.npos) return false;
        if (!ParseValue(values[i], text.substr(0, comma))) return false;
        if (comma != text.npos) text.remove_prefix(comma + 1);
    }
    return true;
}

std::string SpriteHint(std::string_view value) {
    while (!value.empty()) {
        std::string_view name = TakePart(value);
        name.remove_prefix(name.find(':') + 1);  // without its time
        name = name.substr(0, std::min(name.find('*'), name.size() - 1) + 1);
        const size_t having = Sprites::SheetsWith(name).size();
        if (having > 1) return "; " + Sprites::WhyNotFound(name);
        if (having == 0 && !Sprites::Find(name)) return Nearest(name, Sprites::Names());
    }
    return {};
}

bool ParseValue(float& value, std::string_view text) {  // "nan" and "inf" are none: they would spoil a whole layout
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size() && !text.empty() && std::isfinite(value);
}
bool ParseValue(int& value, std::string_view text) {
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size() && !text.empty();
}
bool ParseValue(bool& value, std::string_view text) {
    value = text == "yes";
    return value || text == "no";
}
bool ParseValue(std::string& value, std::string_view text) {
    value = text;
    return true;
}
bool ParseValue(Vec2& value, std::string_view text) {
    float numbers[2];
    if (!ParseNumbers(text, numbers, 2)) return false;
    value = {numbers[0], numbers[1]};
    return true;
}
bool ParseValue(Insets& value, std::string_view text) {
    float n[4];
    if (ParseNumbers(text, n, 1)) {
        value = {n[0], n[0], n[0], n[0]};
    } else if (ParseNumbers(text, n, 2)) {
        value = {n[0], n[1], n[0], n[1]};
    } else if (ParseNumbers(text, n, 4)) {
        value = {n[0], n[1], n[2], n[3]};
    } else {
        return false;
    }
    return true;
}
bool ParseValue(Color& value, std::string_view text) {
    if (const Color* named = Theme::FindColor(text)) {
        value = *named;
        return true;
    }
    if ((text.size() != 7 && text.size() != 9) || text[0] != '#') return false;
    uint32_t bits = 0;
    const auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), bits, 16);
    if (error != std::errc() || end != text.data() + text.size()) return false;
    if (text.size() == 7) bits = bits << 8 | 0xff;
    const auto part = [bits](int shift) { return static_cast<float>(bits >> shift & 0xff) / 255; };
    value = {part(24), part(16), part(8), part(0)};
    return true;
}
bool ParseValue(Sprite& value, std::string_view text) {
    value = Sprites::Find(text);
    return bool(value);
}
bool ParseValue(StyleRef& value, std::string_view text) {
    value.style = Theme::FindStyle(text);
    return bool(value);
}
bool ParseValue(Effect& value, std::string_view text) {
    const Effect* named = Theme::FindEffect(text);
    if (named) value = *named;
    return named != nullptr;
}
bool ParseValue(Rect& value, std::string_view text) {
    float n[4];
    if (!ParseNumbers(text, n, 4)) return false;
    value = {{n[0], n[1]}, {n[0] + n[2], n[1] + n[3]}};
    return true;
}
bool ParseValue(TextAlign& value, std::string_view text) {
    return ParseWord(value, text, {"left", "center", "right", "justified", "flush"});
}
bool ParseValue(TextPlace& value, std::string_view text) {
    return ParseWord(value, text, {"top", "middle", "bottom"});
}
bool ParseValue(FillFrom& value, std::string_view text) {
    return ParseWord(value, text, {"left", "right", "bottom", "top", "radial"});
}
bool ParseValue(Side& value, std::string_view text) {
    return ParseWord(value, text, {"start", "center", "end"});
}
bool ParseValue(InterpolationMode& value, std::string_view text) {
    return ParseWord(value, text, {"Linear", "EaseIn", "EaseOut", "EaseInOut", "Wobble"});
}
