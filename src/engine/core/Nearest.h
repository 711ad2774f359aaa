// Suggests the right name for a mistyped one.
#pragma once

#include <string>
#include <string_view>
#include <vector>

// "; did you mean 'coin'?" or nothing when no name is near.
std::string Nearest(std::string_view name, const std::vector<std::string>& names);
std::string Quoted(std::string_view text);
