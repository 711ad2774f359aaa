#include "ui/widgets/controls/ToggleButton.h"

#include "engine/ui/Button.h"
#include "tests/ui/WidgetRun.h"

namespace {

class ToggleButtonTest : public WidgetRun {
protected:
    // What the group and its members say: "A+" when member A is on, "A-" when it is off, or a number.
    void Begin(const std::string& options, const std::string& first = " m_IsOn") {
        group = Show<ToggleButtonGroup>("ToggleButtonGroup+row at=center 600x100 " + options +
                                        "\n  toggleButtons: tabButton title=A" + first +
                                        "\n  toggleButtons: tabButton title=B\n  toggleButtons: tabButton title=C\n");
        group->onMemberChanged.Add(Unowned([this](int member) { Say(std::to_string(member)); }));
        for (int i = 0; i < 3; ++i) {
            members[i] = group->GetToggleButtonByIndex(i);
            members[i]->onValueChanged.Add(
                Unowned([this, i](bool on) { Say(std::string(1, "ABC"[i]) + (on ? "+" : "-")); }));
        }
    }
    void Say(const std::string& what) { heard += (heard.empty() ? "" : " ") + what; }
    std::string Heard() { return std::exchange(heard, ""); }
    std::string On() const {
        std::string on;
        for (int i = 0; i < 3; ++i) {
            if (members[i]->IsOn()) on += "ABC"[i];
        }
        return on;
    }

    ToggleButtonGroup* group = nullptr;
    ToggleButton* members[3];
    std::string heard;
};

TEST_F(ToggleButtonTest, OneIsAlwaysOn) {
    Begin("");
    Tap(*members[1]->object);
    EXPECT_EQ(Heard(), "A- 1 B+");
    Tap(*members[1]->object);
    EXPECT_EQ(Heard(), "1 B+") << "it stays on and says so";
    EXPECT_EQ(On(), "B");
    members[1]->Set(true);
    EXPECT_EQ(Heard(), "");
}

TEST_F(ToggleButtonTest, NoneMayBeOn) {
    Begin("m_AllowSwitchOff");
    Tap(*members[2]->object);
    EXPECT_EQ(Heard(), "-1 A- 2 C+");
    Tap(*members[2]->object);
    EXPECT_EQ(Heard(), "-1 C-");
    EXPECT_EQ(On(), "");
    members[0]->Set(true);
    Heard();
    group->SetAllTogglesOff();
    EXPECT_EQ(Heard(), "-1 A- -1");
}

TEST_F(ToggleButtonTest, CodeCanChooseQuietly) {
    Begin("m_AllowSwitchOff");
    group->SetToggleOn(1, false);
    EXPECT_EQ(Heard(), "");
    EXPECT_EQ(On(), "B");
    group->SetToggleOn(2);
    EXPECT_EQ(Heard(), "-1 B- 2 C+");
    group->SetToggleOn(3);
    group->SetToggleOn(-1);
    EXPECT_EQ(On(), "C");
}

TEST_F(ToggleButtonTest, HiddenMembersDoNotCount) {
    Begin("");
    members[0]->SetInteractable(false);
    members[2]->SetInteractable(false);
    group->HideUninteractableToggles();
    ASSERT_EQ(group->ToggleCount(), 1);
    EXPECT_EQ(group->GetToggleButtonByIndex(0), members[1]);
    Tap(*members[1]->object);
    EXPECT_EQ(Heard(), "0 B+");
    members[0]->object->SetActive(true);  // it was on when it was hidden
    EXPECT_EQ(On(), "B");
    EXPECT_EQ(group->GetToggleButtonByIndex(0), members[0]) << "in the order in which they stand";
}

TEST_F(ToggleButtonTest, ATabShowsThePageOfItsButton) {
    auto* tabs = Show<ToggleButtonGroup>(
        "ToggleButtonGroup+column at=center 600x300\n"
        "  row *x\n    toggleButtons: tabButton title=A m_IsOn\n    toggleButtons: tabButton title=B\n"
        "  tabs: UITab+box 100x100\n  tabs: UITab+box 100x100\n");
    std::vector<UITab*> pages;
    tabs->object->CollectInChildren(pages, true);
    const auto shown = [&] { return std::pair(pages[0]->object->IsActive(), pages[1]->object->IsActive()); };
    EXPECT_EQ(shown(), std::pair(true, false));
    int changes = 0;
    pages[0]->onActivated.Add(Unowned([&] { ++changes; }));
    Tap(*tabs->GetToggleButtonByIndex(1)->object);
    EXPECT_EQ(shown(), std::pair(false, true));
    EXPECT_EQ(changes, 1);
    tabs->SetToggleOn(0);
    EXPECT_EQ(shown(), std::pair(true, false));
}

TEST_F(ToggleButtonTest, AHiddenPageOpensWhenItsButtonIsOnAlready) {
    auto* page = Show<UITab>(
        "ToggleButtonGroup+column\n  toggleButtons: tabButton title=A m_IsOn\n  tabs: UITab 90x90 hidden\n");
    EXPECT_TRUE(page->object->IsActive());
    auto* other = Show<UITab>("UITab 90x90 hidden\n");
    other->SetOpenTabButton(page->OpenTabButton());
    EXPECT_TRUE(other->object->IsActive());
}

TEST_F(ToggleButtonTest, OnlyTheLockIsSeenWhileItIsLocked) {
    auto* toggle = Show<LockableToggleButton>("lockableTab title=A at=center 300x96 m_IsOn\n");
    std::vector<bool> changes;
    toggle->onValueChanged.Add(Unowned([&](bool on) { changes.push_back(on); }));
    const auto seen = [&] {
        std::string views;
        for (const auto& view : toggle->object->Children()) views += view->IsActive() ? 'x' : '-';
        return views;  // on, off, lock
    };
    EXPECT_EQ(seen(), "x--");
    toggle->SetLocked(true);
    EXPECT_EQ(changes, std::vector{false});
    EXPECT_EQ(seen(), "--x");
    toggle->object->SetActive(false);
    toggle->object->SetActive(true);
    EXPECT_EQ(seen(), "--x");
    Tap(*toggle->object);
    toggle->SetLocked(false);
    EXPECT_EQ(seen(), "-x-");
    EXPECT_FALSE(toggle->IsOn());
}

}  // namespace
