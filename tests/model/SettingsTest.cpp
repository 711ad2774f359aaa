// Settings, name and profile: what acts at once, and what the server hears.
#include "app/EnvBuildConfig.h"
#include "app/SecureStorage.h"
#include "engine/device/System.h"
#include "engine/ui/Toggle.h"
#include "net/AuthTicketService.h"
#include "schema/land_progress.h"
#include "tests/model/ActionsTest.h"
#include "ui/RootUI.h"
#include "ui/settings/ChangePlayerNameIconPopup.h"
#include "ui/settings/LocalPlayerProfilePopup.h"
#include "ui/settings/SettingsPopup.h"

namespace {

class SettingsTest : public ActionsTest {
protected:
    SettingsTest()
        : ActionsTest(nullptr, R"({"playerId": "anna-of-the-bay",
              "coreInfo": {"playerName": "Anna", "playerIcon": "portrait_01", "email": "anna@bay", "landProgress": {"landNumber": 5}},
              "gameData": {"playerSettings": {"musicOn": true, "soundEffectsOn": true}}, "social": {}, "stats": {}})") {
        run.Advance(2);
        Heard();
    }
    template <class T, class... Args>
    void Open(Args&&... args) {
        context.rootUI->Open<T>(std::forward<Args>(args)...);
        run.Advance(0.5);
    }
    void Tap(const char* field) {
        EXPECT_EQ(run.Tap(field), "") << field;
        run.Advance(0.5);
    }
};

using Audits = std::vector<std::string>;

// The server is told at once, since the game may be closed right there, and again when the popup goes, whether the
// player closes it or another one replaces it.
TEST_F(SettingsTest, ASwitchActsAtOnceAndTheServerHearsOfIt) {
    const PlayerSettingsTO& settings = *context.player->gameData->playerSettings;
    for (const bool isReplaced : {false, true}) {
        Open<SettingsPopup>();
        run.Advance(0.1);
        Tap("musicSetting/toggle");
        EXPECT_EQ(settings.musicOn, isReplaced);
        EXPECT_TRUE(settings.soundEffectsOn);
        const Audits atOnce = Heard();
        if (isReplaced) {
            Open<ChangePlayerNameIconPopup>(false);
        } else {
            Tap("closeButton");
        }
        run.Advance(1);
        const Audits heard = Heard();
        ASSERT_EQ(heard.size(), 1u);
        EXPECT_EQ(heard, atOnce);
        EXPECT_TRUE(heard[0].starts_with("1 SaveSettings ")) << heard[0];
        EXPECT_EQ(heard[0].find("musicOn") != std::string::npos, isReplaced) << heard[0];
    }
}

TEST_F(SettingsTest, EachSwitchTurnsWhatItNames) {
    const PlayerSettingsTO& settings = *context.player->gameData->playerSettings;
    constexpr std::pair<const char*, bool PlayerSettingsTO::*> kSwitches[] = {
        {"musicSetting/toggle", &PlayerSettingsTO::musicOn},
        {"soundEffectSetting/toggle", &PlayerSettingsTO::soundEffectsOn},
        {"attackNotificationSetting/toggle", &PlayerSettingsTO::attackNotifications},
        {"generalNotificationSetting/toggle", &PlayerSettingsTO::generalNotifications}};
    Open<SettingsPopup>();
    for (const auto& [name, setting] : kSwitches) {
        const bool before = settings.*setting;
        Tap(name);
        EXPECT_NE(settings.*setting, before) << name;
    }
    Tap("closeButton");
    Open<SettingsPopup>();
    for (const auto& [name, setting] : kSwitches) {
        EXPECT_EQ(run.Find(name)->Get<Toggle>()->IsOn(), settings.*setting) << name << " when opened again";
    }
}

TEST_F(SettingsTest, TheBoardsColourIsMarkedAndStaysChosen) {
    const auto markedPlace = [this] {
        Tap("gridSwatchButton");
        const Object* mark = run.Find("colorSwatchParent/selectedIndicator");
        return mark ? mark->WorldRect().Center().x : -1;
    };
    context.player->coreInfo->landProgress->landNumber = 14;
    Open<SettingsPopup>();
    const float before = markedPlace();
    Tap("colorSwatchParent/button#1");
    EXPECT_FALSE(run.Find("colorSwatchParent")) << "who has chosen sees the settings again";
    const float chosen = markedPlace();
    EXPECT_NE(chosen, before);
    Tap("closeButton");
    Open<SettingsPopup>();
    EXPECT_EQ(markedPlace(), chosen);
}

TEST_F(SettingsTest, ANewNameOrFaceIsSavedWithTheOther) {
    struct Change {
        const char *typed, *tapped, *name, *icon;
        bool isSaved;
    };
    for (const Change& change :
         {Change{"", nullptr, "Anna", "portrait_01", false}, Change{"bel", nullptr, "Annabel", "portrait_01", true},
          Change{"", "prevIconButton", "Annabel", "portrait_32", true},
          Change{"", "nextIconButton", "Annabel", "portrait_01", true},
          Change{"la of the seven seas", nullptr, "Annabella of t", "portrait_01", true}}) {
        Open<ChangePlayerNameIconPopup>(false);
        if (*change.typed) {
            EXPECT_EQ(run.Type(change.typed), "");
        }
        if (change.tapped) Tap(change.tapped);
        Tap("saveButton");
        EXPECT_EQ(context.player->coreInfo->playerName, change.name);
        EXPECT_EQ(context.player->coreInfo->playerIcon, change.icon) << change.name;
        const Audits heard = Heard();
        ASSERT_EQ(heard.size(), change.isSaved ? 1u : 0u) << change.name << change.icon;
        if (change.isSaved) {
            EXPECT_NE(heard[0].find(change.icon), std::string::npos) << heard[0];
            EXPECT_EQ(heard[0].find("anna@bay"), std::string::npos) << "it has not changed: " << heard[0];
            EXPECT_EQ(context.player->coreInfo->email, "anna@bay");
        }
    }
}

TEST_F(SettingsTest, AnEmptyNameCannotBeSaved) {
    for (const char* typed : {"", "  "}) {
        Open<ChangePlayerNameIconPopup>(false);
        for (int letter = 0; letter < 4; ++letter) EXPECT_EQ(run.PressKey("Backspace"), "");
        EXPECT_EQ(run.Type(typed), "");
        run.Tap("saveButton");
        run.Advance(0.5);
        EXPECT_TRUE(run.Find("ChangePlayerNameIconPopup")) << "with '" << typed << "'";
        EXPECT_EQ(context.player->coreInfo->playerName, "Anna");
    }
}

TEST_F(SettingsTest, TheProfileCopiesTheWholeIdAndTellsWhatWasChosen) {
    context.ticketService->ticket = "of a server";
    Open<LocalPlayerProfilePopup>(Action());
    run.Advance(0.1);
    EXPECT_NE(run.TextOf(*run.Find("uidText")).find("anna-of-th…"), std::string::npos);
    Tap("copyIdButton");
    EXPECT_EQ(System::Clipboard(), "anna-of-the-bay");
    Tap("genderDropdown");
    Tap("DropdownItem#2");
    EXPECT_EQ(context.player->stats->gender, "Female");
    const Audits atOnce = Heard();
    Tap("closeButton");
    run.Advance(1);
    const Audits heard = Heard();
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_EQ(heard, atOnce);
    EXPECT_NE(heard[0].find("Female"), std::string::npos) << heard[0];
}

TEST_F(SettingsTest, EachLinkLeadsToItsPage) {
    std::string opened;
    System::SetOpener([&](const std::string& address) {
        opened = address;
        return true;
    });
    ServiceSettings& services = context.buildConfig->services;
    services.privacyPage = "https://bay/privacy";
    services.termsPage = "https://bay/terms";
    services.followPage = "https://bay/follow";
    Open<SettingsPopup>();
    for (const auto& [button, page] :
         {std::pair("privacyButton", &services.privacyPage), std::pair("termsConditionsButton", &services.termsPage),
          std::pair("facebookButton", &services.followPage)}) {
        Tap(button);
        EXPECT_EQ(opened, *page);
    }
    System::SetOpener({});
}

// A guest's account id opens the game to whoever has it; the mail names only the player.
TEST_F(SettingsTest, TheMailForHelpIsOneAddressWithoutAccountIds) {
    std::string opened;
    System::SetOpener([&](const std::string& address) {
        opened = address;
        return true;
    });
    context.buildConfig->services.supportAddress = "help@example.com";
    context.secureStorage->SetGuestUserId("secret-guest");
    context.player->coreInfo->playerName = "A&B <x>";
    Open<SettingsPopup>();
    run.Advance(0.1);
    EXPECT_FALSE(run.Find("privacyButton"));  // this build has no address for it
    Tap("supportButton");
    System::SetOpener({});
    EXPECT_EQ(opened.find("mailto:help@example.com?subject=Help%20with%20Tallowbay&body="), 0u) << opened;
    EXPECT_NE(opened.find("anna-of-the-bay"), std::string::npos);
    EXPECT_NE(opened.find("A%26B%20%3Cx%3E%0A"), std::string::npos) << opened;
    EXPECT_EQ(opened.find("secret-guest"), std::string::npos);
}

}  // namespace
