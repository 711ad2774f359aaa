// What stays known of other players, and their pictures.
#include "app/PlayerCache.h"
#include "engine/device/Resources.h"

#include <thread>

#include "codec/Codec.h"
#include "engine/draw/Sprite.h"
#include "tests/device/DeviceTest.h"
#include "tests/device/TestServer.h"

namespace {

Shared<PlayerInfoTO> Info(const std::string& json) {
    auto info = protobuf::Make<PlayerInfoTO>();
    protobuf::MergeFromJson(*info, json);
    return info;
}

class PlayerCacheTest : public DeviceTest {
protected:
    const FacebookPlayerTO& Picture(const std::string& id) {
        return *cache.GetPlayerDataByPlayerId(id)->facebookPlayer;
    }
    PlayerCache cache;
};

TEST_F(PlayerCacheTest, NewsReplaceWhatIsOlderAndKeepOtherBalances) {
    const auto entry = cache.GetPlayerData(
        Info(R"({"playerId": "bob", "playerName": "Bob", "currencies": [{"currencyTemplateId": "A", "amount": 1},
                 {"currencyTemplateId": "B", "amount": 1}]})"),
        true);
    EXPECT_FALSE(entry->facebookPlayer);
    const char* news = R"({"playerId": "bob", "playerName": "Rob", "facebookPicUrl": "x",
                           "currencies": [{"currencyTemplateId": "B", "amount": 2},
                                          {"currencyTemplateId": "C", "amount": 2}]})";
    cache.GetPlayerData(Info(news), false);
    EXPECT_EQ(entry->playerLandInfo->playerInfo->playerName, "Bob");
    ASSERT_TRUE(entry->facebookPlayer);
    EXPECT_EQ(entry->facebookPlayer->name, "Rob");
    cache.GetPlayerData(Info(news), true);
    std::string balances;
    for (const CurrencyAmount& balance : entry->playerLandInfo->playerInfo->currencies) {
        balances += balance.currencyTemplateId.str() + std::to_string(balance.amount) + " ";
    }
    EXPECT_EQ(entry->playerLandInfo->playerInfo->playerName, "Rob");
    EXPECT_EQ(balances, "B2 C2 A1 ");
}

// The entry has the record's own balances: what a list or an earlier login told must not get into them.
TEST_F(PlayerCacheTest, NewsDoNotChangeThePlayersBalances) {
    PlayerTO player;
    protobuf::MergeFromJson(player, R"({"playerId": "me", "coreInfo": {"playerTribeInfo": {},
        "currencies": [{"currencyTemplateId": "A", "amount": 1}]}})");
    cache.GetPlayerData(Info(R"({"playerId": "me", "currencies": [{"currencyTemplateId": "B", "amount": 5}]})"), true);
    cache.GetOwnData(player);
    EXPECT_EQ(player.coreInfo->currencies.size(), 1u);
}

// Whom the player attacks next stands in the record, and a board ranks by the balances in its rows.
TEST_F(PlayerCacheTest, WhatOthersTellStaysAsItIs) {
    auto target = protobuf::Make<PlayerLandInfoTO>();
    target->playerInfo = Info(R"({"playerId": "bob", "currencies": [{"currencyTemplateId": "A", "amount": 1}]})");
    const auto row = Info(R"({"playerId": "bob", "currencies": [{"currencyTemplateId": "B", "amount": 2}]})");
    const std::string targetBefore = ToJson(*target), rowBefore = ToJson(*row);
    cache.CachePlayerData(target);
    cache.GetPlayerData(row, true);
    EXPECT_EQ(ToJson(*target), targetBefore);
    EXPECT_EQ(ToJson(*row), rowBefore);
}

TEST_F(PlayerCacheTest, TheOldestGoFirstFriendsNever) {
    cache.facebookFriendPlayerIDs = {"friend"};
    const auto known = cache.GetPlayerDataByPlayerId("friend");
    const auto first = cache.GetPlayerDataByPlayerId("0");
    for (int i = 1; i <= 250; ++i) cache.GetPlayerDataByPlayerId(std::to_string(i));
    EXPECT_EQ(cache.GetPlayerDataByPlayerId("0"), first);
    cache.GetPlayerDataByPlayerId("251");
    EXPECT_NE(cache.GetPlayerDataByPlayerId("0"), first);
    EXPECT_EQ(cache.GetPlayerDataByPlayerId("friend"), known);
}

// A picture that does not exist is not asked for again; one that has failed is.
TEST_F(PlayerCacheTest, PicturesComeOnce) {
    std::atomic<int> asked = 0;
    Resources::SetFolder(ASSETS_FOLDER);
    TestServer server;
    const auto serve = [&](const std::string& path, const std::string& status, const std::string& body) {
        server.On(path, [&asked, status, body](auto&, const auto& send) {
            ++asked;
            send("HTTP/1.1 " + status + "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body);
        });
    };
    serve("/ann", "200 OK", *Resources::Read("../drawings/SlotMachine-0.png"));
    serve("/bob", "404 Not Found", "");
    serve("/eve", "500 Broken", "");
    for (const char* name : {"ann", "bob", "eve"}) {
        auto info = Info("{}");
        info->playerId = name;
        info->facebookPicUrl = server.Url("/" + std::string(name));
        cache.GetPlayerData(info, true);
    }
    for (const int expected : {0, 3, 4}) {
        cache.acceptsOnlyHttps = expected == 0;
        cache.UpdateProfileImages();
        EXPECT_TRUE(cache.isUpdatingProfileImages());
        StepUntil([&] { return !cache.isUpdatingProfileImages(); });
        EXPECT_EQ(asked, expected);
    }
    errors.clear();  // where a logger listens, each failure is one
    EXPECT_TRUE(Picture("ann").profilePicture);
    EXPECT_EQ(Picture("bob").pictureURL, "");
    EXPECT_FALSE(Picture("eve").profilePicture);
}

}  // namespace
