#include <gtest/gtest.h>

#include "engine/scene/Scene.h"
#include "engine/template/Templates.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"

namespace {

class ControlTest : public testing::Test {
protected:
    template <class C>
    C* Show(const std::string& text, Object* parent = nullptr) {
        std::vector<std::string> mistakes;
        const auto built = Templates::Build("test", text, mistakes);
        EXPECT_EQ(mistakes, std::vector<std::string>());
        return Instantiate(*built, parent ? parent : &scene.Root())->template GetInChildren<C>(true);
    }
    void Frame() {
        scene.BeginFrame(1.0 / 60);
        scene.Step(1.0 / 60);
        scene.EndFrame();
    }
    void Tap(Vec2 point) {
        pointer.Down(1, point);
        pointer.Up(1, point);
        Frame();
    }

    Scene scene;
    PointerInput pointer{scene};
};

TEST_F(ControlTest, AToggleTellsOnlyOfRealChanges) {
    auto* toggle = Show<Toggle>("Toggle on 100x50 at=bottomleft\n  knob: box at=left 40x40\n");
    std::vector<bool> changes;
    toggle->onChanged.Add(Unowned([&](bool on) { changes.push_back(on); }));
    const Object& knob = *toggle->object->Children()[0];
    EXPECT_EQ(knob.WorldRect().max.x, 100);
    Tap({50, 25});
    for (int i = 0; i < 20; ++i) Frame();
    EXPECT_EQ(knob.WorldRect().min.x, 0);
    toggle->SetOnSilently(true);
    toggle->SetOn(true);
    toggle->SetInteractable(false);
    Tap({50, 25});
    EXPECT_EQ(changes, std::vector{false});
    EXPECT_TRUE(toggle->IsOn());
}

constexpr const char* kSlider =
    "DragSlider 200x50 at=bottomleft minValue=10 maxValue=20 value=12\n  fillArea: box\n  handle: box at=0,0.5 20x20\n";

TEST_F(ControlTest, ASliderFollowsTheFingerWithinItsRange) {
    auto* slider = Show<DragSlider>(kSlider);
    std::vector<float> changes;
    slider->onChanged.Add(Unowned([&](float value) { changes.push_back(value); }));
    EXPECT_FLOAT_EQ(slider->FillArea().Size().x, 40);
    Tap({150, 25});
    EXPECT_FLOAT_EQ(slider->Value(), 17.5f);
    pointer.Down(1, {150, 25});
    pointer.Move(1, {100, 25});
    pointer.Move(1, {-80, 25});
    pointer.Up(1, {-80, 25});
    EXPECT_EQ(changes, (std::vector<float>{17.5f, 15, 10}));
    slider->SetRange(12, 20);
    EXPECT_EQ(slider->Value(), 12);
    slider->SetInteractable(false);
    Tap({150, 25});
    EXPECT_EQ(slider->Value(), 12);
}

class Doubled : public Slider {  // a derived class may change what setting a value does
    UI_COMPONENT(Doubled, Slider)
public:
    void Set(float newValue, bool notify) override { Slider::Set(newValue * 2, notify); }
};
UI_TEMPLATE(Doubled)

TEST_F(ControlTest, WholeNumbersAndAnOwnSetter) {
    auto* slider = Show<Doubled>("Doubled 200x50 at=bottomleft maxValue=9 wholeNumbers\n  fillArea: box\n");
    int changes = 0;
    slider->onChanged.Add(Unowned([&](float) { ++changes; }));
    slider->SetValue(1.3f);
    EXPECT_EQ(slider->Value(), 3);
    slider->SetValueSilently(100);
    EXPECT_EQ(slider->Value(), 9);
    EXPECT_EQ(changes, 1);
}

TEST_F(ControlTest, ASliderInAListLeavesUprightDragsToIt) {
    auto* list = Show<ScrollView>("scroll 300x300 at=bottomleft\n  column\n    box 200x900\n");
    auto* slider = Show<DragSlider>(kSlider, list->Content()->Children()[0].get());
    pointer.Down(1, {50, -570});
    EXPECT_EQ(slider->Value(), 12);
    list->SetContentPosition({0, 600});  // the slider lies at the list's lower end
    pointer.Up(1, {50, -570});
    pointer.Down(1, {100, 25});
    pointer.Move(1, {105, 60});
    pointer.Move(1, {160, 100});
    pointer.Up(1, {160, 100});
    EXPECT_EQ(slider->Value(), 12);
    EXPECT_NE(list->ContentPosition().y, 600);
}

TEST_F(ControlTest, ADropdownOpensAboveEverythingAndClosesBesideIt) {
    Theme::SetStyle({.name = "body"});
    auto* dropdown = Show<Dropdown>(
        "Dropdown 200x50 at=0,0.5 options=one,two,three longest=90\n"
        "  label: text\n"
        "  list: SubCanvas overrideSorting hidden\n"
        "    outside: CustomButton+TouchBlocker 9999x9999 at=center\n"
        "    panel: box at=bottom *x\n"
        "      scroll\n"
        "        rows: column\n"
        "  option: template\n"
        "    DropdownOption *x40\n"
        "      label: text\n");
    auto* above = Show<CustomButton>("CustomButton 1080x1920 at=center\n");  // drawn later, but not over the list
    above->onClick.Add(Unowned([] { ADD_FAILURE() << "the list lies above"; }));
    std::vector<int> changes;
    dropdown->onChanged.Add(Unowned([&](int value) { changes.push_back(value); }));
    const auto label = [&] { return dropdown->object->GetInChildren<Text>()->GetText(); };
    EXPECT_EQ(label(), "one");

    dropdown->Open();
    Tap({100, 935 - 40 - 20});  // the second row
    EXPECT_FALSE(dropdown->IsOpen());
    EXPECT_EQ(changes, std::vector{1});
    EXPECT_EQ(label(), "two");

    dropdown->Open();
    std::vector<DropdownOption*> rows;
    dropdown->object->CollectInChildren(rows);
    EXPECT_EQ(rows.size(), 3u) << "those of the last time are gone";
    Tap({800, 300});
    EXPECT_FALSE(dropdown->IsOpen());
    dropdown->SetValueSilently(7);
    EXPECT_EQ(label(), "three");
    EXPECT_EQ(changes, std::vector{1});

    dropdown->object->SetPosition({0, -900});  // at the lower end of the screen it opens upwards
    dropdown->Open();
    const Object* panel = dropdown->object->Find("panel");
    EXPECT_GE(panel->WorldRect().min.y, dropdown->object->WorldRect().max.y);
    EXPECT_EQ(panel->Size().y, 90) << "longer lists scroll";
}

}  // namespace
