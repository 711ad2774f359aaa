// Makes a new file from an old one and the difference between them, in the published format BSDIFF40. Such a patch does
// not say which old file it belongs to, so whoever uses the result must check that it is what was expected.
#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>

struct PatchError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

std::string ApplyPatch(std::string_view old, std::string_view patch, int64_t maxSize);  // throws PatchError
