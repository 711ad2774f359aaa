#include "engine/template/Parts.h"

#include "engine/core/Contains.h"
#include "engine/template/Lists.h"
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

void Blame(Node& node, const Place& use, std::string_view part) {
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
        if (!text.starts_with('$') || Contains(names, text)) return;
        mistakes.Add(node.At(column), "the part has no parameter " + Quoted(text) + Nearest(text, names));
    };
    check(node.text, node.place.column);
    for (const auto& word : node.words) check(word.text, word.column);
    for (const auto& attribute : node.attributes) check(attribute.value, attribute.column);
    for (const Node& child : node.children) CheckParameters(child, parameters, mistakes);
}

void Insert(Node& node, std::vector<Node>::iterator place, std::vector<Node>& content) {
    node.children.insert(place, std::move_iterator(content.begin()), std::move_iterator(content.end()));
}

bool FillSlot(Node& node, std::vector<Node>& content) {
    for (auto child = node.children.begin(); child != node.children.end(); ++child) {
        if (child->kind == "slot") {
            Insert(node, node.children.erase(child), content);
            return true;
        }
        if (FillSlot(*child, content)) return true;
    }
    return false;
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

// Whether the node is that part, or has it below itself or in the parts that it uses, as far as they have been read.
bool ThemeParts::Contains(const Node& node, const std::string& part, std::set<std::string>& seen) const {
    for (std::string_view kinds = node.kind; !kinds.empty();) {
        const std::string_view kind = TakePart(kinds, '+');
        if (kind == part) return true;
        if (kind == "animator" || kind == "clips" || kind == "flipbook") return false;  // below it are names, no kinds
        const auto known = parts.find(kind);
        if (known != parts.end() && seen.emplace(kind).second && Contains(known->second.body, part, seen)) return true;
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

auto ThemeParts::PartIn(std::string_view kinds) const -> PartsByName::const_iterator {
    auto known = parts.end();
    while (known == parts.end() && !kinds.empty()) known = parts.find(TakePart(kinds, '+'));
    return known;
}

std::optional<Node> ThemeParts::Expand(const Node& use) const {
    auto used = PartIn(use.kind);
    if (used == parts.end()) return std::nullopt;
    Node node = use;
    for (; used != parts.end(); used = PartIn(node.kind)) {
        const auto& [name, part] = *used;
        Node body = part.body;
        for (const auto& parameter : part.parameters) {
            const Node::Attribute* given = node.Find(parameter.key);
            Replace(body, "$" + parameter.key, given ? given->value : parameter.value);
        }
        Blame(body, node.place, name);
        body.name = std::move(node.name);
        for (std::string_view kinds = node.kind; !kinds.empty();) {
            const std::string kind(TakePart(kinds, '+'));
            if (kind != name) body.kind = kind + "+" + body.kind;
        }
        if (!node.text.empty()) body.text = std::move(node.text);
        for (auto& attribute : node.attributes) {
            const auto sameKey = [&](const auto& other) { return other.key == attribute.key; };
            if (std::any_of(part.parameters.begin(), part.parameters.end(), sameKey)) continue;
            const auto overridden = std::find_if(body.attributes.begin(), body.attributes.end(), sameKey);
            if (overridden != body.attributes.end()) {
                *overridden = std::move(attribute);
            } else {
                body.attributes.push_back(std::move(attribute));
            }
        }
        body.words.insert(body.words.end(), node.words.begin(), node.words.end());
        if (!FillSlot(body, node.children)) Insert(body, body.children.end(), node.children);
        node = std::move(body);
    }
    return node;
}
