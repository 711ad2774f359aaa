// What an event tells: names, each at most once, and their values.
//
//     Track("build", {{"building_id", featureOrder}, {"is_fix", int{isFix}}, {"landName", land.name}});
#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>

#include <utility>
#include <variant>
#include <vector>

struct EventValue : std::variant<bool, int64_t, double, std::string, std::vector<int32_t>> {
    using variant::variant;
    template <std::convertible_to<std::string_view> Text>  // a view, or a message's text
    requires(!std::convertible_to<Text, std::string>) EventValue(const Text& text)
        : variant(std::string(std::string_view(text))) {}
};

using EventProperties = std::vector<std::pair<std::string, EventValue>>;

std::string TextOf(const EventValue& value);
