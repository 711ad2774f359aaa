#include <gtest/gtest.h>

#include <cmath>

#include "engine/App.h"
#include "engine/template/Templates.h"
#include "engine/ui/Widgets.h"
#include "ui/widgets/displays/TextAnimator.h"

namespace {

class TextEffectsTest : public testing::Test {
protected:
    TextEffectsTest() : app({.assetsFolder = ASSETS_FOLDER, .dataFolder = testing::TempDir()}) {}

    Object* Show(const std::string& text) {
        std::vector<std::string> mistakes;
        const auto built = Templates::Build("test", text, mistakes);
        EXPECT_EQ(mistakes, std::vector<std::string>());
        return Instantiate(*built, &app.GetScene().Root());
    }
    static std::vector<TextItem> Letters(Object& object) { return object.GetInChildren<Text>()->Layout().items; }

    App app;
};

TEST_F(TextEffectsTest, LettersFollowTheArch) {
    Object* shown = Show("text+TextWarper \"OOOOOOO\" style=title at=center 600x100 CurveScale=40\n");
    app.Step(0.1);
    const std::vector<TextItem> bent = Letters(*shown);
    ASSERT_EQ(bent.size(), 7u);
    const float rest =
        Show("text \"OOOOOOO\" style=title at=center 600x100\n")->Get<Text>()->Layout().items[0].origin.y;
    EXPECT_NEAR(bent[3].origin.y, rest + 40, 0.5f);
    EXPECT_NEAR(bent[3].across.y, 0, 0.01f);
    EXPECT_GT(bent[1].across.y, 0.05f) << "rises from the left";
    EXPECT_NEAR(bent[1].across.y, -bent[5].across.y, 0.01f);
    app.Step(0.1);
    EXPECT_NEAR(Letters(*shown)[3].origin.y, bent[3].origin.y, 0.01f) << "bent again, not further";
}

// Heights above the resting place after some time, one for each letter or word.
TEST_F(TextEffectsTest, LettersAndWordsWaveOneAfterTheOther) {
    const auto heights = [&](const std::string& options) {
        Object* shown = Show("TextAnimator " + options + "\n  textToAnimate: text \"ab cd\" style=body\n");
        app.Step(0.25);
        std::vector<float> found;
        const float rest = Show("text \"ab cd\" style=body\n")->Get<Text>()->Layout().items[0].origin.y;
        for (const TextItem& item : Letters(*shown)) {
            if (item.visible) found.push_back(std::round(item.origin.y - rest));
        }
        return found;
    };
    const std::string slope = " yAnimationCurve=0:0:60,1:60:60 effectStrength=1";  // rises by 60 a second
    // The loop begins anew with the first step, so only the place in the text counts.
    EXPECT_EQ(heights("animateOnStart effectMode=LetterWave" + slope), (std::vector<float>{0, 10, 30, 40}));
    EXPECT_EQ(heights("animateOnStart effectMode=LetterWave effectDirection=Right" + slope),
              (std::vector<float>{50, 40, 20, 10}));
    EXPECT_EQ(heights("animateOnStart" + slope), (std::vector<float>{0, 0, 20, 20}));
    EXPECT_EQ(heights(slope.substr(1)), (std::vector<float>(4)));
    EXPECT_EQ(heights("animateOnStart"), (std::vector<float>(4))) << "without a curve nothing starts";
}

}  // namespace
