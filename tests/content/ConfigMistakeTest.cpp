// Who writes a table or a text hears of a mistake when it is made, not when a player comes there.
#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>

namespace fs = std::filesystem;
using Json = nlohmann::json;

namespace {

// The game's own content, where a test may add entries.
class ConfigMistakes : public testing::Test {
protected:
    void SetUp() override {
        folder = fs::temp_directory_path() / ("content" + std::to_string(::getpid()));
        fs::create_directories(folder / "out");
        Restore();
    }
    void TearDown() override { fs::remove_all(folder); }

    void Restore() {
        fs::remove_all(content);
        fs::create_directories(content);
        for (const auto& part : fs::directory_iterator(SOURCE_FOLDER "/content")) {
            const fs::path name = part.path().filename();
            if (name == "config" || name == "texts") {
                fs::copy(part, content / name, fs::copy_options::recursive);
            } else {
                fs::create_symlink(part, content / name);
            }
        }
    }
    // Tables and what to add to each: {"quests": {"new": {...}}}. A root setting replaces that of the game.
    void Add(const Json& entries) {
        for (const auto& [table, rows] : entries.items()) {
            for (const auto& [name, row] : rows.items()) {
                if (table == "root") {
                    const fs::path file = content / "config/root.json";
                    Json root = Json::parse(std::ifstream(file), nullptr, true, true);
                    root[name].merge_patch(row);
                    std::ofstream(file) << root;
                    continue;
                }
                const fs::path file =
                    content / (table.starts_with("texts/") ? table : "config/" + table) / (name + ".json");
                fs::create_directories(file.parent_path());
                std::ofstream(file) << row;
            }
        }
    }
    // What the compiler says, and nothing if it succeeds.
    std::string Compile() {
        const std::string command =
            ASSETS_FOLDER "/../tools/content/contentc " + content.string() + " " + (folder / "out").string() + " 2>&1";
        FILE* pipe = popen(command.c_str(), "r");
        std::string said;
        for (int c; (c = std::fgetc(pipe)) != EOF;) said += static_cast<char>(c);
        return pclose(pipe) == 0 ? "" : said;
    }

    fs::path folder;
    fs::path content = fs::temp_directory_path() / ("content" + std::to_string(::getpid())) / "content";
};

}  // namespace

TEST_F(ConfigMistakes, AreNamedWithTheirPlace) {
    const struct {
        std::string entries;
        std::vector<std::string> complaint;
    } cases[] = {
        {R"({"rewardMatrix": {"one": {"rewardIdAndLandOrder": "one", "currencyTemplateId": "Standard", "amount": 1}},
             "quests": {"new": {"questId": "new", "rewardKeys": ["one", "none"]}}})",
         {"config/quests/new.json: new", "rewardKeys names \"none\""}},
        {R"({"itemLevels": {"new-1": {"groupIdAndLevel": "new-1", "id": 90001, "iconName": "catch-1"},
                            "new-3": {"groupIdAndLevel": "new-3", "id": 90003, "iconName": "catch-3"}}})",
         {"config/itemLevels/new-3.json: new-3", "new-2 is missing"}},
        {R"({"itemLevels": {"new-1": {"groupIdAndLevel": "new-1", "id": 90001, "iconName": "catch-1"},
                            "new-2": {"groupIdAndLevel": "new-2", "id": 90001, "iconName": "catch-2"}}})",
         {"config/itemLevels/new-", "has the id 90001 of new-"}},
        {R"({"bundles": {"new": {"iapId": "new", "schedule": {"availableDaysOfWeek": [1, 2, 3, 4, 5, 6, 7]}}}})",
         {"config/bundles/new.json: new", "all weekdays"}},
        {R"({"bundles": {"new": {"iapId": "new", "schedule": {"startTime": "2026-01-01", "endTime": "02/01/2026 00:00:00"}}}})",
         {"config/bundles/new.json: new", "2026-01-01"}},
        {R"({"texts/English": {"new": {"New": "{0} of {1}"}}, "texts/German": {"new": {"New": "{0}"}}})",
         {"texts/English/new.json: New", "{0} {1}", "texts/German/new.json"}},
        {R"({"texts/English": {"new": {"New": "new"}}})", {"texts/English/new.json: New", "missing in texts/German"}},
        {R"({"texts/English": {"new": {"Standard_OK": "Fine"}}})", {"texts/English/", "Standard_OK stands already in"}},
        {R"({"currencies": {"New": {"id": "New", "iconName": "coin"}}})",
         {"config/currencies/New.json: New", "\"CurrencyName_New\" to texts/English and texts/German"}},
        {R"({"currencies": {"New": {"id": "New", "iconName": "new_coin"}}})",
         {"config/currencies/New.json: New", "\"new_coin\" to art/CommonUI/sheet.txt"}},
        {R"({"currencies": {"New": {"id": "Standard", "iconName": "coin"}}})",
         {"config/currencies", "\"Standard\" is there already"}},
        {R"({"currencies": {"New": {"id": "New", "icon": "coin"}}})", {"config/currencies/New.json", "icon"}},
        {R"({"chests": {"new": {"chestId": "new-chest"}}})", {"config/chests", "new-chest", "hyphen"}},
        {R"({"spinRewardSizes": {"New": {"id": "New", "audioClipName": "fanfare"}}})",
         {"config/spinRewardSizes/New.json: New", "sounds/fanfare.txt"}},
        {R"({"lands": {"99": {"order": 99, "id": "99", "totalBuildingCost": 12345}}})",
         {"config/lands/99.json: 99 follows a gap"}},
        {R"({"lands": {"99": {"order": 99, "id": "99", "totalBuildingCost": 12345}}})",
         {"99 needs a totalBuildingCost"}},
        {R"({"root": {"reelSymbols": ["Coin", "Attack", "Raid", "Shield", "Cherry"]}})",
         {"config/root.json: reelSymbols", "Cherry"}},
        {R"({"root": {"newPlayerConfig": {"tutorialMergeMoves": [{"fromPosition": {"x": 1, "y": 2}, "endPosition": {"x": 0, "y": 0},
             "fromPositionItemId": "none-1", "endPositionItemId": "none-1"}]}}})",
         {"config/root.json: newPlayerConfig.tutorialMergeMoves", "none-1", "1,2 to 0,0"}},
    };
    ASSERT_EQ(Compile(), "");
    for (const auto& [entries, complaint] : cases) {
        Add(Json::parse(entries));
        const std::string said = Compile();
        for (const std::string& part : complaint) EXPECT_NE(said.find(part), said.npos) << entries << "\nsays " << said;
        Restore();
    }
}
