#include "Checks.h"

#include <map>
#include <memory>
#include <set>
#include <tuple>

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

std::vector<std::string> CheckConfig(const GameConfig& config, const std::filesystem::path& content, Places& places) {
    const ContentFolder folder(content);
    std::set<std::tuple<Place, std::string, std::string>> mistakes;  // with the entry and what is wrong
    for (const MakeConfigCheck make : Makers()) {
        const std::unique_ptr<ConfigCheck> check(make(config, folder));
        check->Run();
        for (const auto& [table, entry, file, what] : check->broken)
            mistakes.emplace(file.empty() ? places.OfRow(table, entry, what) : places.In(file, entry, what), entry,
                             what);
    }
    constexpr int kShownAlike = 3;
    std::map<std::pair<std::string, std::string>, int> alike;  // by file and what is wrong
    std::vector<std::string> broken;
    for (const auto& [place, entry, what] : mistakes) {
        if (++alike[{place.file, what}] <= kShownAlike) broken.push_back(place.ToString() + ": " + entry + " " + what);
    }
    for (const auto& [rule, count] : alike) {
        if (count > kShownAlike)
            broken.push_back(rule.first + ": " + std::to_string(count - kShownAlike) + " more: " + rule.second);
    }
    return broken;
}
