#include "engine/ui/Curve.h"

#include "engine/template/Lists.h"

namespace {

// Each way of moving is a curve itself.
constexpr std::pair<std::string_view, std::string_view> kEases[] = {
    {"smooth", "0:0,1:1"},
    {"linear", "0:0:1,1:1:1"},
    {"in", "0:0:0,1:1:2"},
    {"out", "0:0:2,1:1:0"},
    {"back", "0:0:4.7,1:1:0"},
    {"elastic", "0:0:14,.14:1.35,.28:.87,.43:1.05,.58:.98,.75:1.005,1:1"},
    {"bounce", "0:0:0,.3636:1:5.5:-2.75,.7273:1:2.75:-1.375,.9091:1:1.375:-.6875,1:1:.6875"},
};

const Curve& CurveOf(Ease ease) {
    static const std::vector<Curve> curves = [] {
        std::vector<Curve> all(std::size(kEases));
        for (size_t i = 0; i < all.size(); ++i) ParseValue(all[i], kEases[i].second);
        return all;
    }();
    return curves[static_cast<size_t>(ease)];
}

bool ParseKey(Curve::Key& key, std::string_view text) {
    if (!ParseValue(key.time, TakePart(text, ':')) || !ParseValue(key.value, TakePart(text, ':'))) return false;
    if (text.empty()) return true;
    if (!ParseValue(key.in, TakePart(text, ':'))) return false;
    key.out = key.in;
    return text.empty() || ParseValue(key.out, text);
}

}  // namespace

float Eased(Ease ease, float part) {
    return CurveOf(ease).At(part);
}

bool ParseValue(Ease& value, std::string_view text) {
    for (size_t i = 0; i < std::size(kEases); ++i) {
        if (kEases[i].first != text) continue;
        value = static_cast<Ease>(i);
        return true;
    }
    return false;
}

float Curve::At(float time) const {
    if (keys.empty()) return 0;
    if (time <= keys.front().time) return keys.front().value;
    const auto next =
        std::upper_bound(keys.begin(), keys.end(), time, [](float t, const Key& key) { return t < key.time; });
    if (next == keys.end()) return keys.back().value;
    const Key &from = next[-1], &to = *next;
    const float span = to.time - from.time, t = (time - from.time) / span, back = 1 - t;
    return from.value + (to.value - from.value) * t * t * (3 - 2 * t) + t * back * (back * from.out - t * to.in) * span;
}

Curve Curve::Shaped(Ease ease) const {
    if (keys.size() < 2) return *this;
    const std::vector<Key>& shape = CurveOf(ease).keys;
    Curve shaped;
    shaped.keys.push_back(keys.front());
    for (size_t i = 1; i < keys.size(); ++i) {
        const Key &from = keys[i - 1], &to = keys[i];
        const float span = to.time - from.time, rise = to.value - from.value, slope = rise / span;
        shaped.keys.back().out = shape.front().out * slope;
        for (size_t k = 1; k < shape.size(); ++k) {
            const Key& part = shape[k];
            shaped.keys.push_back(
                {from.time + part.time * span, from.value + part.value * rise, part.in * slope, part.out * slope});
        }
        shaped.keys.back().time = to.time;  // exactly
        shaped.keys.back().value = to.value;
    }
    return shaped;
}

bool ParseValue(Curve& value, std::string_view text) {
    value.keys.clear();
    if (text == "none") return true;
    if (text.ends_with(',')) return false;
    do {
        Curve::Key key;
        if (!ParseKey(key, TakePart(text))) return false;
        if (!value.keys.empty() && key.time <= value.keys.back().time) return false;
        value.keys.push_back(key);
    } while (!text.empty());
    return true;
}

Color ColorCurve::At(float time) const {
    if (keys.empty()) return {};
    if (time <= keys.front().first) return keys.front().second;
    for (size_t i = 1; i < keys.size(); ++i) {
        if (time >= keys[i].first) continue;
        const Color &from = keys[i - 1].second, &to = keys[i].second;
        const float t = (time - keys[i - 1].first) / (keys[i].first - keys[i - 1].first);
        const auto mix = [t](float a, float b) { return a + (b - a) * t; };
        return {mix(from.r, to.r), mix(from.g, to.g), mix(from.b, to.b), mix(from.a, to.a)};
    }
    return keys.back().second;
}

bool ParseValue(ColorCurve& value, std::string_view text) {
    value.keys.clear();
    if (text.ends_with(',')) return false;
    do {
        std::string_view part = TakePart(text);
        std::pair<float, Color> key;
        if (!ParseValue(key.first, TakePart(part, ':')) || !ParseValue(key.second, part)) return false;
        if (!value.keys.empty() && key.first <= value.keys.back().first) return false;
        value.keys.push_back(key);
    } while (!text.empty());
    return true;
}
