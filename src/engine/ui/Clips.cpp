#include "engine/ui/Clips.h"

#include "engine/motion/SpriteList.h"
#include "engine/template/Lists.h"
#include "engine/template/Values.h"
#include "engine/ui/Widgets.h"

namespace {

// Null: the property is no number of the pose.
float* NumberOf(Pose& pose, ClipProperty property) {
    switch (property) {
        case ClipProperty::X:
            return &pose.move.x;
        case ClipProperty::Y:
            return &pose.move.y;
        case ClipProperty::Scale:
            return &pose.scale;
        case ClipProperty::ScaleX:
            return &pose.scaleX;
        case ClipProperty::ScaleY:
            return &pose.scaleY;
        case ClipProperty::Rotate:
            return &pose.rotation;
        case ClipProperty::Alpha:
            return &pose.alpha;
        case ClipProperty::Fill:
            return &pose.fill;
        case ClipProperty::Grey:
            return &pose.grey;
        default:
            return nullptr;
    }
}

// From one key to the next nothing changes.
bool IsOn(const Curve& curve, float time) {
    bool on = !curve.keys.empty() && curve.keys.front().value > 0.5f;
    for (const Curve::Key& key : curve.keys) {
        if (key.time <= time) on = key.value > 0.5f;
    }
    return on;
}

void SetPicture(Object& object, const Sprite& picture) {
    if (Image* image = object.Get<Image>()) image->SetOverrideSprite(picture);
}

}  // namespace

void ClipTrack::Show(Object& object, float time) const {
    if (float* number = NumberOf(object.pose, property)) {
        *number = curve.At(time);
    } else if (property == ClipProperty::Width) {
        object.SetStretch({curve.At(time), object.Stretch().y});
    } else if (property == ClipProperty::Height) {
        object.SetStretch({object.Stretch().x, curve.At(time)});
    } else if (property == ClipProperty::Active) {
        object.SetActive(IsOn(curve, time));
    } else if (property == ClipProperty::Color) {
        object.pose.tint = colors.At(time);
    } else {
        SetPicture(object, pictures.At(time));
    }
}

void ClipTrack::Clear(Object& object, bool wasActive) const {
    Pose rest;
    if (float* number = NumberOf(object.pose, property)) {
        *number = *NumberOf(rest, property);
    } else if (property == ClipProperty::Width) {
        object.SetStretch({1, object.Stretch().y});
    } else if (property == ClipProperty::Height) {
        object.SetStretch({object.Stretch().x, 1});
    } else if (property == ClipProperty::Active) {
        object.SetActive(wasActive);
    } else if (property == ClipProperty::Color) {
        object.pose.tint = rest.tint;
    } else {
        SetPicture(object, {});
    }
}

const Clip* Animator::Clips::Find(std::string_view name) const {
    const auto found = std::find_if(all.begin(), all.end(), [name](const Clip& clip) { return clip.name == name; });
    return found == all.end() ? nullptr : &*found;
}

const Sprite& FlipBook::At(float time) const {
    size_t shown = 0;
    while (shown + 1 < keys.size() && time >= keys[shown + 1].first) ++shown;
    return keys[shown].second;
}

bool ParseValue(FlipBook& value, std::string_view text) {
    value = {};
    if (const size_t slash = text.find("*/"); slash != text.npos) {
        SpriteList sprites;
        float perSecond = 0;
        if (!ParseValue(perSecond, text.substr(slash + 2)) || perSecond <= 0) return false;
        if (!ParseValue(sprites, text.substr(0, slash + 1))) return false;
        for (Sprite& sprite : sprites.all) {
            value.keys.push_back({static_cast<float>(value.keys.size()) / perSecond, std::move(sprite)});
        }
        value.length = static_cast<float>(value.keys.size()) / perSecond;
        return true;
    }
    while (!text.empty()) {
        std::string_view part = TakePart(text);
        std::pair<float, Sprite> key;
        if (!ParseValue(key.first, TakePart(part, ':')) || !ParseValue(key.second, part)) return false;
        if (!value.keys.empty() && key.first <= value.keys.back().first) return false;
        value.keys.push_back(std::move(key));
    }
    if (value.keys.empty()) return false;
    value.length = value.keys.back().first;
    if (value.keys.size() > 1) value.length += value.length - value.keys[value.keys.size() - 2].first;
    return true;
}
