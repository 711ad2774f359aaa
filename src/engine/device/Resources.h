// The program's own files, read only.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Resources {
void SetFolder(std::string folder);
const std::string& Folder();
std::optional<std::string> Read(const std::string& path);
std::vector<std::string> List(const std::string& folder, std::string_view ending);  // paths below it, sorted
}  // namespace Resources
