// Who writes a table or a text hears of a mistake when it is made, not when a player comes there.
#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>
#include <regex>
#include <sstream>

namespace fs = std::filesystem;
using Json = nlohmann::ordered_json;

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
            if (name == "config" || name == "economy" || name == "texts" || name == "environments") {
                fs::copy(part, content / name, fs::copy_options::recursive);
            } else {
                fs::create_symlink(part, content / name);
            }
        }
        for (const auto& language : fs::directory_iterator(content / "texts")) {  // the cases below know two
            const std::string name = language.path().filename();
            if (name == "English" || name == "German") continue;
            fs::remove_all(language);
            Add({{"config/root/game", {{"translationDisplayItems", {{name, nullptr}}}}}});
        }
    }
    // Files and what to add to each: {"config/quests": {"new": {...}}}.
    void Add(const Json& additions) {
        for (const auto& [name, entries] : additions.items()) {
            const fs::path file = content / (name + ".json");
            fs::create_directories(file.parent_path());
            Json all = fs::exists(file) ? Json::parse(std::ifstream(file), nullptr, true, true) : Json::object();
            all.merge_patch(entries);
            std::ofstream(file) << all;
        }
    }
    // In a file that is written as it is. Tells the line.
    long Replace(const std::string& name, const std::string& written, const std::string& mistake) {
        std::string text = (std::ostringstream() << std::ifstream(content / name).rdbuf()).str();
        const size_t at = text.find(written);
        if (at == text.npos) throw std::logic_error(name + " has no " + written);
        std::ofstream(content / name) << text.replace(at, written.size(), mistake);
        return 1 + std::count(text.begin(), text.begin() + static_cast<long>(at), '\n');
    }
    // What the compiler says, and nothing if it succeeds.
    std::string Compile() { return std::regex_replace(CompileWithLines(), std::regex(R"((\.\w+):\d+: )"), "$1: "); }
    std::string CompileWithLines() {
        const std::string command = "'" ASSETS_FOLDER "'/../tools/content/contentc " + content.string() + " " +
                                    (folder / "out").string() + " 2>&1";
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
        std::string additions;
        std::vector<std::string> complaint;
    } cases[] = {
        {R"({"config/quests": {"new": {"rewardKeys": ["none"]}}})",
         {"config/quests.json: new", "rewardKeys names \"none\""}},
        {R"({"economy/quests": {"special": {"new": {"itemLevelsRequired": ["none-1"], "rewardKeys": ["none"], "weight": 1, "fromLand": 1}}}})",
         {"economy/quests.json: new", "itemLevelsRequired names \"none-1\"", "rewardKeys names \"none\""}},
        {R"({"config/itemLevels": {"new-1": {"id": 90001, "iconName": "catch-1"}, "new-3": {"id": 90003, "iconName": "catch-3"}}})",
         {"config/itemLevels.json: new-3", "new-2 is missing"}},
        {R"({"config/itemLevels": {"new-1": {"id": 90001, "iconName": "catch-1"}, "new-2": {"id": 90001, "iconName": "catch-2"}}})",
         {"config/itemLevels.json: new-2", "has the id 90001 of new-1"}},
        {R"({"config/itemLevels": {"new-1": {"id": 90001, "iconName": "catch-1"}}})",
         {"config/itemLevels.json: new-1", "brought by nothing"}},
        {R"({"config/itemLevels": {"new-1": {"id": 90001, "iconName": "catch-1", "itemType": "GainChest"}}})",
         {"config/itemLevels.json: new-1", "\"catch-1_open0\" to one of art/MergeItems1"}},
        {R"({"config/bundles": {"new": {"schedule": {"availableDaysOfWeek": [1, 2, 3, 4, 5, 6, 7]}}}})",
         {"config/bundles.json: new", "all weekdays"}},
        {R"({"config/bundles": {"new": {"schedule": {"startTime": "2026-01-01", "endTime": "02/01/2026 00:00:00"}}}})",
         {"config/bundles.json: new", "2026-01-01"}},
        {R"({"economy/events": {"events": {"Candy": {"@MergeGridMetaGameTemplate": {"schedule": {"availableDaysOfWeek": null,
             "startTime": "05/01/2027 00:00:00", "endTime": "01/01/2027 00:00:00"}, "requiredLand": 99}}}},
             "economy/pets": {"pets": {"turtle": {"@BlockAttackPetTemplate": {"percentageChanceToBlockAttacks": 120}}}}})",
         {"economy/events.json: Candy ends before it begins", "Candy has the requiredLand 99, but the last land is ",
          R"(economy/pets.json: turtle has "percentageChanceToBlockAttacks": 120: it goes from 0 to 100)"}},
        {R"({"economy/shop": {"money": {"gemsproduct1": {"cost": 1.99}}}})",
         {"economy/shop.json: gemsproduct1: cost, in cents: should be a whole number, not 1.99"}},
        {R"({"economy/rewards/new": {"new": {"Energy": -8}}})", {"economy/rewards/new.json: new: should pay"}},
        {R"({"economy/summer": {"events": {}}})", {"economy/summer.json is read by nobody"}},
        {R"({"texts/French/new": {"Standard_OK": "OK"}})", {"texts/French has 1 of ", "a copy of texts/English"}},
        {R"({"texts/English/new": {"New": "~{0}"}, "texts/German/new": {"New": "{0}"}})",
         {"texts/English/new.json: New has the marks ~, but in texts/German/new.json none"}},
        {R"({"texts/English/new": {"New": "{0} of {1}"}, "texts/German/new": {"New": "{0}"}})",
         {"texts/English/new.json: New", "{0} {1}", "texts/German/new.json"}},
        {R"({"texts/English/new": {"New": "<sprite name=none>"}})",
         {"texts/English/new.json: New shows the sprite none, which nobody made"}},
        {R"({"texts/English/new": {"New": "<sprite name=background>"}})",
         {"texts/English/new.json: New shows a sprite that several sheets have: write Land", "/background"}},
        {R"({"texts/English/new": {"New": "new"}})", {"texts/English/new.json: New", "missing in texts/German"}},
        {R"({"texts/English/new": {"Standard_OK": "Fine"}})", {"texts/English/", "Standard_OK: stands already in"}},
        {R"({"config/currencies": {"New": {"iconName": "coin"}}})",
         {"config/currencies.json: New", "\"CurrencyName_New\" to texts/English and texts/German"}},
        {R"({"config/currencies": {"New": {"iconName": "new_coin"}}})",
         {"config/currencies.json: New", "\"new_coin\" to art/CommonUI/sheet.txt", "\"reward_new_coin\""}},
        {R"({"economy/pets": {"pets": {"new": {"@AttackPetTemplate": {"iconName": "turtle", "landNumberUnlock": 9}}}}})",
         {"economy/pets.json: new has no figure: write ui/Pet3DRigs/new.ui", "write ui/PetPrefabs/new.ui"}},
        {R"({"config/currencies/new": {"Standard": {"iconName": "coin"}}})",
         {"config/currencies", "\"Standard\" is there already"}},
        {R"({"economy/rewards/new": {"coins5": {"worth": 7}}})",
         {"economy/rewards/new.json: coins5: worth", "stands already in another file"}},
        {R"({"economy/quests/new": {"special": {"new": {"itemLevelsRequired": ["powder-3"], "rewardKeys": ["none"], "weight": 1, "fromLand": 3}}}})",
         {"economy/quests/new.json: new", "rewardKeys names \"none\""}},
        {R"({"config/currencies": {"New": {"icon": "coin"}}})", {"config/currencies.json", "New", "no field icon"}},
        {R"({"config/chests": {"new-chest": {"chestType": "Gold"}}})", {"config/chests.json: new-chest", "hyphen"}},
        {R"({"config/spinRewardSizes": {"New": {"audioClipName": "fanfare"}}})",
         {"config/spinRewardSizes.json: New", "sounds/fanfare.txt"}},
        {R"({"config/metaGames": {"new": {"@StandardIdleMetaGameTemplate": {"rewards": {"1": {"rewardkeys": ["none"], "chestIds": ["gold"]}, "3": {}}}}}})",
         {"new never runs: give it a schedule", "new lacks rewards 2", "rewardkeys names \"none\"",
          "new would never give the chest of rewards 1"}},
        {R"({"config/metaGames": {"new": {"@PiggyBankMetaGameTemplate": {"goals": [{"pointsRequired": 5}, {"pointsRequired": 5}]}}}})",
         {R"(new has "pointsRequired": 5 after 5: they must rise)"}},
        {R"({"config/lands": {"99": {"id": "99"}}})", {"config/lands.json: 99 follows a gap"}},
        {R"({"config/root/newPlayer": {"newPlayerConfig": {"levelThatPetsUnlocks": 1, "levelThatWheelUnlocks": 3, "levelThatAdPoolUnlocks": 3}},
             "economy/cards": {"sets": {"CS1": {"Energy": null}}}, "economy/board": {"bonus": {"gems-1": 1}},
             "config/currencies": {"PiggyBankEvent": null}, "config/root/social": {"leaderboardConfig": {"positionNotificationThresholds": [10, 50]}},
             "economy/adverts": {"adSpins": {"maxCurrencyAmount": 5}}})",
         {"newPlayerConfig needs levelThatPetsUnlocks above 1", " new things on land 3", "cards.json: CS1 needs Energy",
          R"(has "weight": 1: write weights in hundreds)", "need PiggyBankEvent",
          "adverts.json: adSpins needs a maxCurrencyAmount if"}},
        {R"({"config/assetBundleInfos": {"speciallands": {"maxLevel": 0}}})",
         {"economy/specialLands.json: 1 is not among the levels of speciallands"}},
        {R"({"economy/events/games": {"events": {"PickOrBank": {"@PickOrBankMetaGameTemplate": {"pickWeights": {"5": null}}},
             "Jigsaw": {"@JigsawLottoTournamentMetaGameTemplate": {"width": 6}},
             "FruitLotto": {"@FruitLottoTournamentMetaGameTemplate": {"currencyAmountRequiredToCallBingo": 22, "itemWeights": {"fruits-1": 250}}},
             "Christmas": {"@PlatformMetaGameTemplate": {"attackResultWeights": [{"result": "4", "amount": 4, "weight": 5000}]}},
             "HalloweenEvent": {"@SpecialLandMetaGameTemplate": {"buildRewards": {"4": null}}}}}})",
         {"economy/events/games.json: PickOrBank needs pickWeights numbered",
          "FruitLotto needs a currencyAmountRequiredToCallBingo up to ", " fruits-1 for all boxes",
          "\" to art/EventJigsaw/sheet.txt", "\"throw_4\" to art/GameJourney/sheet.txt",
          "HalloweenEvent needs a cost and rewardkeys in buildRewards for building 4"}},
        {R"({"economy/events/collecting": {"events": {"Race": {"@TournamentMetaGameTemplate": {"progressiveRewards": "fights"}}}},
             "economy/events": {"events": {"BuildingFlurry": {"@MoveLandIdleMetaGameTemplate": {"itemRewardsForFinishingLand": {"bricks-3": 1}}}}}})",
         {"Race has prizes for ", ", but even who plays all day", "BuildingFlurry has prizes for ",
          ", but a whole land"}},
        {R"({"config/tribeIcons": {"new": {"spriteName": "none"}}, "config/offlineRewards": {"2": null},
             "config/root/newPlayer": {"newPlayerConfig": {"initialCurrencies": {"Standard": 10}, "levelThatPetsUnlocks": 200}},
             "config/root/slot": {"wheelProperties": {"freeTimePeriodHour": 0}},
             "economy/events/games": {"events": {"Bingo": {"@BingoTournamentMetaGameTemplate": {"associatedMergeGroupId": "none", "playersPerLeaderboard": 20}}}}})",
         {"config/tribeIcons.json: new shows a sprite that nobody made", "config/offlineRewards.json: all need 2",
          "Standard in initialCurrencies, for the first building", "needs levelThatPetsUnlocks up to ",
          "wheelProperties needs a freeTimePeriodHour", "Bingo brings the items none", "Bingo pays up to place 20"}},
        {R"({"economy/events/games": {"events": {"Christmas": {"@PlatformMetaGameTemplate": {
             "gamePrefab": "none", "buttonPrefabName": "none", "attackResultWeights": [], "passPlatformRewards": {"21": {"rewardkeys": ["coins10"]}}}}}}})",
         {"write ui/UI/MetaGame/Christmas/none.ui", "write ui/UI/MetaGame/MetaGameButtons/none.ui",
          "needs boardStepResultWeights and attackResultWeights", "has a prize at 21, where no platform is"}},
        {R"({"economy/slotResults": {"Coin-1": {"weight": 267}}})",
         {"economy/slotResults.json: the weights add up to "}},
        {R"({"economy/bundles": {"bundles": {"Weekend": {"usdPrice": 59900}}}})",
         {"economy/bundles.json: com.tallowbay.game.Weekend saves nothing"}},
        {R"({"economy/board": {"rows": ["."]}})", {"economy/board.json: row 1 has 1 cells, but the board has 7"}},
        {R"({"economy/events/collecting": {"events": {"BuildPoints": {"@StandardIdleMetaGameTemplate": {"iconName": "none"}}}}})",
         {"\"none\" to art/EventIcons/sheet.txt", "\"none\" to art/EventPictures/sheet.txt"}},
        {R"({"economy/events/collecting": {"events": {"BuildPoints": {"@StandardIdleMetaGameTemplate": {"rewards": "lang"}}}}})",
         {"BuildPoints: there are no prizes lang; did you mean 'long'?"}},
        {R"({"economy/quests": {"spinsEvery": 0}})", {"economy/quests.json: should be above 0"}},
        {R"({"economy/events/collecting": {"events": {
             "Frog": {"@TournamentMetaGameTemplate": {"schedule": {"availableDaysOfWeek": [1, 2], "weeksOffset": 0}}},
             "ThanksGiving": {"@TournamentMetaGameTemplate": {"schedule": {"availableDaysOfWeek": [2, 3], "weeksOffset": 0}}}}},
             "economy/events": {"events": {"TravelPass": {"@TravelPassMetaGameTemplate": {"activeMonths": [3]}}}}})",
         {"ThanksGiving runs together with ", "TravelPass and the other passes have no season in month "}},
        {R"({"environments/dev": {"devmode": true, "netConfig": {"port": 0, "hosts": "x"}}, "environments/prod": {"devMode": true, "rpcServiceConfig": null, "netConfig": {"useSsl": false}}})",
         {"environments/dev.json: devmode is no setting", "netConfig.hosts is no setting", "needs a host, and a port",
          "environments/prod.json: devMode gives players", "environments/prod.json: rpcServiceConfig is missing",
          "environments/prod.json: netConfig would send players' logins"}},
        {R"({"config/root/new": {"reelSymbols": ["Cherry"]}})", {"reelSymbols", "Cherry"}},
        {R"({"config/root/new": {"newPlayerConfig": {"tutorialMergeMoves": [{"fromPosition": {"x": 1, "y": 2},
             "endPosition": {"x": 0, "y": 0}, "fromPositionItemId": "none-1", "endPositionItemId": "none-1"}]}}})",
         {"newPlayerConfig.tutorialMergeMoves", "none-1", "1,2 to 0,0"}},
    };
    ASSERT_EQ(Compile(), "");
    for (const auto& [additions, complaint] : cases) {
        Add(Json::parse(additions));
        const std::string said = Compile();
        for (const std::string& part : complaint)
            EXPECT_NE(said.find(part), said.npos) << additions << "\nsays " << said;
        Restore();
    }

    Add(Json::parse(R"({"economy/rewards/new": {"new": {"Spins": 3}}, "economy/quests/new":
        {"special": {"new": {"itemLevelsRequired": ["powder-3"], "rewardKeys": ["new"], "weight": 100, "fromLand": 3}}}})"));
    EXPECT_EQ(Compile(), "");
    Restore();
    // A short chain that quests ask for, and an event that comes once
    Add(Json::parse(
        R"({"economy/items/new": {"chains": {"new": {"number": 99, "fromLand": 40, "levels": 5, "icon": "catch"}}},
        "economy/generators": {"gardenstall": {"levels": [{"garden-1": 9000}, {"garden-1": 4500, "bloom-1": 4500}, {"garden-1": 4500, "bloom-1": 4500, "new-1": 1000}]}},
        "texts/English/new": {"MergeItem_new": "New"}, "texts/German/new": {"MergeItem_new": "Neu"},
        "economy/events/collecting": {"events": {"Race": {"@TournamentMetaGameTemplate": {"schedule": {
            "availableDaysOfWeek": null, "startTime": "01/01/2027 00:00:00", "endTime": "05/01/2027 00:00:00"}}}}}})"));
    EXPECT_EQ(Compile(), "");
    Restore();

    std::ofstream(content / "texts/English/new.json") << R"({"New": "one", "New": "other"})";
    EXPECT_NE(Compile().find("texts/English/new.json: New stands there twice"), std::string::npos);
}

TEST_F(ConfigMistakes, AreNamedWithTheirLine) {
    const struct {
        std::string file, written, mistake, complaint;
    } cases[] = {
        // The notation
        {"config/maps.json", ", \"sprite", " \"sprite", "a comma is missing before this"},
        {"config/bubbles.json", "\"}", "\"", "a bracket of this line is not closed"},
        {"config/bubbles.json", ": \"", ": '", "should be a number, true, false or a text"},
        // Names that nobody reads
        {"economy/items.json", "\"fromLand", "\"fromland", "fromland is read by nobody; did you mean 'fromLand'?"},
        {"config/root/lands.json", "\"fixDiscount", "\"fixedDiscount", "fixedDiscountAdRewardId: RootConfig has no"},
        // What cannot be
        {"config/bubbles.json", "\"cooldownMins\": ", "\"cooldownMins\": -", "bursts at once"},
        {"config/root/tribes.json",
         "\"2\": {\"progressivePointsRequired\": ", "\"2\": {\"progressivePointsRequired\": -", "they must rise"},
        {"economy/curves.json", "\"20\": ", "\"20\": 0.", "20: should be a number above 0, and not below"},
        {"economy/lands.json", "\": [", "\": [9", "stands outside the picture"},
        {"economy/lands.json", "\"3\": {", "\"99\": {", "99: should be land 3: players stand on lands by their"},
        {"config/maps.json", "RainSea", "StarRoad", "has no marker with land="},
        {"economy/generators.json", "\"boats-3\"", "\"spawn2-1\"", "spawn2: brings itself, without end"},
    };
    for (const auto& [file, written, mistake, complaint] : cases) {
        const std::string place = file + ":" + std::to_string(Replace(file, written, mistake)) + ": ";
        const std::string said = CompileWithLines();
        EXPECT_TRUE(said.starts_with(place) && said.find(complaint) != said.npos)
            << place << mistake << "\nsays " << said;
        Restore();
    }
}

TEST_F(ConfigMistakes, TextsThatTheCodeAsksForAreThere) {
    const fs::path code = folder / "src";
    fs::create_directory_symlink(SOURCE_FOLDER "/src", code);
    EXPECT_EQ(Compile(), "");
    std::ofstream(content / "texts/English/new.json") << R"({"Popup_Forgotten": "Hello", "LandName_99": "Reef"})";
    const std::string unused = Compile();
    EXPECT_NE(unused.find("texts/English/new.json: Popup_Forgotten is shown nowhere"), unused.npos) << unused;
    EXPECT_EQ(unused.find("LandName_99 is shown"), unused.npos) << "its key is put together";
    fs::remove(content / "texts/English/new.json");
    fs::remove(code);
    fs::create_directories(code / "ui");
    std::ofstream(code / "ui/Popup.cpp") << R"(
        // Translate("Remark")
        title->SetText(Translate(isNew ? "Standard_OK" : "Standard_Okey"));
        body->SetText(texts.GetFormattedTranslation(
            "Shop_Prise", "Amount"));
        name->SetText(Translate("LandName_" + id));
    )";
    const std::string said = Compile();
    EXPECT_EQ(std::ranges::count(said, '\n'), 2) << said;
    EXPECT_NE(said.find("src/ui/Popup.cpp: Standard_Okey is no text"), said.npos) << said;
    EXPECT_NE(said.find("src/ui/Popup.cpp: Shop_Prise is no text"), said.npos) << said;
}
