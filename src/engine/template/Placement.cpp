// Sizes, places and attribute values of template elements.
#include "engine/core/Contains.h"
#include "engine/motion/SpriteList.h"
#include "engine/template/Builder.h"
#include "engine/template/Values.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"

namespace {

const std::vector<std::string> kPlaceWords = {"at",    "pos",      "inset",  "pivot", "anchors",
                                              "scale", "rotation", "hidden", "free"};

const std::map<std::string, Vec2, std::less<>> kCorners = {
    {"center", {0.5f, 0.5f}}, {"top", {0.5f, 1}},     {"bottom", {0.5f, 0}},
    {"left", {0, 0.5f}},      {"right", {1, 0.5f}},   {"topleft", {0, 1}},
    {"topright", {1, 1}},     {"bottomleft", {0, 0}}, {"bottomright", {1, 0}},
};

bool IsSize(std::string_view word) {  // 360x110, *x80, 360x, x80
    const auto digit = [](char c) { return c >= '0' && c <= '9'; };
    return digit(word[0]) || word[0] == '*' ||
           (word[0] == 'x' && word.size() > 1 && (digit(word[1]) || word[1] == '*'));
}

bool ParseLength(Length& length, std::string_view text) {
    if (text.empty()) return true;  // no length: that of the content
    if (text == "*") {
        length = {Length::Fill, 0};
        return true;
    }
    length.mode = Length::Fixed;
    return ParseValue(length.value, text) && length.value >= 0;
}

bool ParseSize(std::string_view text, Length& width, Length& height) {
    const size_t x = text.find('x');
    return x != text.npos && ParseLength(width, text.substr(0, x)) && ParseLength(height, text.substr(x + 1));
}

struct ValueSetter final : TemplateFields {
    ValueSetter(std::string_view key, std::string_view value) : key(key), value(value) {}
    void Visit(const char* name, const FieldType& type, void* field) override {
        if (found || type.kind != FieldType::Value || key != name) return;
        found = true;
        wants = type.wants;
        valid = type.parse(field, value);
    }
    std::string_view key, value, wants;
    bool found = false, valid = false;
};

struct ValueNames final : TemplateFields {
    explicit ValueNames(std::vector<std::string>& names) : names(names) {}
    void Visit(const char* name, const FieldType& type, void*) override {
        if (type.kind == FieldType::Value) names.push_back(name);
    }
    std::vector<std::string>& names;
};

std::vector<std::string> NamesFor(std::string_view wants) {
    if (wants == StyleRef::kWants) return Theme::StyleNames();
    if (wants == Effect::kWants) return Theme::EffectNames();
    if (wants.starts_with("a colour")) return Theme::ColorNames();
    return {};
}

// As wide or as high as what it stands in, but for the insets.
void FillParent(Placement& place, const Length& width, const Length& height, const Insets& inset) {
    if (width.mode == Length::Fill) {
        place.anchorMin.x = 0, place.anchorMax.x = 1, place.pivot.x = 0.5f;
        place.beyond.x = -inset.left - inset.right;
        place.position.x += (inset.left - inset.right) / 2;
    }
    if (height.mode == Length::Fill) {
        place.anchorMin.y = 0, place.anchorMax.y = 1, place.pivot.y = 0.5f;
        place.beyond.y = -inset.top - inset.bottom;
        place.position.y += (inset.bottom - inset.top) / 2;
    }
}

}  // namespace

Vec2 TemplateBuilder::CornerOf(const Node& node) {
    Vec2 corner{0.5f, 0.5f};
    const Node::Attribute* at = node.Find("at");
    if (!at) return corner;
    const auto named = kCorners.find(at->value);
    if (named != kCorners.end()) return named->second;
    if (!ParseValue(corner, at->value)) {
        std::vector<std::string> names;
        for (const auto& [name, point] : kCorners) names.push_back(name);
        Report(
            node, at->column,
            "at=" + at->value + ": expected center, top, topleft ... or x,y from 0 to 1" + Nearest(at->value, names));
    }
    return corner;
}

void TemplateBuilder::PlaceElement(Object& object, const Node& node, bool inLayout) {
    Length width, height;
    bool sized = false, free = false;
    for (const auto& [word, column] : node.words) {
        if (word == "free") free = true;
        if (!IsSize(word)) continue;
        width = height = {};
        sized = true;
        if (!ParseSize(word, width, height))
            Report(node, column, Quoted(word) + " is no size (360x110, *x80, 360x, x80)");
    }
    Placement place;
    Insets inset;
    const auto read = [&](const char* key, auto& value, const char* wants) {
        const Node::Attribute* given = node.Find(key);
        if (given && !ParseValue(value, given->value)) {
            Report(node, given->column, std::string(key) + "=" + given->value + ": expected " + wants);
        }
        return given != nullptr;
    };
    read("pos", place.position, "x,y");
    read("inset", inset, "1, 2 or 4 numbers");
    read("rotation", place.rotation, "degrees");
    if (const Node::Attribute* scale = node.Find("scale")) {
        if (ParseValue(place.scale.x, scale->value)) {
            place.scale.y = place.scale.x;
        } else if (!ParseValue(place.scale, scale->value)) {
            Report(node, scale->column, "scale=" + scale->value + ": expected a number or x,y");
        }
    }

    object.ignoreLayout = free;
    const Node::Attribute* at = node.Find("at");
    if (inLayout && !free) {
        if (at) Report(node, at->column, "at= has no meaning inside a row, column or grid (or write 'free')");
        object.placement = place;
        object.width = width;
        object.height = height;
        return;
    }

    if (!sized && !at) width = height = {Length::Fill, 0};
    place.anchorMin = place.anchorMax = place.pivot = CornerOf(node);
    FillParent(place, width, height, inset);
    read("pivot", place.pivot, "x,y");
    if (const Node::Attribute* anchors = node.Find("anchors")) {
        float sides[4];
        if (ParseNumbers(anchors->value, sides, 4)) {
            place.anchorMin = {sides[0], sides[1]};
            place.anchorMax = {sides[2], sides[3]};
        } else {
            Report(node, anchors->column, "anchors: expected left,bottom,right,top from 0 to 1");
        }
    }
    object.placement = place;
    object.width = width;
    object.height = height;
}

void TemplateBuilder::SetValues(Object& object, const Node& node) {
    for (const auto& [key, value, column] : node.attributes) SetValue(object, node, key, value, column);
    for (const auto& [word, column] : node.words) {
        if (word == "hidden") {
            object.SetActive(false);
        } else if (!IsSize(word)) {
            SetValue(object, node, word, "yes", column);
        }
    }
    CustomButton* button = object.Get<CustomButton>();
    if (button && node.Find("click")) openClicks.push_back({button, &node, {}});
}

void TemplateBuilder::SetValue(Object& object, const Node& node, const std::string& key, const std::string& value,
                               int column) {
    if (Contains(kPlaceWords, key)) return;
    if (key == "sprite" && !object.Get<Image>()) {  // any element may have a picture behind it
        object.Add<Image>();
        std::rotate(object.components.begin(), object.components.end() - 1, object.components.end());
    }
    const bool forGroup = key == "alpha" || key == "grey" || key == "tint";
    if (forGroup && !object.Get<Group>()) object.Add<Group>();

    for (const auto& component : object.components) {
        ValueSetter setter(key, value);
        component->BindTemplate(setter);
        if (setter.valid) {
            if (value.starts_with('@')) usedKeys.push_back({value.substr(1), node.At(column)});
            return;
        }
        if (setter.found) {
            const bool sprites = setter.wants == Sprite::kWants || setter.wants == SpriteList::kWants;
            return Report(node, column,
                          key + "=" + value + ": expected " + std::string(setter.wants) +
                              (sprites ? SpriteHint(value) : Nearest(value, NamesFor(setter.wants))));
        }
    }
    std::vector<std::string> known = parts.ParametersOf(node.part);
    known.insert(known.end(), kPlaceWords.begin(), kPlaceWords.end());
    ValueNames names(known);
    for (const auto& component : object.components) component->BindTemplate(names);
    Report(node, column, Quoted(node.kind) + " has no attribute " + Quoted(key) + Nearest(key, known));
}
