// A material that a template may name: one of the theme's effects, or none.
#pragma once

#include <optional>

#include "engine/template/Values.h"

struct MaterialRef {
    std::optional<Effect> effect;
    static constexpr const char* kWants = Effect::kWants;
};
inline bool ParseValue(MaterialRef& value, std::string_view text) {
    return ParseValue(value.effect.emplace(), text);
}
