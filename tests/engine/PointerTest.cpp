#include "engine/ui/Pointer.h"

#include <gtest/gtest.h>

#include <sstream>

#include "engine/device/Time.h"
#include "engine/scene/Scene.h"
#include "engine/template/Fields.h"
#include "engine/ui/Aim.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"

namespace {

std::string heard;  // "item.down item.up ..."

class Note : public Component {
    UI_COMPONENT(Note, Component)
protected:
    void Write(const std::string& what) { heard += (heard.empty() ? "" : " ") + object->name + "." + what; }
};
UI_TEMPLATE(Note)

class Pressed : public Note, public PointerHandler {
    UI_COMPONENT(Pressed, Note)
public:
    void OnPointerDown(PointerEvent&) override { Write("down"); }
    void OnPointerUp(PointerEvent&) override { Write("up"); }
    void OnPointerClick(PointerEvent& event) override { Write(event.dragging ? "clickAfterDrag" : "click"); }
};
UI_TEMPLATE(Pressed)

class Dragged : public Note, public DragHandler {
    UI_COMPONENT(Dragged, Note)
public:
    bool carried = true, refuses = false;
    void OnPotentialDrag(PointerEvent&) override { Write("potential"); }
    void OnDragStart(PointerEvent& event) override {
        Write("start");
        if (refuses) event.dragged = {};
    }
    void OnDrag(PointerEvent&) override { Write("drag"); }
    void OnDragEnd(PointerEvent&) override { Write("end"); }
    bool IsCarried() const override { return carried; }
};
UI_TEMPLATE(Dragged, carried, refuses)

class Target : public Note, public HoverHandler, public DropHandler {
    UI_COMPONENT(Target, Note)
public:
    void OnPointerEnter(PointerEvent& event) override { Write(event.dragging ? "enterWithObject" : "enter"); }
    void OnPointerExit(PointerEvent&) override { Write("exit"); }
    void OnDrop(PointerEvent& event) override { Write("drop:" + event.dragged->name); }
};
UI_TEMPLATE(Target)

// Side by side, each 100 wide and high: a cell with an item in it, an empty cell, a list with a button in it, a page
// that reacts to both presses and drags, a locked item.
class PointerTest : public testing::Test {
protected:
    PointerTest() {
        heard.clear();
        Add<Target>("cell", 0);
        Add<Pressed>("item", 0)->object->Add<Dragged>();
        scene.Root().Find("item")->SetParent(*scene.Root().Find("cell"));
        Add<Target>("free", 100);
        Add<Dragged>("list", 200)->carried = false;
        Add<Pressed>("button", 200);
        Object* label = Add<Note>("label", 0)->object;
        label->SetParent(*scene.Root().Find("button"));
        scene.Root().Find("button")->SetParent(*scene.Root().Find("list"), KeepPlace::World);
        Add<Pressed>("page", 300)->object->Add<Dragged>()->carried = false;
        Add<Pressed>("locked", 400)->object->Add<Dragged>()->refuses = true;
    }
    template <class C>
    C* Add(const char* name, float x) {
        Object* object = scene.Root().AddChild(std::make_unique<Object>(name));
        Placement place;
        place.anchorMin = place.anchorMax = place.pivot = {0, 0};
        place.position = {x, 0};
        object->SetSize(100, 100);
        object->SetPlacement(place);
        return object->Add<C>();
    }
    // "down 50 move 150 up": x positions, 50 above the lower edge.
    void Play(const std::string& script) {
        std::istringstream words(script);
        float x = 0;
        for (std::string step; words >> step;) {
            if (step != "up") words >> x;
            if (step == "down") pointer.Down(1, {x, 50});
            if (step == "move") pointer.Move(1, {x, 50});
            if (step == "up") pointer.Up(1, {x, 50});
        }
    }

    void Wait(double seconds) {
        for (double end = Time::Seconds() + seconds; Time::Seconds() < end;) {
            Time::Advance(0.055);  // Aim looks every 0.05 seconds; a little more, so that rounding skips no look
            Aim::Look(scene.Root());
        }
    }

    Scene scene;
    PointerInput pointer{scene};
};

TEST_F(PointerTest, EventsComeInTheStatedOrder) {
    struct Case {
        const char *script, *expected;
    };
    const Case cases[] = {
        {"down 50 up", "cell.enter item.down item.potential item.up item.click cell.exit"},
        {"down 50 move 60 up", "cell.enter item.down item.potential item.up item.click cell.exit"},
        // The drop reaches its target before the dragged object hears of the end.
        {"down 50 move 150 up",
         "cell.enter item.down item.potential item.start item.drag cell.exit free.enterWithObject "
         "item.up free.drop:item item.end free.exit"},
        {"down 50 move 80 up",  // the dragged item hides no target: its own cell gets it back
         "cell.enter item.down item.potential item.start item.drag item.up cell.drop:item item.end cell.exit"},
        {"down 50 move 900 up", "cell.enter item.down item.potential item.start item.drag cell.exit item.up item.end"},
        {"down 250 up", "button.down list.potential button.up button.click"},
        {"down 250 move 280 up", "button.down list.potential list.start button.up list.drag list.end"},
        {"down 350 move 380 up", "page.down page.potential page.start page.drag page.up page.clickAfterDrag page.end"},
        {"down 450 move 480 move 490 up", "locked.down locked.potential locked.start locked.up locked.click"},
        {"down 900 move 50 up", "cell.enter cell.exit"},
    };
    for (const auto& [script, expected] : cases) {
        heard.clear();
        Play(script);
        EXPECT_EQ(heard, expected) << script;
    }
}

TEST_F(PointerTest, EachFingerDragsItsOwnAndACancelledOneDropsNothing) {
    pointer.Down(1, {50, 50});
    pointer.Down(2, {350, 50});
    pointer.Move(1, {150, 50});
    heard.clear();
    pointer.Move(2, {390, 50});
    EXPECT_EQ(heard, "page.start page.drag");
    heard.clear();
    pointer.Cancel();
    EXPECT_EQ(heard, "item.up item.end free.exit page.up page.end");
    pointer.Up(1, {150, 50});
    EXPECT_EQ(heard, "item.up item.end free.exit page.up page.end");
}

TEST_F(PointerTest, TheThresholdFollowsTheScreen) {
    EXPECT_EQ(pointer.DragThreshold(), 22);
    scene.SetScreen({1000, 1920});
    EXPECT_EQ(pointer.DragThreshold(), 20);  // 20.37 cut off
}

// ---- What a press is meant for

TEST_F(PointerTest, WhatComesUpByItselfIsPressedOnceItCanHaveBeenSeen) {
    int closed = 0, paid = 0;
    Wait(1);
    Add<CustomButton>("offer", 600)->SetAction(Unowned([&] { ++paid; }));
    for (const int expected : {0, 1}) {
        Wait(0.25);
        Play("down 650 up");
        EXPECT_EQ(paid, expected);
    }
    CustomButton* const close = Add<CustomButton>("close", 700);
    close->SetAction(Unowned([&] { ++closed; }));
    Wait(0.4);
    Play("down 750 up");
    EXPECT_EQ(closed, 1);
    for (const float x : {750, 800, 850, 900}) {
        close->object->SetPosition({x, 0});
        Wait(0.1);
    }
    Play("down 950 up");
    EXPECT_EQ(closed, 2) << "it was on its way with its page, to where there was nothing";
    Group* const fading = close->object->Add<Group>();
    fading->alpha = 0;
    Wait(0.6);
    fading->alpha = 0.1f;
    Play("down 950 up");
    EXPECT_EQ(closed, 2) << "it has only begun to fade in";
    Wait(0.4);
    Play("down 950 up");
    EXPECT_EQ(closed, 3);
}

// Somebody taps one place again and again, and a price comes up there.
class PriceTest : public PointerTest {
protected:
    struct Habit {
        const char* what;
        double pause;               // seconds after each tap
        std::vector<float> thumbs;  // the places they tap, in turn
        float width;                // of what lies there
        bool isOnButton;
    };
    static inline const std::vector<Habit> kHabits = {
        {"a button, quickly", 0.15, {350}, 100, true},
        {"a button, slowly", 0.45, {350}, 100, true},
        {"a wide button with both thumbs, quickly", 0.15, {350, 750}, 600, true},
        {"a wide button with both thumbs, slowly", 0.45, {350, 750}, 600, true},
        {"beside all buttons, quickly", 0.15, {350}, 100, false},
        {"beside all buttons, slowly", 0.45, {350}, 100, false},
    };

    PriceTest() {
        Aim::SetPriced([](const Object& pressed) { return pressed.name == "price"; });
    }
    ~PriceTest() override { Aim::SetPriced({}); }

    Object* AddButton(const char* name, float width) {
        CustomButton* const button = Add<CustomButton>(name, 300);
        button->object->SetSize(width, 100);
        return button->object;
    }
    Object* AddPrice(float width = 100) {
        Object* const price = AddButton("price", width);
        price->Get<CustomButton>()->SetAction(Unowned([this] { ++paid; }));
        return price;
    }

    // These return how often the player has paid.
    int TapOnce() {
        paid = 0;
        Play("down 350 up");
        Wait(0.05);
        return paid;
    }
    int TapFor(double seconds, double pause, const std::vector<float>& thumbs = {350}) {
        paid = 0;
        const double end = Time::Seconds() + seconds;
        for (size_t tap = 0; Time::Seconds() < end; ++tap) {
            Play("down " + std::to_string(thumbs[tap % thumbs.size()]) + " up");
            Wait(pause);
        }
        return paid;
    }
    int TapFor(double seconds, const Habit& habit) { return TapFor(seconds, habit.pause, habit.thumbs); }

    int paid = 0;
};

TEST_F(PriceTest, WhoNeverLooksUpDoesNotPayForWhatComesUp) {
    for (const Habit& habit : kHabits) {
        SCOPED_TRACE(habit.what);
        Object* const spin = AddButton("spin", habit.width);
        spin->SetActive(habit.isOnButton);
        Wait(1);
        TapFor(2, habit);

        spin->SetActive(false);
        Object* const price = AddPrice(habit.width);
        EXPECT_EQ(TapFor(9, habit), 0);

        Wait(0.9);
        EXPECT_EQ(TapOnce(), 1) << "who has paused has looked up";
        price->Destroy();
    }
}

TEST_F(PriceTest, WhoNeverLooksUpDoesNotPayForWhatComesBack) {
    for (const Habit& habit : kHabits) {
        SCOPED_TRACE(habit.what);
        Object* const spin = AddButton("spin", habit.width);
        spin->SetActive(false);
        Object* const price = AddPrice(habit.width);
        Wait(1);
        TapOnce();

        price->SetActive(false);
        spin->SetActive(habit.isOnButton);
        TapFor(2, habit);

        spin->SetActive(false);
        price->SetActive(true);
        EXPECT_EQ(TapFor(9, habit), 0);
        price->Destroy();
    }
}

TEST_F(PriceTest, WhoNeverLooksUpDoesNotPayForWhatSlidesThere) {
    for (const Habit& habit : kHabits) {
        SCOPED_TRACE(habit.what);
        Object* const price = AddPrice(habit.width);
        price->SetPosition({2000, 0});
        Wait(1);
        TapFor(2, habit);

        for (float x = 2000; x >= 300; x -= 100) {
            price->SetPosition({x, 0});
            TapFor(0.01, 0.06, habit.thumbs);
        }
        EXPECT_EQ(TapFor(9, habit), 0);
        price->Destroy();
    }
}

TEST_F(PriceTest, WhoTapsTooEarlyAndGoesOnPays) {
    for (const double pause : {0.15, 0.45}) {
        for (const bool beginsBesideIt : {false, true}) {
            Wait(1);
            Object* const price = AddPrice();
            Wait(0.1);
            if (beginsBesideIt) {
                Play("down 550 up");
                Wait(pause);
            }
            EXPECT_GE(TapFor(1, pause), 1);
            price->Destroy();
        }
    }
}

TEST_F(PriceTest, AFewHastyTapsPayOnceAndMoreOfThemPayAgain) {
    for (const double pause : {0.15, 0.45}) {
        Wait(1);
        Object* const price = AddPrice();
        Wait(1);
        EXPECT_EQ(TapFor(0.8, pause), 1);
        EXPECT_GE(TapFor(4, pause), 3);
        price->Destroy();
    }
}

TEST_F(PointerTest, AButtonTakesNoSecondOfTwoQuickTapsUnlessItIsMadeForThem) {
    int switched = 0, spun = 0;
    Add<CustomButton>("switch", 600)->SetAction(Unowned([&] { ++switched; }));
    CustomButton* const spin = Add<CustomButton>("spin", 700);
    spin->SetAction(Unowned([&] { ++spun; }));
    spin->object->Add<QuickTaps>();
    for (int i = 0; i < 2; ++i) {
        Play("down 650 up down 650 up down 750 up down 750 up");
        Wait(0.3);
    }
    EXPECT_EQ(switched, 2);
    EXPECT_EQ(spun, 4);
    for (int i = 0; i < 9; ++i) {
        Wait(0.2);
        Play("down 650 up");
    }
    EXPECT_GE(switched, 2 + 3) << "who goes on is answered";
    Wait(1);
    switched = spun = 0;
    for (const float x : {650.f, 750.f}) {
        for (const int finger : {1, 2}) pointer.Down(finger, {x, 50});
        for (const int finger : {1, 2}) pointer.Up(finger, {x, 50});
    }
    EXPECT_EQ(switched, 1) << "two fingers on it press it once";
    EXPECT_EQ(spun, 2);
}

// Rows of a hundred stand side by side. The finger is on its way to the second when the first one goes.
TEST_F(PointerTest, APressIsForTheButtonThatLayThereWhenTheFingerSetOut) {
    std::vector<std::string> paid;
    std::vector<Object*> rows;
    for (const char* name : {"first", "second", "third"}) {
        CustomButton* row = Add<CustomButton>(name, 600 + 100 * static_cast<float>(rows.size()));
        row->SetAction(Unowned([&paid, name] { paid.push_back(name); }));
        rows.push_back(row->object);
    }
    Wait(1);
    rows[0]->Destroy();
    rows[1]->SetPosition({600, 0});
    rows[2]->SetPosition({700, 0});
    for (int i = 0; i < 3; ++i) {
        Wait(0.1);
        Play("down 750 up");
    }
    EXPECT_EQ(paid, std::vector<std::string>());
    Wait(0.2);
    Play("down 750 up");
    EXPECT_EQ(paid, std::vector<std::string>{"third"});
    rows[2]->SetPosition({900, 0});  // a place where no button lay
    Wait(0.4);
    Play("down 950 up");
    EXPECT_EQ(paid.size(), 2);
}

TEST_F(PointerTest, ARowThatShowsSomethingElseWhenTheFingerIsLiftedIsNotPressed) {
    int paid = 0;
    CustomButton* const row = Add<CustomButton>("row", 600);
    row->SetAction(Unowned([&] { ++paid; }));
    Text* const name = row->object->Add<Text>();
    name->SetText("Guest1007 1m 5s");
    for (const char* next : {"Guest1007 1m 4s", "Guest1008 1m 4s"}) {
        Wait(1);
        Play("down 650");
        name->SetText(next);
        pointer.Up(1, {650, 50});
        EXPECT_EQ(paid, 1) << next;
    }
}

TEST_F(PointerTest, SwitchedOffAndDestroyedHandlersHearNothing) {
    scene.Root().Find("button")->Get<Pressed>()->SetEnabled(false);
    Play("down 250");
    EXPECT_EQ(heard, "list.potential");
    scene.Root().Find("list")->Destroy();
    Play("move 290 up");
    scene.EndFrame();
    EXPECT_EQ(heard, "list.potential");
}

// However an element is hidden: its press and its drag end once, and nothing is clicked or dropped.
TEST_F(PointerTest, WhatIsHiddenFirstHearsTheEndOfItsPressAndDrag) {
    Object* const cell = scene.Root().Find("cell");
    Object* const item = scene.Root().Find("item");
    cell->Add<Group>();
    struct Case {
        const char* how;
        std::function<void()> hide, show;
    };
    const Case cases[] = {
        {"itself", [&] { item->SetActive(false); }, [&] { item->SetActive(true); }},
        {"its parent", [&] { cell->SetActive(false); }, [&] { cell->SetActive(true); }},
        {"its page", [&] { cell->Get<Group>()->SetVisible(false); }, [&] { cell->Get<Group>()->SetVisible(true); }},
        {"destroyed", [&] { cell->Destroy(); }, [] {}},
    };
    for (const auto& [how, hide, show] : cases) {
        Play("down 50 move 150");
        heard.clear();
        hide();
        EXPECT_EQ(heard, "item.up item.end") << how;
        show();
        Play("move 50 move 150 up");
        EXPECT_EQ(heard.find("item.", 5), heard.find("item.end")) << how << ": " << heard;
    }
    heard.clear();
    Play("down 250");
    scene.Root().Find("button")->SetActive(false);  // the list around it can still be dragged
    Play("move 280 up");
    EXPECT_EQ(heard, "button.down list.potential button.up list.start list.drag list.end");
}

// ---- Buttons

TEST_F(PointerTest, ButtonsReportTheirStatesAndADisabledOneItsClicks) {
    CustomButton* button = Add<CustomButton>("useButton", 600);
    button->object->Add<QuickTaps>();
    std::vector<ButtonSelectionState> states;
    int clicks = 0, disabledClicks = 0;
    button->onStateChanged.Add(Unowned([&](ButtonSelectionState state) { states.push_back(state); }));
    button->onDisabledClick.Add(Unowned([&] { ++disabledClicks; }));
    button->onClick.Add(Unowned([] { ADD_FAILURE() << "replaced"; }));
    button->SetAction(Unowned([&] { ++clicks; }));
    using enum ButtonSelectionState;
    const auto taken = [&] { return std::exchange(states, {}); };

    Play("down 650 move 655");
    EXPECT_EQ(taken(), (std::vector{Highlighted, Pressed}));
    Play("move 750");  // off the button; then back onto it, and up
    EXPECT_EQ(taken(), std::vector{Normal});
    Play("move 650 up");
    EXPECT_EQ(taken(), (std::vector{Pressed, Highlighted, Normal}));
    EXPECT_EQ(clicks, 1);

    pointer.Down(2, {650, 50});
    Play("down 650 up");
    EXPECT_EQ(button->State(), ButtonState::Pressed) << "by the other finger";
    pointer.Up(2, {650, 50});
    EXPECT_EQ(clicks, 3);
    taken();

    Group* group = scene.Root().Add<Group>();
    group->SetInteractable(false);
    group->SetInteractable(true);
    EXPECT_EQ(taken(), (std::vector{Disabled, Normal}));
    group->SetInteractable(false);
    group->SetEnabled(false);
    EXPECT_EQ(taken(), (std::vector{Disabled, Normal})) << "a group that is off does nothing";

    button->SetInteractable(false);
    Play("down 650 up");
    EXPECT_EQ(taken(), (std::vector{Disabled, DisabledPressed, Disabled}));
    EXPECT_EQ(clicks, 3);
    EXPECT_EQ(disabledClicks, 1);
}

TEST_F(PointerTest, APressedButtonGivesWayAndComesBackToItsOwnScale) {
    CustomButton* button = Add<CustomButton>("useButton", 600);
    button->object->Add<QuickTaps>();
    button->object->SetScale({-0.7f, 0.7f});
    const auto frames = [&](int count) {
        for (; count > 0; --count) {
            scene.BeginFrame(1.0 / 60);
            scene.Step(1.0 / 60);
            scene.EndFrame();
        }
    };
    for (const char* end : {"up", "hidden"}) {
        pointer.Down(1, {560, 40});  // mirrored, it lies on the left
        frames(10);
        EXPECT_NEAR(button->object->ToWorld().a, -0.7f * 0.94f, 0.001f) << end;
        EXPECT_NEAR(Instantiate(*button->object, &scene.Root())->ToWorld().a, -0.7f, 0.001f) << "nobody holds the copy";
        scene.Root().Children().back()->Destroy();
        if (std::string(end) == "hidden") button->object->SetActive(false);
        pointer.Up(1, {560, 40});
        frames(10);
        EXPECT_EQ(button->object->ToWorld().a, -0.7f) << end;
    }
}

}  // namespace
