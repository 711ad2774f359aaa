// Whoever waits for the end of a movement hears of it once, also when its screen is hidden meanwhile.
#include "app/Pools.h"
#include "schema/currency_types.h"
#include "tests/ui/WidgetRun.h"
#include "ui/currency/ParticleCurrencyAnimator.h"
#include "ui/effects/Faders.h"
#include "ui/effects/Rotators.h"
#include "ui/effects/SpecialIcon.h"
#include "ui/effects/TransformAnimationPlayer.h"
#include "ui/effects/UIPositionAnimator.h"
#include "ui/widgets/displays/ImageFillSlider.h"
#include "ui/widgets/displays/SliderController.h"
#include "ui/widgets/layout/PageScrollHandler.h"
#include "ui/widgets/lists/ListItemAnimator.h"

namespace {

class CompletionTest : public WidgetRun {
protected:
    int calls = 0;
    Action Count() {
        return Unowned([this] { ++calls; });
    }
    template <class C>
    static C& In(Object& screen) {
        return *screen.GetInChildren<C>(true);
    }
};

TEST_F(CompletionTest, ComesAlsoWhenItsScreenIsHidden) {
    const struct {
        const char *what, *element;
        std::function<void(Object&, Action)> begin;
    } cases[] = {
        {"a flight", "UIPositionAnimator at=center 10x10",
         [](auto& screen, Action done) {
             In<UIPositionAnimator>(screen).AnimatePosition({9, 9}, 1, done);
         }},
        {"a growth", "UIPositionAnimator at=center 10x10",
         [](auto& screen, Action done) { In<UIPositionAnimator>(screen).AnimateSize(screen, 1, done); }},
        {"a fade", "GUIFader 10x10",
         [](auto& screen, Action done) { In<GUIFader>(screen).SetVisible(false, done, 1); }},
        {"lamps", "LightSequenceAnimator\n    lights: box alpha=0",
         [](auto& screen, Action done) { In<LightSequenceAnimator>(screen).FlashOnOff(2, done); }},
        {"a trail",
         "StarTrail\n    trailRoot: box\n    animationPlayer: TransformAnimationPlayer\n      animations: clips\n"
         "        clip Fly x=0:0,1:9",
         [](auto& screen, Action done) { In<StarTrail>(screen).Animate(done); }},
        {"an icon",
         "SpecialIconAnimator\n    iconAppearingPositionAnimator: UIPositionAnimator 9x9\n      iconParent: box",
         [](auto& screen, Action done) {
             std::vector<std::string> mistakes;
             const auto icon = Templates::Build("icon", "SpecialIconUI", mistakes);
             In<SpecialIconAnimator>(screen).ShowAnimatedIconForTime(*icon, 1, {}, done);
         }},
        {"a bar", "progressBar 600x60 countUpUnitsPerSecond=1",
         [](auto& screen, Action done) { In<SliderController>(screen).Set(9, {.onComplete = done}); }},
        {"a ring", "ImageFillSlider m_MaxValue=9\n    fillImage: image sprite=white",
         [](auto& screen, Action done) { In<ImageFillSlider>(screen).Set(9, {.onAnimationComplete = done}); }},
        {"a page", "PageScrollHandler 90x90\n    panelParent: row",
         [](auto& screen, Action done) {
             auto& pages = In<PageScrollHandler>(screen);
             for (int i = 0; i < 2; ++i) pages.AddPanel(*screen.AddChild("page"));
             pages.ScrollToPanel(1, done);
         }},
        {"a cloud of coins", "ParticleCurrencyAnimator",
         [this](auto& screen, Action done) {
             if (!context.prefabPool) context.prefabPool.Create();
             auto& clouds = In<ParticleCurrencyAnimator>(screen);
             clouds.InitDependencies(context);
             if (!clouds.AddCurrency(&screen, screen, CurrencyType::Standard, 3, done)) done();
         }},
        {"a row that goes", "ListItemAnimator *x100",
         [](auto& screen, Action done) { In<ListItemAnimator>(screen).Disappear(0, true, done); }},
    };
    for (const auto& one : cases) {
        for (const bool hiddenBefore : {false, true}) {
            SCOPED_TRACE(std::string(one.what) + (hiddenBefore ? " on a hidden screen" : " that is cut off"));
            Object* screen = Show<Group>("box 600x600 alpha=1\n  " + std::string(one.element) + "\n")->object;
            calls = 0;
            if (hiddenBefore) screen->SetActive(false);
            one.begin(*screen, Count());
            Steps(1);
            EXPECT_EQ(calls, hiddenBefore ? 1 : 0);
            screen->SetActive(false);
            Steps(1);
            EXPECT_EQ(calls, 1);
            screen->SetActive(true);
            Steps(40);
            EXPECT_EQ(calls, 1);
            screen->Destroy();
        }
    }
}

// Two that answer each other, such as a boat that sails to and fro, must not hang the game once nobody sees them.
TEST_F(CompletionTest, AMovementMayStartItselfAgain) {
    auto* boat = Show<UIPositionAnimator>("UIPositionAnimator at=center 10x10\n");
    std::function<void()> sail = [&] {
        ++calls;
        boat->AnimatePosition({100, 0}, 1, {boat, [&sail] { sail(); }});
    };
    sail();
    boat->object->SetActive(false);
    Steps(3);
    EXPECT_EQ(calls, 4);
}

TEST_F(CompletionTest, OnlyTheLastPageThatWasAskedForAnswers) {
    auto* pages = Show<PageScrollHandler>("PageScrollHandler 90x90\n  panelParent: row\n");
    for (int i = 0; i < 3; ++i) pages->AddPanel(*app.GetScene().Root().AddChild("page"));
    std::string there;
    pages->ScrollToPanel(1, Unowned([&] { there += "1"; }));
    Steps(1);
    pages->ScrollToPanel(2, Unowned([&] { there += "2"; }));
    Steps(12);
    EXPECT_EQ(there, "2");
    pages->ScrollToPanel(0, Unowned([&] { there += "0"; }));
    pages->ScrollToPanel(1, true);
    Steps(12);
    EXPECT_EQ(there, "20") << "a jump ends it";
}

}  // namespace
