#include "engine/device/System.h"

#include <cstdlib>

#include "engine/scene/Scene.h"
#include "tests/device/DeviceTest.h"

namespace {

class SystemTest : public DeviceTest {
protected:
    ~SystemTest() override {
        System::SetOpener({});
        System::SetOnline({});
        System::SetScreenEdges({});
        System::BeginRun();
    }
};

TEST_F(SystemTest, TheDeviceKeepsItsId) {
    const std::string first = System::DeviceId();
    EXPECT_EQ(first.size(), 32u);
    DeviceFiles::SetFolder(folder + "/another");
    EXPECT_NE(System::DeviceId(), first);
    DeviceFiles::SetFolder(folder);  // as after a new start
    EXPECT_EQ(System::DeviceId(), first);
    Background::Finish();
    EXPECT_EQ(std::filesystem::status(folder + "/device-id").permissions(),
              std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
    EXPECT_FALSE(System::DeviceModel().empty() || System::OsName().empty() || System::AppVersion().empty());
}

TEST_F(SystemTest, LanguagesOfTheDevice) {
    const std::string before = std::getenv("LANG") ? std::getenv("LANG") : "C";
    unsetenv("LANGUAGE");
    const std::pair<const char*, const char*> cases[] = {{"de_DE.UTF-8", "de"},      {"th_TH.UTF-8", "th"},
                                                         {"zh_TW.UTF-8", "zh-Hant"}, {"zh_HK.UTF-8", "zh-Hant"},
                                                         {"zh_CN.UTF-8", "zh-Hans"}, {"C", "en"}};
    for (const auto& [setting, language] : cases) {
        setenv("LANG", setting, 1);
        EXPECT_EQ(System::Language(), language) << setting;
    }
    setenv("LANG", before.c_str(), 1);
}

TEST_F(SystemTest, OnlyWebPagesAndMailsAreOpened) {
    std::vector<std::string> opened;
    System::SetOpener([&](const std::string& address) {
        opened.push_back(address);
        return true;
    });
    for (const char* refused :
         {"file:///etc/passwd", "javascript:alert(1)", "/bin/sh", "-e", "", "http:x", "httpx://a"}) {
        EXPECT_FALSE(System::OpenAddress(refused)) << refused;
    }
    EXPECT_TRUE(System::OpenAddress("HTTPS://example.com/a?b=1&c=2#d"));
    EXPECT_TRUE(System::OpenAddress("mailto:help@example.com?subject=a b\"`$(id)`\n"));
    EXPECT_EQ(opened, (std::vector<std::string>{"HTTPS://example.com/a?b=1&c=2#d",
                                                "mailto:help@example.com?subject=a%20b%22%60$(id)%60%0A"}));
}

TEST_F(SystemTest, ALinkThatComesWhileTheGameRunsIsRaisedOnce) {
    DeviceFiles::Write(folder + "/link", "tallowbay://early\n");
    for (int frame = 0; frame < 100; ++frame) System::BeginFrame();
    EXPECT_EQ(System::LaunchLink(), "tallowbay://early") << "it waits for somebody who follows it";
    std::vector<std::string> links;
    System::OnLink().Add(Unowned([&](const std::string& link) { links.push_back(link); }));
    DeviceFiles::Write(folder + "/link", "tallowbay://open?action=coupon\n");
    for (int frame = 0; frame < 100; ++frame) System::BeginFrame();
    EXPECT_EQ(links, std::vector<std::string>{"tallowbay://open?action=coupon"});
}

TEST_F(SystemTest, TheSafeAreaFollowsTheScreen) {
    Scene scene;
    int changes = 0;
    System::OnScreenChanged().Add(Unowned([&] { ++changes; }));
    scene.SetScreen({1080, 2340});
    System::SetScreenEdges({.top = 90});
    scene.SetScreen({1080, 2340});
    EXPECT_EQ(changes, 2);
    EXPECT_EQ(System::SafeArea(), (Rect{{0, 0}, {1080, 2250}}));
}

TEST_F(SystemTest, ClipboardNetworkAndQuitNeedNoDisplay) {
    System::SetClipboard("player 12");
    EXPECT_EQ(System::Clipboard(), "player 12");
    System::SetOnline(false);
    EXPECT_FALSE(System::IsOnline());
    EXPECT_EQ(System::NetworkName(), "none");
    System::SetOnline(true);
    EXPECT_TRUE(System::IsOnline());
    EXPECT_FALSE(System::HasQuit());
    System::Quit();
    EXPECT_TRUE(System::HasQuit());
}

}  // namespace
