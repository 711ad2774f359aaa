// Makes patches, sound and otherwise.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct PatchStep {
    int64_t changed, added, moved;
};

std::string MakePatch(const std::vector<PatchStep>& steps, const std::string& differences, const std::string& extra,
                      int64_t newSize);
std::string MakePatch(const std::string& from, const std::string& to);
