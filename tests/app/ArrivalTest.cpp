// What a player's arrival tells: by which link they came, and from which country.
#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "analytics/DeepLinkHelper.h"
#include "app/CoroutineRepository.h"
#include "app/EnvBuildConfig.h"
#include "app/GlobalContext.h"
#include "devtools/GameRun.h"
#include "engine/device/DeviceFiles.h"
#include "schema/countries.h"
#include "start/PlayerCountry.h"
#include "tests/device/TestServer.h"

namespace {

TEST(DeepLinks, SayWhatTheyAskFor) {
    using Type = DeeplinkActionType;
    const struct {
        const char* link;
        Type action;
        const char *coupon, *card, *source;
    } rows[] = {
        {"", Type::Unknown, "", "", ""},
        {"tallowbay://open?action=CARD&cardId=c12&cardSetId=s3", Type::Card, "", "c12", ""},
        {"tallowbay://open?action=02&cardid=c12", Type::Card, "", "", ""},
        {"tallowbay://open?action=7&campaign=ab-c&campaign=xyz", Type::Unknown, "xyz", "", ""},
        {"tallowbay://open?campaign=abc#frag", Type::Unknown, "", "", ""},
        {"campaign=abc", Type::Unknown, "", "", ""},
        {"x|action=ua&uasource=friend_1", Type::Ua, "", "", "friend_1"},
        {"x?action=", Type::Unknown, "", "", ""},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(row.link);
        EXPECT_EQ(DeepLinkHelper::GetActionFromDeepLink(row.link), row.action);
        EXPECT_EQ(DeepLinkHelper::GetCouponIdFromDeepLink(row.link), row.coupon);
        EXPECT_EQ(DeepLinkHelper::GetCardIdFromDeepLink(row.link), row.card);
        EXPECT_EQ(DeepLinkHelper::GetUaSourceFromDeepLink(row.link), row.source);
    }
}

TEST(PlayerCountry, IsThatOfTheAddressOrOfTheLanguage) {
    const std::string folder = testing::TempDir() + "country" + std::to_string(getpid());
    std::mutex lock;
    std::string logged;  // outlives the server, which writes here
    TestServer server;
    GameRun run({.assetsFolder = ASSETS_FOLDER, .dataFolder = folder, .seed = 1});
    GlobalContext& context = run.Context();
    ASSERT_TRUE(run.WaitFor("btnMockLogin"));
    run.Advance(0.5);
    ASSERT_EQ(run.Tap("btnMockLogin"), "");
    ASSERT_TRUE(run.WaitFor("MainDialog"));
    ServiceSettings& services = context.buildConfig->services;
    services.geolocation = server.Url("/first?key=secret");
    services.geolocationBackup = server.Url("/second?key=secret");
    services.remoteLogStage = server.Url("/log");
    context.buildConfig->envName = "stage";
    server.On("/log", [&](const std::string& request, const TestServer::Send& send) {
        const std::lock_guard guard(lock);
        logged += request;
        send("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n");
    });

    const std::string germany = R"({"status": "SUCCESS", "countryCode": "DE"})";
    const struct {
        const char* status;
        std::string first, second;
        CountryCode country;
    } rows[] = {{"200 OK", germany, "", CountryCode::DE},
                {"500 Error", "", germany, CountryCode::DE},
                {"200 OK", R"({"status": "fail", "message": "x"})", germany, CountryCode::US},
                {"200 OK", R"({"status": "success", "countryCode": "Unknown"})", germany, CountryCode::US},
                {"200 OK", "<html>", germany, CountryCode::US},
                {"500 Error", "", "[1]", CountryCode::US}};
    for (const auto& row : rows) {
        SCOPED_TRACE(row.first + row.second);
        server.On("/first?key=secret", row.status, row.first);
        server.On("/second?key=secret", "200 OK", row.second);
        context.player->gameData->countryCode = CountryCode::Unknown;
        const RoutineHandle search = context.coroutineRepository->StartRoutine(FindPlayerCountry(&context));
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
        while (search.Running() && std::chrono::steady_clock::now() < end) {
            run.GetApp().Step(1.0 / 60);
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
        EXPECT_EQ(context.player->gameData->countryCode, row.country);
    }
    run.WaitForDownloads();
    const std::lock_guard guard(lock);
    EXPECT_NE(logged.find("Geolocation"), std::string::npos);
    EXPECT_EQ(logged.find("secret"), std::string::npos) << "keys stay on the device";
    DeviceFiles::Delete(folder);
}

}  // namespace
