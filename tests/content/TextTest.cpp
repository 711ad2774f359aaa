// The texts that the code asks for, in every language that the content has.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>
#include <regex>
#include <set>
#include <sstream>

namespace {

namespace fs = std::filesystem;

std::vector<std::string> SharedKeys() {
    const std::string header =
        (std::ostringstream() << std::ifstream(SOURCE_FOLDER "/src/ui/widgets/UILabelConstants.h").rdbuf()).str();
    const std::string constants = header.substr(header.find("struct"));
    const std::regex inQuotesOrList(R"re("(\w+)"|(\w+)(?=[,)]))re");
    std::vector<std::string> keys;
    for (std::sregex_iterator key(constants.begin(), constants.end(), inQuotesOrList), end; key != end; ++key) {
        keys.push_back(key->str(1) + key->str(2));
    }
    return keys;
}

void AddKeys(std::set<std::string>& keys, const fs::path& file) {
    const auto texts = nlohmann::json::parse(std::ifstream(file));
    for (const auto& [key, text] : texts.items()) keys.insert(key);
}
std::set<std::string> Keys(const fs::path& folder) {
    std::set<std::string> keys;
    AddKeys(keys, SOURCE_FOLDER "/content/sharedTexts.json");
    for (const auto& file : fs::directory_iterator(folder)) AddKeys(keys, file.path());
    return keys;
}

// A text of its own, or the beginning or end of others: SlotMachine_Tips_MainTips1, Bingo_MetaDescription.
bool HasText(const std::set<std::string>& keys, const std::string& key) {
    const auto next = keys.lower_bound(key);
    if (next != keys.end() && next->starts_with(key)) return true;
    return key[0] == '_' && std::any_of(keys.begin(), keys.end(), [&](const auto& k) { return k.ends_with(key); });
}

TEST(Texts, AreThereForEverySharedKey) {
    const std::vector<std::string> shared = SharedKeys();
    ASSERT_GT(shared.size(), 700u);
    for (const auto& language : fs::directory_iterator(SOURCE_FOLDER "/content/texts")) {
        const std::set<std::string> keys = Keys(language.path());
        for (const std::string& key : shared) EXPECT_TRUE(HasText(keys, key)) << key << " in " << language.path();
    }
}

}  // namespace
