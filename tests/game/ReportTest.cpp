// What event analytics hears of what players touch and open.
#include "app/EnvBuildConfig.h"
#include "engine/ui/Control.h"
#include "engine/ui/Pointer.h"
#include "services/StandIns.h"
#include "tests/game/OfflineGame.h"

namespace {

class ReportTest : public OfflineGameTest {
protected:
    ReportTest() {
        LogIn();
        run.Context().buildConfig->envName = GlobalContext::envNameStage;
        Heard();
    }
    // Without what every event tells of the player.
    std::string Heard() {
        auto& events = dynamic_cast<StandIn&>(*run.Context().outsideServices->eventAnalytics);
        std::string heard;
        for (const std::string& told : events.Told()) heard += told.substr(0, told.find(" playerName=")) + "; ";
        events.Forget();
        return heard;
    }
};

TEST_F(ReportTest, ButtonsControlsAndPopupsReportThemselves) {
    run.Tap("openMenuButton");
    run.Advance(1);
    EXPECT_EQ(Heard(), "Track button_press_menu interactable=true; ");
    run.Tap("settingsButton");
    run.Advance(1);
    EXPECT_EQ(Heard(), "Track button_press_menu_settings interactable=true; Track popup_open_SettingsPopup; ");
    run.Tap("musicSetting/toggle");
    EXPECT_EQ(Heard(), "Track setting_music value=false; ");
    run.Advance(1.5);
    run.Tap("SettingsPopup/gridSwatchButton");  // no report of its own
    run.Tap("closeButton");
    EXPECT_EQ(Heard(), "Track popup_close_SettingsPopup popup_open_duration_MS=2000; ");
}

TEST_F(ReportTest, APressIsReportedTwiceASecondAtMostAndADisabledButtonToo) {
    run.Tap("SlotMachine");
    run.Advance(2);
    Heard();
    Object* button = run.Find("playButton");
    ASSERT_TRUE(button);
    button->Get<Control>()->SetInteractable(false);
    const auto tap = [&](double thenSeconds) {
        run.GetApp().Pointer().Down(1, button->WorldRect().Center());
        run.GetApp().Pointer().Up(1, button->WorldRect().Center());
        run.Advance(thenSeconds);
    };
    tap(0.3);
    tap(0.3);
    tap(0.3);
    EXPECT_EQ(Heard(), "Track button_press_spin interactable=false; Track button_press_spin interactable=false; ");
}

}  // namespace
