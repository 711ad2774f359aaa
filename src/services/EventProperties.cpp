#include "services/EventProperties.h"

#include <nlohmann/json.hpp>

std::string TextOf(const EventValue& value) {
    if (const auto* text = std::get_if<std::string>(&value)) return *text;
    return std::visit([](const auto& plain) { return nlohmann::json(plain).dump(); }, value);
}
