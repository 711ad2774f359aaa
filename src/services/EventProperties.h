// What an event tells: names, each at most once, and their values.
//
//     Track("build", {{"building_id", featureOrder}, {"is_fix", int{isFix}}, {"landName", land.name.str()}});
#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <variant>
#include <vector>

using EventValue = std::variant<bool, int64_t, double, std::string, std::vector<int32_t>>;
using EventProperties = std::vector<std::pair<std::string, EventValue>>;

std::string TextOf(const EventValue& value);
