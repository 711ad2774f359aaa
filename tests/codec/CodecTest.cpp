#include <gtest/gtest.h>

#include <cmath>
#include <cstdio>
#include <unordered_map>

#include "codec/Codec.h"
#include "codec/Registry.h"
#include "schema/config.h"
#include "schema/currency.h"
#include "schema/items.h"
#include "schema/land_progress.h"
#include "schema/mini_games.h"
#include "schema/player.h"
#include "schema/slot.h"
#include "schema/spin.h"
#include "schema/translation.h"

using namespace protobuf;

namespace {

std::string Hex(const std::string& bytes) {
    std::string text;
    for (const char byte : bytes) {
        char digits[4];
        std::snprintf(digits, sizeof digits, "%02X ", static_cast<unsigned char>(byte));
        text += digits;
    }
    if (!text.empty()) text.pop_back();
    return text;
}
std::string Bytes(std::initializer_list<int> values) {
    return std::string(values.begin(), values.end());
}

TEST(Codec, WritesEachKindAsPeersReadIt) {
    ResultWeighting result;
    EXPECT_EQ(Hex(MessageWriter::ToBytes(result)), "") << "all defaults take no bytes";
    result.id = "";
    EXPECT_EQ(Hex(MessageWriter::ToBytes(result)), "0A 00") << "an empty text is there, a null one is not";
    result.weight = -1;
    EXPECT_EQ(Hex(MessageWriter::ToBytes(result)), "0A 00 18 FF FF FF FF FF FF FF FF FF 01");
    result.weight = 0;
    result.reward.Ensure();
    EXPECT_EQ(Hex(MessageWriter::ToBytes(result)), "0A 00 32 00");

    RootConfig root;
    root.futureLandsShownOnMap = 0;  // its default is 1
    EXPECT_EQ(Hex(MessageWriter::ToBytes(root)), "C8 05 00");
}

TEST(Codec, WritesInTheOrderOfDeclaration) {
    RootConfig root;
    root.percentageChanceToShowFacebookPopup = 3;                // 102
    root.abTestLandsToCompleteBeforeShowingInterstitialAds = 2;  // 200, declared before
    root.setTestFlagOnNoneProductionServer = true;               // 98
    root.buildingCostPhaseDistribution = {1, 2};                 // 25: a tag for each
    EXPECT_EQ(Hex(MessageWriter::ToBytes(root)), "C8 01 01 C8 01 02 90 06 01 C0 0C 02 B0 06 03");
}

TEST(Codec, ReadsWhatComesInAnyOrder) {
    PlayerCoreTO core;
    // A nested message twice merges; an unknown field is dropped; of a number the last one holds.
    MessageReader::MergeFrom(core, Bytes({0x22, 2, 0x18, 5, 0xA0, 0x3F, 9, 0x70, 1, 0x22, 2, 0x18, 6, 0x70, 2}));
    EXPECT_EQ(core.landProgress->landNumber, 6);
    EXPECT_EQ(core.loginDays, 2);
    EXPECT_EQ(Hex(MessageWriter::ToBytes(core)), "22 02 18 06 70 02");
    MessageReader::MergeFrom(core, Bytes({0x60, 77}));
    EXPECT_EQ(NameOf(core.language), "77") << "a number without a name is kept";
}

TEST(Codec, NamesThePlaceOfAMistake) {
    const auto mistake = [](const std::string& bytes) -> std::string {
        try {
            MessageReader::Read<PlayerTO>(bytes);
        } catch (const ParseError& error) {
            return error.what();
        }
        return "none";
    };
    EXPECT_EQ(mistake(Bytes({0x12, 2, 0x1A, 9})), "PlayerTO.coreInfo.currencies: length beyond the end");
    EXPECT_EQ(mistake(Bytes({0x12, 4, 0x1A, 2, 0x10, 1})),
              "PlayerTO.coreInfo.currencies: an element without its key currencyTemplateId");
    EXPECT_EQ(mistake(Bytes({0x12, 10, 0x1A, 3, 0x0A, 1, 'x', 0x1A, 3, 0x0A, 1, 'x'})),
              "PlayerTO.coreInfo.currencies: \"x\" is there already");
    EXPECT_EQ(mistake(Bytes({0x0A, 5, 'x'})), "PlayerTO.playerId: length beyond the end");
    EXPECT_NE(mistake(Bytes({0})), "none");
}

Shared<CurrencyAmount> Amount(const char* id, int64_t amount) {
    Shared<CurrencyAmount> made = Make<CurrencyAmount>();
    made->currencyTemplateId = id;
    made->amount = amount;
    return made;
}

TEST(Codec, TablesKeepTheirOrderAndShareTheirElements) {
    PlayerCoreTO a, b;
    for (const char* id : {"A", "B"}) a.currencies.Put(id, Amount(id, 1));
    for (const char* id : {"C", "A"}) b.currencies.Put(id, Amount(id, 2));
    a.MergeFrom(b);
    std::string order;
    for (const CurrencyAmount& amount : a.currencies)
        order += amount.currencyTemplateId.str() + std::to_string(amount.amount);
    EXPECT_EQ(order, "A2B1C2");
    EXPECT_EQ(a.currencies.Find("A"), b.currencies.Find("A"));

    const auto sameTable = a.currencies;  // a second name for it
    a.currencies.Erase("B");
    EXPECT_EQ(sameTable.size(), 2u);

    const Shared<PlayerCoreTO> copy = a.Clone();
    EXPECT_NE(copy->currencies.Find("A"), a.currencies.Find("A"));
    EXPECT_TRUE(copy->Equals(a));
    EXPECT_EQ(copy->GetHashCode(), a.GetHashCode());

    a.currencies.Find("C")->currencyTemplateId = "A";
    RefreshTable(a, "currencies");
    ASSERT_EQ(a.currencies.size(), 1u);
    EXPECT_EQ(a.currencies.Find("A")->amount, 2);
}

// A loop sees the elements that were there when it began, all of them and alive, whatever it does to the table.
TEST(Codec, ALoopMayChangeItsTable) {
    PlayerCoreTO core;
    for (int i = 0; i < 20; ++i) core.currencies.Put("old" + std::to_string(i), Amount("old", i));
    int64_t sum = 0, count = 0;
    for (const CurrencyAmount& amount : core.currencies) {
        const std::string number = std::to_string(amount.amount);
        core.currencies.Erase("old" + number);
        core.currencies.Put("new" + number, Amount("new", 0));
        sum += amount.amount;
        ++count;
    }
    EXPECT_EQ(count, 20);
    EXPECT_EQ(sum, 190);
    for (auto current = core.currencies.begin(); current != core.currencies.end(); ++current) core.currencies.Clear();
    EXPECT_TRUE(core.currencies.empty());
}

TEST(Codec, AFailedReadLeavesNoHalfElement) {
    RespSpin spin;
    EXPECT_THROW(MessageReader::MergeFrom(spin, Bytes({0x08, 2, 0x08, 0x80})), ParseError);
    EXPECT_EQ(spin.reelPositions, (List<int32_t>{2}));
    GameConfig config;
    EXPECT_THROW(MergeFromJson(config, R"({"root": {"reelSymbols": ["a", 5]}})"), ParseError);
    EXPECT_EQ(config.root->reelSymbols.size(), 1u);
}

TEST(Codec, MergingOverwritesNumbersAndKeepsNestedMessages) {
    PlayerCoreTO a, b;
    a.loginDays = 5;
    a.playerName = "x";
    a.landProgress.Ensure().landNumber = 3;
    a.MergeFrom(b);
    EXPECT_EQ(a.loginDays, 0);
    EXPECT_TRUE(a.playerName.IsNull());
    EXPECT_EQ(a.landProgress->landNumber, 3);

    GameConfig whole, part;  // what a nested message holds is shared also where there was none
    part.root.Ensure().newPlayerConfig.Ensure().initialCurrencies.Add(Amount("A", 1));
    whole.MergeFrom(part);
    EXPECT_NE(whole.root, part.root);
    EXPECT_EQ(&whole.root->newPlayerConfig->initialCurrencies[0], &part.root->newPlayerConfig->initialCurrencies[0]);
}

TEST(Codec, AKeyIsStillFoundWhenItsListsHaveGrown) {
    ResultWeighting key;
    key.id = "x";
    const int32_t hash = key.GetHashCode();
    PlayerCoreTO core;
    const int32_t empty = core.GetHashCode();
    core.currencies.Put("A", Amount("A", 1));
    EXPECT_EQ(core.GetHashCode(), empty);
    key.weight = 5;
    EXPECT_NE(key.GetHashCode(), hash);
}

// The base fields of a family's member are set, not merged: a second price, and a second run of weights, replace the
// first.
TEST(Codec, ABaseFieldThatComesTwiceIsReplaced) {
    RegisterPolymorphicMessages();
    FruitMachineMiniGameTemplate game;
    MessageReader::MergeFrom(game, Bytes({0xF8, 0xA3, 0xE8, 0x03, 0x65, 0xF2, 0xA3, 0xE8, 0x03, 0x00,                //
                                          0x1A, 2,    0x10, 1,    0x1A, 2,    0x10, 2,    0x22, 3,    0x0A, 1, 'A',  //
                                          0x1A, 2,    0x10, 3,    0x22, 2,    0x10, 7}));
    ASSERT_EQ(game.prizeWeights.size(), 1u);
    EXPECT_EQ(game.prizeWeights[0].weight, 3);
    EXPECT_TRUE(game.costToReplay->currencyTemplateId.IsNull());
}

TEST(Codec, AnAbsentMessageReadsAsDefaultsButIsNotWrittenTo) {
    const GameConfig config;
    EXPECT_EQ(config.root->futureLandsShownOnMap, 1);
    EXPECT_TRUE(config.root->newPlayerConfig->initialCurrencies.empty());
    PlayerTO player;
    EXPECT_THROW(player.coreInfo->loginDays = 1, MissingMessage);
}

TEST(Codec, JsonLosesNothing) {
    GameConfig config;
    MergeFromJson(config, R"({"root": {"version": "1", "reelSymbols": ["a", "\u00e9\ud83d\ude00\n"]},
        "slotWeightings": [{"id": "x", "weight": -5, "spinRewardSize": "Large", "reward": {"amount": -5000000000}}]})");
    EXPECT_EQ(config.root->reelSymbols[1], "\xC3\xA9\xF0\x9F\x98\x80\n");
    EXPECT_EQ(config.slotWeightings.Find("x")->reward->amount, -5000000000);
    for (const bool indented : {false, true}) {
        GameConfig back;
        MergeFromJson(back, ToJson(config, indented));
        EXPECT_EQ(MessageWriter::ToBytes(back), MessageWriter::ToBytes(config));
    }
    struct Case {
        const char *json, *mistake;
    };
    for (const auto& [json, mistake] : {
             Case{R"({"roots": 1})", "GameConfig.GameConfig has no field roots (line 1)"},
             Case{"{\n\"root\": {\"dbVersion\": x}}", "GameConfig.root.dbVersion: expected a number (line 2)"},
             Case{R"({"slotWeightings": [{"id": "x", "spinRewardSize": "Huge"}]})",
                  "GameConfig.slotWeightings.spinRewardSize: RewardSize has no member Huge (line 1)"},
         }) {
        try {
            GameConfig broken;
            MergeFromJson(broken, json);
            ADD_FAILURE() << json;
        } catch (const ParseError& error) {
            EXPECT_STREQ(error.what(), mistake);
        }
    }
}

// What goes over the line and into files, byte for byte.
TEST(Codec, WritesTheKnownBytes) {
    RegisterPolymorphicMessages();
    struct Case {
        const char *type, *json, *bytes;
    };
    for (const auto& [type, json, bytes] : {
             Case{"PullingFlags", R"({"pullPlayerNotification": true})", "08 01"},
             Case{"AuditHeaders", R"({"seq": 0})", ""},
             Case{"RespSpin", R"({"reelPositions": [2, 2, 7]})", "08 02 08 02 08 07"},
             Case{"RespPlayScratchCard", R"({"matchingNumbers": [3, 3, 17]})", "10 03 10 03 10 11"},
             Case{"RespPlayPlatformMetaGame", R"({"rewardPlatforms": [3, 5]})", "20 03 20 05"},
             Case{"ReqRedeemMiniGameTicket", R"({"itemPosition": {}})", "0A 00"},
             Case{"ReqGetOrSearchTribes", R"({"tribeId": "", "tribeName": ""})", "0A 00 12 00"},
             Case{"ReqGetOrSearchTribes", R"({"tribeName": "abc"})", "12 03 61 62 63"},
             Case{"TribeInfoUpdateAudit", R"({"tribeVisibilityType": "Open", "minStarToJoin": 100})", "38 64"},
             Case{"PlayerGameDataTO",
                  R"({"mergeGainAdsCurrencySuccesses": [true, false], "mergeGeneratesItemIds": [5]})",
                  "B8 01 01 B8 01 00 C0 01 05"},
             Case{"Position", R"({"x": -1})", "08 FF FF FF FF FF FF FF FF FF 01"},
             Case{"AdditionalMetaProgressInfo", R"({"numbers": [1, 2]})", "20 01 20 02"},
             Case{"IAPProduct", R"({"availableInShop": false})", "50 00"},
             Case{"PlayerTribeInfo", R"({"wishTreeProgress": {}, "amountCardRequestToday": 1})", "3A 00 30 01"},
             Case{"FruitMachineMiniGameTemplate", R"({"id": "x"})", "F8 A3 E8 03 65 F2 A3 E8 03 00 0A 01 78"},
         }) {
        for (const ClassInfo* info : AllClasses()) {
            if (std::string_view(info->name) != type) continue;
            const AnyShared message(info->create());
            MergeFromJson(*message.Get(), json);
            EXPECT_EQ(Hex(MessageWriter::ToBytes(*message.Get())), bytes) << type << json;
        }
    }
}

TEST(Codec, TextHashIsThatOfTheServer) {
    EXPECT_EQ(TextHash(""), 371857150);
    EXPECT_EQ(TextHash("a"), 372029373);
    EXPECT_EQ(TextHash("player1"), -524476342);
}

}  // namespace
