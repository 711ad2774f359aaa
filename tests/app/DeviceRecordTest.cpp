#include <filesystem>

#include "app/GameLogger.h"
#include "app/LocalPlayerDataStore.h"
#include "codec/Codec.h"
#include "engine/device/Time.h"
#include "schema/chests.h"
#include "tests/device/DeviceTest.h"

namespace {

using DeviceRecordTest = DeviceTest;

TEST_F(DeviceRecordTest, NewCardsAreMarkedOnceAndCountWhileTheirSetHasThem) {
    LocalPlayerDataStore::CardSets cardSets;
    auto boats = protobuf::Make<CardSetTemplate>();
    boats->currencyTemplateIds = {"brig", "sloop"};
    cardSets.Put("boats", boats);
    const std::vector<std::string> both = {"sloop", "brig"};

    LocalPlayerDataStore store;
    EXPECT_EQ(store.GetNewCardsForCardSet("boats", cardSets), std::nullopt);
    for (const char* card : {"sloop", "brig", "sloop", "raft"}) store.RecordNewCard("boats", card);
    store.RecordNewCard("gone", "brig");
    EXPECT_EQ(store.GetNewCardsForCardSet("boats", cardSets), both) << "a raft is none of them";
    EXPECT_EQ(store.GetNewCardCount(cardSets), 2);
    store.AddNewPets({"fox", "fox"});
    store.RemoveNewPet("fox");
    store.UpdateBundleVersion("lands2", 7);
    store.SaveFile();

    LocalPlayerDataStore later;
    EXPECT_EQ(later.GetNewCardsForCardSet("boats", cardSets), both);
    EXPECT_EQ(later.GetNewPetCount(), 1);
    EXPECT_EQ(later.localData->bundleInfo.Find("lands2")->version, 7);
    later.ClearNewCardsForCardSet("boats");
    later.SaveIfChanged();  // with the frame: nobody waits for the game to be left
    EXPECT_EQ(LocalPlayerDataStore().GetNewCardCount(cardSets), 0);
}

// The bytes are of a version that noted all this in other fields: an update may come in that very moment.
TEST_F(DeviceRecordTest, PrizesAndWordsThatAnEarlierVersionHasNotedAreStillToCome) {
    DeviceFiles::Write(folder + "/localPlayerData.bytes",
                       "\x3a\x02me"
                       "J\x12\n\x05gulls\x10\x04\x1a\x05"
                       "Ahoy! \x05"
                       "Z\x0c\n\x08Standard\x10"
                       "F"
                       "j\x14\n\x05"
                       "Candy\x12\x0b\n\x07Premium\x10\x03");
    constexpr const char* kNow =
        R"({"playerId": "me", "unseenPrizes": [{"currencies": [{"currencyTemplateId": "Standard", "amount": 70}]},
            {"currencies": [{"currencyTemplateId": "Premium", "amount": 3}]}],
            "saidToTribe": [{"time": 5, "tribeId": "gulls", "line": {"tribeChatType": "CheckIn", "fromPlayerId": "me",
            "time": 5, "text": "Ahoy!"}}]})";
    LocalPlayerData now;
    protobuf::MergeFromJson(now, kNow);
    EXPECT_EQ(protobuf::ToJson(*LocalPlayerDataStore().localData), protobuf::ToJson(now));
}

TEST_F(DeviceRecordTest, LogLinesGoToEverySink) {
    struct Memory final : Loggable {
        void Write(const LogLine& line) override {
            lines.push_back(std::to_string(line.errorCode) + " " + GameLogger::GetStringOf(line.objects));
        }
        std::vector<std::string> lines;
    };
    const GameLogger::Sinks before = GameLogger::Loggers();
    const auto first = std::make_shared<Memory>();
    const std::string file = folder + "/log.txt";
    Time::SetDeviceClock([] { return 1'750'000'000'000; });
    GameLogger::Init({first, std::make_shared<DebugFileLogger>(file)});
    GameLogger::Debug("a", 2, "c");
    GameLogger::Error(GameLogger::ExitError, "one");
    GameLogger::Write({.channel = "net", .objects = {"x"}});
    GameLogger::Init(before);
    GameLogger::Init(before);
    Time::SetDeviceClock({});
    EXPECT_EQ(first->lines, (std::vector<std::string>{"0 a 2 c", "-1 one", "0 x"}));
    const std::string written = *DeviceFiles::Read(file);
    EXPECT_EQ(std::count(written.begin(), written.end(), '\n'), 3);
    EXPECT_NE(written.find("\nNET:\t"), written.npos) << written;
    EXPECT_TRUE(written.ends_with(" x\n")) << written;
}

}  // namespace
