#include "Checks.h"

#include <algorithm>
#include <memory>

namespace {
std::vector<MakeConfigCheck>& Makers() {
    static std::vector<MakeConfigCheck> all;
    return all;
}
}  // namespace

bool RegisterConfigCheck(MakeConfigCheck make) {
    Makers().push_back(make);
    return true;
}

std::vector<std::string> CheckConfig(const GameConfig& config, const std::filesystem::path& content) {
    const ContentFolder folder(content);
    std::vector<std::string> broken;
    for (const MakeConfigCheck make : Makers()) {
        const std::unique_ptr<ConfigCheck> check(make(config, folder));
        check->Run();
        broken.insert(broken.end(), check->broken.begin(), check->broken.end());
    }
    std::sort(broken.begin(), broken.end());
    broken.erase(std::unique(broken.begin(), broken.end()), broken.end());
    return broken;
}
