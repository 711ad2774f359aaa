// The version of a configuration or of translations: a number, and perhaps a label that no comparison heeds.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

struct ContentVersion {
    ContentVersion() = default;
    explicit ContentVersion(std::string_view text);  // what is no number counts as 0

    int32_t num = 0;
    std::string tag;
    std::string version = "0";  // "12" or "12.beta"
};
