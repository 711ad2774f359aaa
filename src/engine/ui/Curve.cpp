#include "engine/ui/Curve.h"

#include "engine/template/Fields.h"

float Curve::At(float time, Ease ease) const {
    if (keys.empty()) return 0;
    if (time <= keys.front().first) return keys.front().second;
    const auto next =
        std::upper_bound(keys.begin(), keys.end(), time, [](float t, const auto& key) { return t < key.first; });
    if (next == keys.end()) return keys.back().second;
    const auto& [from, before] = next[-1];
    float part = (time - from) / (next->first - from);
    switch (ease) {
        case Ease::Smooth:
            part = part * part * (3 - 2 * part);
            break;
        case Ease::Linear:
            break;
        case Ease::In:
            part = part * part;
            break;
        case Ease::Out:
            part = part * (2 - part);
            break;
    }
    return before + (next->second - before) * part;
}

bool ParseValue(Curve& value, std::string_view text) {
    value.keys.clear();
    while (true) {
        const size_t end = std::min(text.find(','), text.size()), colon = text.find(':');
        std::pair<float, float> key;
        if (colon >= end || !ParseValue(key.first, text.substr(0, colon)) ||
            !ParseValue(key.second, text.substr(colon + 1, end - colon - 1)) ||
            (!value.keys.empty() && key.first <= value.keys.back().first)) {
            return false;
        }
        value.keys.push_back(key);
        if (end == text.size()) return true;
        text.remove_prefix(end + 1);
    }
}
