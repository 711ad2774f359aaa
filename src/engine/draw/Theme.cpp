#include "engine/draw/Canvas.h"
#include "engine/draw/Font.h"

namespace {

struct Known {
    std::map<std::string, Color, std::less<>> colors{{"white", {1, 1, 1, 1}}, {"black", {0, 0, 0, 1}}};
    std::map<std::string, std::shared_ptr<const TextStyle>, std::less<>> styles;
    std::map<std::string, Effect, std::less<>> effects;
    using Style = std::shared_ptr<const TextStyle>;
    std::map<std::pair<Style, Style>, Style> mixed;
};
Known& known() {
    static Known& all = *new Known;
    return all;
}

template <class Value>
std::vector<std::string> NamesOf(const std::map<std::string, Value, std::less<>>& values) {
    std::vector<std::string> names;
    for (const auto& [name, value] : values) names.push_back(name);
    return names;
}

}  // namespace

void Theme::SetColor(std::string name, Color color) {
    known().colors[std::move(name)] = color;
}
void Theme::SetStyle(TextStyle style) {
    const std::string name = style.name;
    known().styles[name] = std::make_shared<TextStyle>(std::move(style));
}
const Color* Theme::FindColor(std::string_view name) {
    const auto found = known().colors.find(name);
    return found == known().colors.end() ? nullptr : &found->second;
}
std::shared_ptr<const TextStyle> Theme::FindStyle(std::string_view name) {
    const auto found = known().styles.find(name);
    return found == known().styles.end() ? nullptr : found->second;
}
void Theme::SetEffect(std::string name, const Effect& effect) {
    known().effects[std::move(name)] = effect;
}
const Effect* Theme::FindEffect(std::string_view name) {
    const auto found = known().effects.find(name);
    return found == known().effects.end() ? nullptr : &found->second;
}
std::vector<std::string> Theme::EffectNames() {
    return NamesOf(known().effects);
}

// Always the same object for the same two styles, as shaped texts are found by its address.
std::shared_ptr<const TextStyle> Theme::WithMaterial(const std::shared_ptr<const TextStyle>& style,
                                                     const std::shared_ptr<const TextStyle>& material) {
    if (!style || !material) return style;
    std::shared_ptr<const TextStyle>& result = known().mixed[{style, material}];
    if (!result) {
        TextStyle made = *material;
        made.name = style->name;
        made.font = style->font;
        made.size = style->size;
        result = std::make_shared<const TextStyle>(std::move(made));
    }
    return result;
}

std::vector<std::string> Theme::ColorNames() {
    return NamesOf(known().colors);
}
std::vector<std::string> Theme::StyleNames() {
    return NamesOf(known().styles);
}
void Theme::Clear() {
    known() = {};
}
