// Bars and spinners: what they count, and in which steps.
#include <climits>
#include <cmath>

#include "tests/ui/WidgetRun.h"
#include "ui/widgets/controls/Spinners.h"
#include "ui/widgets/displays/ImageFillSlider.h"
#include "ui/widgets/displays/SliderController.h"

namespace {

class CountingTest : public WidgetRun {
protected:
    std::string TextOf(const Component& component) { return component.object->GetInChildren<Text>()->GetText(); }
    SliderController* ShowBar(const std::string& options = "") {
        return Show<SliderController>(
            "progressBar at=center 600x60 countUpUnitsPerSecond=8 countDownUnitsPerSecond=8 " + options + "\n");
    }
};

TEST_F(CountingTest, ABarCountsToTheLatestValue) {
    SliderController* bar = ShowBar();
    bar->Init(4, 20);
    EXPECT_EQ(TextOf(*bar), "4/20");
    std::string heard;
    const auto note = [&heard](const char* what) { return Action::Unowned([&heard, what] { heard += what; }); };
    bar->onValueIncreased.Add(
        Unowned([&](int from, int to) { heard += std::to_string(from) + ">" + std::to_string(to) + " "; }));
    bar->Set(6, {.onComplete = note("first")});
    bar->Add(4, {.onComplete = note("second")});
    Steps(3);
    EXPECT_TRUE(bar->AnimationInProgress());
    EXPECT_NE(TextOf(*bar), "4/20");
    Steps(8);
    EXPECT_FALSE(bar->AnimationInProgress());
    EXPECT_EQ(TextOf(*bar), "10/20");
    EXPECT_EQ(bar->DisplayedSliderValue(), 10);
    EXPECT_EQ(heard, "4>6 6>10 first");
    bar->Set(2, {.onComplete = Unowned([&] { bar->Set(3); })});
    Steps(12);
    EXPECT_EQ(TextOf(*bar), "3/20") << "the completion may set the next value";
}

TEST_F(CountingTest, ABarHiddenWhileItCountsReportsTheNextEnd) {
    SliderController* bar = ShowBar();
    bar->Init(4, 20);
    bar->Set(20);
    Steps(2);
    bar->object->SetActive(false);
    int ends = 0;
    bar->Set(10, {.onComplete = Unowned([&] { ++ends; })});
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(bar->AnimationInProgress());
}

TEST_F(CountingTest, ABarThatFillsSeveralTimes) {
    SliderController* bar = ShowBar("textWrapMode=Wrapped sliderWrapMode=Wrapped includeMaxInValueFormat=no");
    bar->Init(8, 10);
    bar->Set(23);
    std::string numbers;
    for (int i = 0; i < 20; ++i) {
        Steps(1);
        if (const std::string number = TextOf(*bar) + " "; !numbers.ends_with(number)) numbers += number;
        EXPECT_EQ(std::to_string(std::lround(bar->DisplayedSliderValue())), TextOf(*bar));
    }
    EXPECT_EQ(numbers, "9 10 1 2 3 4 5 6 7 8 9 10 1 2 3 ");
}

TEST_F(CountingTest, ABarOfMillionsCountsEachOne) {
    SliderController* bar = ShowBar();
    bar->Init(123'456'787, INT_MAX);
    EXPECT_EQ(TextOf(*bar), "123,456,787/2,147,483,647");
    bar->Set(123'456'789);
    Steps(4);
    EXPECT_FALSE(bar->AnimationInProgress());
    EXPECT_EQ(TextOf(*bar), "123,456,789/2,147,483,647");
}

TEST_F(CountingTest, ValuesBeyondTheEnds) {
    const struct {
        const char* options;
        int value;
        const char* text;
        float bar;
    } cases[] = {
        {"", 25, "25/20", 20},
        {"textWrapMode=Clamped", 25, "20/20", 20},
        {"textWrapMode=Wrapped sliderWrapMode=Wrapped", 25, "5/20", 5},
        {"textWrapMode=Wrapped sliderWrapMode=Wrapped", 40, "20/20", 20},
        {"textWrapMode=Wrapped sliderWrapMode=Wrapped", 0, "0/20", 0},
        {"", -3, "0/20", 0},
    };
    for (const auto& one : cases) {
        SliderController* bar = ShowBar(one.options);
        bar->Init(one.value, 20);
        EXPECT_EQ(TextOf(*bar), one.text) << one.options;
        EXPECT_EQ(bar->DisplayedSliderValue(), one.bar) << one.options;
    }
    SliderController* full = ShowBar("textWrapMode=Clamped");
    full->Init(19, 20);
    full->DisplayTextWhenFull("Full!");
    EXPECT_EQ(TextOf(*full), "19/20");
    full->object->SetActive(false);
    bool done = false;
    full->Set(20, {.onComplete = Unowned([&] { done = true; })});
    EXPECT_TRUE(done) << "a hidden one does not count";
    full->object->SetActive(true);
    EXPECT_EQ(TextOf(*full), "Full!");
}

TEST_F(CountingTest, ARingFillsBetweenItsEnds) {
    auto* ring = Show<ImageFillSlider>(
        "ImageFillSlider at=center 100x100 m_MaxValue=10 minFillValue=.1 maxFillValue=.9 unitsPerSecond=2\n"
        "  fillImage: image sprite=coin\n");
    int completions = 0;
    std::string steps;
    ring->onValueIncreased.Add(Unowned([&](float from, float to) {
        steps += std::to_string(std::lround(from)) + std::to_string(std::lround(to)) + " ";
    }));
    ring->Set(2, {.incremental = true, .onAnimationComplete = Unowned([&] { ++completions; })});
    ring->Set(3, {.onAnimationComplete = Unowned([&] { ++completions; })});
    Steps(16);
    EXPECT_EQ(steps, "01 12 23 ");
    EXPECT_EQ(completions, 1);
    ring->Set(8, {.onAnimationComplete = Unowned([&] { ++completions; })});
    Steps(1);
    ring->SetSliderValue(5);
    Steps(16);
    EXPECT_EQ(completions, 1) << "its animation was stopped";
    EXPECT_EQ(ring->SliderValue(), 5);
}

TEST_F(CountingTest, AStretchedPictureLightsAStarWhenItIsFull) {
    auto* bar = Show<SpriteSlider>(
        "SpriteSlider at=center 100x20 m_MaxValue=10 smoothingTime=.2\n  sliderFill: image sprite=white\n"
        "  fullSliderGraphics: image sprite=star 20x20\n");
    const Object& star = *bar->object->Children().back();
    EXPECT_FALSE(star.IsActive());
    bar->SetValue(12);
    Steps(1);
    EXPECT_FALSE(star.IsActive());
    Steps(20);
    EXPECT_TRUE(star.IsActive());
}

struct SpinnerTest : CountingTest {
    const Object& Reduce(const IntSpinner& spinner) { return *spinner.object->Find("reduceValueButton"); }
    const Object& Increase(const IntSpinner& spinner) { return *spinner.object->Find("increaseValueButton"); }
    void Hold(const Object& button, int steps) {
        Press(button);
        Steps(steps);
        Release(button);
    }
};

TEST_F(SpinnerTest, TapsGoByTheIncrementAndHeldButtonsByOne) {
    auto* spinner = Show<IntSpinner>("IntSpinner+spinner at=center 400x100 m_Value=3 increment=5 m_MaxValue=10\n");
    std::vector<int> heard;
    spinner->onValueChanged.Add(Unowned([&](int value) { heard.push_back(value); }));
    EXPECT_EQ(TextOf(*spinner), "3");
    Tap(Increase(*spinner));
    Tap(Increase(*spinner));  // 13 is beyond the end
    EXPECT_EQ(heard, std::vector{8});
    Hold(Increase(*spinner), 4);
    EXPECT_EQ(heard, std::vector{8}) << "half a second is a tap";
    Hold(Increase(*spinner), 16);
    EXPECT_EQ(heard, (std::vector{8, 9, 10}));
    spinner->DisableEditing();
    Tap(Reduce(*spinner));
    EXPECT_EQ(spinner->Value(), 10);
    spinner->EnableEditing();
    Tap(Reduce(*spinner));
    EXPECT_EQ(TextOf(*spinner), "5");
    spinner->SetMinValue(20);  // one end after the other
    spinner->SetMaxValue(30);
    EXPECT_EQ(spinner->Value(), 20);
}

TEST_F(SpinnerTest, TextsGoRound) {
    auto* spinner = Show<TextSpinner>("TextSpinner+spinner at=center 400x100 loop\n");
    spinner->SetStringValues({"Jan", "Feb", "Mar"});
    EXPECT_EQ(TextOf(*spinner), "Jan");
    Tap(Reduce(*spinner));
    EXPECT_EQ(TextOf(*spinner), "Mar");
    Hold(Increase(*spinner), 16);
    EXPECT_EQ(TextOf(*spinner), "Jan") << "one step, however long it is held";
    spinner->SetStringValues({});
    EXPECT_EQ(TextOf(*spinner), "");
}

}  // namespace
