// The texts that the code asks for, in every language that the content has.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>
#include <set>
#include <sstream>

namespace {

namespace fs = std::filesystem;

struct Label {
    std::string name, key;
};
std::vector<Label> SharedLabels() {
    const std::string header =
        (std::ostringstream() << std::ifstream(SOURCE_FOLDER "/src/ui/widgets/UILabelConstants.h").rdbuf()).str();
    std::vector<Label> labels;
    const std::string begin = "const char* ";
    for (size_t at = header.find(begin); at != header.npos; at = header.find(begin, at + 1)) {
        const size_t name = at + begin.size(), quote = header.find('"', at) + 1;
        labels.push_back({header.substr(name, header.find(' ', name) - name),
                          header.substr(quote, header.find('"', quote) - quote)});
    }
    return labels;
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

TEST(Texts, AreThereForEverySharedLabel) {
    const std::vector<Label> labels = SharedLabels();
    ASSERT_GT(labels.size(), 700u);
    for (const auto& language : fs::directory_iterator(SOURCE_FOLDER "/content/texts")) {
        const std::set<std::string> keys = Keys(language.path());
        for (const Label& label : labels) {
            EXPECT_TRUE(HasText(keys, label.key)) << label.name << " in " << language.path().filename();
        }
    }
}

}  // namespace
