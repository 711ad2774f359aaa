#include "engine/template/Parts.h"

#include "engine/template/Fields.h"
#include "engine/template/Values.h"

namespace {

void ReadColors(const Node& node, Mistakes& mistakes) {
    for (const auto& [name, value, column] : node.attributes) {
        Color color;
        if (ParseValue(color, value)) {
            Theme::SetColor(name, color);
        } else {
            mistakes.Add(node.At(column), "expected #rrggbb or #rrggbbaa");
        }
    }
}

void ReadSlices(const Node& node, Mistakes& mistakes) {
    for (const auto& [name, value, column] : node.attributes) {
        Insets slice;
        if (!Sprites::Find(name)) {
            mistakes.Add(node.At(column), "no sprite " + Quoted(name) + SpriteHint(name));
        } else if (ParseValue(slice, value)) {
            Sprites::SetSlice(name, slice);
        } else {
            mistakes.Add(node.At(column), "expected 1, 2 or 4 numbers");
        }
    }
}

void ReadStyle(const Node& node, Mistakes& mistakes) {
    TextStyle style;
    style.name = node.words[0].text;
    for (const auto& [key, value, column] : node.attributes) {
        const bool valid = key == "font"           ? (style.font = value, value == "title" || value == "body")
                           : key == "size"         ? ParseValue(style.size, value)
                           : key == "color"        ? ParseValue(style.color, value)
                           : key == "outline"      ? ParseValue(style.outline, value)
                           : key == "outlineColor" ? ParseValue(style.outlineColor, value)
                           : key == "shadow"       ? ParseValue(style.shadow, value)
                           : key == "lowColor"     ? ParseValue(style.lowColor, value)
                                                   : false;
        if (!valid) {
            mistakes.Add(node.At(column),
                         "a text style has font, size, color, lowColor, outline, outlineColor, shadow");
        }
    }
    Theme::SetStyle(std::move(style));
}

void ReadEffect(const Node& node, Mistakes& mistakes) {
    Effect effect;
    for (const auto& [key, value, column] : node.attributes) {
        const bool valid = key == "grey"           ? ParseValue(effect.grey, value)
                           : key == "additive"     ? ParseValue(effect.additive, value)
                           : key == "shape"        ? ParseValue(effect.shape, value)
                           : key == "tint"         ? ParseValue(effect.tint, value)
                           : key == "glow"         ? ParseValue(effect.glow, value)
                           : key == "outline"      ? ParseValue(effect.outline, value)
                           : key == "outlineColor" ? ParseValue(effect.outlineColor, value)
                                                   : false;
        if (!valid) {
            mistakes.Add(node.At(column), "an effect has grey, additive, shape, tint, glow, outline, outlineColor");
        }
    }
    Theme::SetEffect(node.words[0].text, effect);
}

void Blame(Node& node, const Place& use, const std::string& part) {
    node.place = use;
    node.part = part;
    for (auto& attribute : node.attributes) attribute.column = use.column;
    for (auto& word : node.words) word.column = use.column;
    for (Node& child : node.children) Blame(child, use, part);
}

void Replace(Node& node, const std::string& parameter, const std::string& value) {
    const auto replace = [&](std::string& text) {
        if (text == parameter) text = value;
    };
    replace(node.text);
    for (auto& word : node.words) replace(word.text);
    for (auto& attribute : node.attributes) replace(attribute.value);
    for (Node& child : node.children) Replace(child, parameter, value);
}

// A $name that no use can fill would be shown as it stands.
void CheckParameters(const Node& node, const std::vector<Node::Attribute>& parameters, Mistakes& mistakes) {
    std::vector<std::string> names;
    for (const auto& parameter : parameters) names.push_back("$" + parameter.key);
    const auto check = [&](const std::string& text, int column) {
        if (!text.starts_with('$') || std::find(names.begin(), names.end(), text) != names.end()) return;
        mistakes.Add(node.At(column), "the part has no parameter " + Quoted(text) + Nearest(text, names));
    };
    check(node.text, node.place.column);
    for (const auto& word : node.words) check(word.text, word.column);
    for (const auto& attribute : node.attributes) check(attribute.value, attribute.column);
    for (const Node& child : node.children) CheckParameters(child, parameters, mistakes);
}

bool FillSlot(Node& node, const std::vector<Node>& content) {
    for (size_t i = 0; i < node.children.size(); ++i) {
        if (node.children[i].kind == "slot") {
            node.children.erase(node.children.begin() + static_cast<ptrdiff_t>(i));
            node.children.insert(node.children.begin() + static_cast<ptrdiff_t>(i), content.begin(), content.end());
            return true;
        }
        if (FillSlot(node.children[i], content)) return true;
    }
    return false;
}

std::vector<std::string> Split(std::string_view kinds) {
    std::vector<std::string> all;
    while (true) {
        const size_t plus = kinds.find('+');
        all.emplace_back(kinds.substr(0, plus));
        if (plus == kinds.npos) return all;
        kinds.remove_prefix(plus + 1);
    }
}

}  // namespace

void ThemeParts::Read(const std::string& file, std::string_view text, Mistakes& mistakes) {
    for (Node& node : ParseTemplate(file, text, mistakes)) {
        if (node.words.size() == 1 && !known.insert(node.kind + " " + node.words[0].text).second) {
            mistakes.Add(node.place, "a second " + node.kind + " " + Quoted(node.words[0].text));
        }
        if (node.kind == "colors") {
            ReadColors(node, mistakes);
        } else if (node.kind == "slices") {
            ReadSlices(node, mistakes);
        } else if (node.kind == "textstyle" && node.words.size() == 1) {
            ReadStyle(node, mistakes);
        } else if (node.kind == "effect" && node.words.size() == 1) {
            ReadEffect(node, mistakes);
        } else if (node.kind == "part" && node.words.size() == 1 && node.children.size() == 1) {
            const std::string name = node.words[0].text;
            CheckParameters(node.children[0], node.attributes, mistakes);
            std::set<std::string> seen;
            if (Contains(node.children[0], name, seen)) {  // of several that form a ring the last one is refused
                mistakes.Add(node.place, "the part " + Quoted(name) + " contains itself");
                continue;
            }
            parts[name] = {std::move(node.attributes), std::move(node.children[0])};
        } else {
            mistakes.Add(
                node.place,
                "expected colors, slices, 'textstyle Name', 'effect Name' or 'part Name' with one element below");
        }
    }
}

// Itself or below it, in the parts that are known by now.
bool ThemeParts::Contains(const Node& node, const std::string& part, std::set<std::string>& seen) const {
    for (const std::string& kind : Split(node.kind)) {
        if (kind == part) return true;
        if (kind == "animator" || kind == "clips" || kind == "flipbook") return false;  // below are names
        const auto known = parts.find(kind);
        if (known != parts.end() && seen.insert(kind).second && Contains(known->second.body, part, seen)) return true;
    }
    return std::any_of(node.children.begin(), node.children.end(),
                       [&](const Node& child) { return Contains(child, part, seen); });
}

std::vector<std::string> ThemeParts::Names() const {
    std::vector<std::string> names;
    for (const auto& [name, part] : parts) names.push_back(name);
    return names;
}

std::vector<std::string> ThemeParts::ParametersOf(std::string_view part) const {
    std::vector<std::string> names;
    const auto known = parts.find(part);
    if (known == parts.end()) return names;
    for (const auto& parameter : known->second.parameters) names.push_back(parameter.key);
    return names;
}

std::string_view ThemeParts::KindOf(std::string_view part) const {
    const auto known = parts.find(part);
    return known == parts.end() ? std::string_view() : std::string_view(known->second.body.kind);
}

Node ThemeParts::Expand(const Node& use) const {
    Node node = use;
    while (true) {
        std::vector<std::string> kinds = Split(node.kind);
        const auto named =
            std::find_if(kinds.begin(), kinds.end(), [this](auto& kind) { return parts.contains(kind); });
        if (named == kinds.end()) break;
        const std::string name = *named;
        kinds.erase(named);

        const Part& part = parts.find(name)->second;
        Node body = part.body;
        for (const auto& parameter : part.parameters) {
            const Node::Attribute* given = node.Find(parameter.key);
            Replace(body, "$" + parameter.key, given ? given->value : parameter.value);
        }
        Blame(body, node.place, name);
        body.name = node.name;
        for (const std::string& kind : kinds) body.kind = kind + "+" + body.kind;
        if (!node.text.empty()) body.text = node.text;
        for (const auto& attribute : node.attributes) {
            const auto sameKey = [&](const auto& other) { return other.key == attribute.key; };
            if (std::any_of(part.parameters.begin(), part.parameters.end(), sameKey)) continue;
            const auto overridden = std::find_if(body.attributes.begin(), body.attributes.end(), sameKey);
            if (overridden != body.attributes.end()) {
                *overridden = attribute;
            } else {
                body.attributes.push_back(attribute);
            }
        }
        body.words.insert(body.words.end(), node.words.begin(), node.words.end());
        if (!FillSlot(body, node.children)) {
            body.children.insert(body.children.end(), node.children.begin(), node.children.end());
        }
        node = std::move(body);
    }
    return node;
}
