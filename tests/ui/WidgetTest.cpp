// What the smaller widgets promise to the screens that use them.
#include "engine/core/ColorX.h"
#include "engine/ui/Button.h"
#include "tests/ui/WidgetRun.h"
#include "ui/widgets/controls/ButtonTransition.h"
#include "ui/widgets/controls/CustomDropdown.h"
#include "ui/widgets/controls/PointerEventCustomButton.h"
#include "ui/widgets/displays/MessageDisplayer.h"
#include "ui/widgets/displays/TextBubble.h"
#include "ui/widgets/displays/TimeDisplays.h"
#include "ui/widgets/guides/HighlightWindow.h"
#include "ui/widgets/guides/InteractionBlocker.h"
#include "ui/widgets/looks/GraphicChanger.h"

namespace {

using WidgetTest = WidgetRun;

TEST_F(WidgetTest, ACountdownEndsOnce) {
    auto* display = Show<EndTimeDisplay>("EndTimeDisplay 400x60\n  endTimeText: text style=body\n");
    const auto text = [&] { return display->object->GetInChildren<Text>()->GetText(); };
    int ended = 0;
    display->onTimeEnded.Add(Unowned([&] { ++ended; }));
    EXPECT_EQ(text(), "");
    display->Init(clockMs + 1500, context);
    EXPECT_EQ(text(), "Ends in 01s");
    Steps(11);
    EXPECT_EQ(ended, 0);
    Steps(5);
    EXPECT_EQ(text(), "Over");
    EXPECT_EQ(ended, 1);
    display->Init(clockMs - 5000, context);
    Steps(10);
    EXPECT_EQ(ended, 1) << "it was over before";
    display->SetEndTimeFormatText("");
    display->ResetEndTime(clockMs + 7'500'000);
    EXPECT_EQ(text(), "2h 5m");
    display->SetOn(false);
    Steps(10);
    EXPECT_EQ(text(), "");
}

TEST_F(WidgetTest, ATimeBarEmptiesUntilItsEnd) {
    auto* timer = Show<TimerSlider>("timerBar at=center 600x60\n");
    const auto* slider = timer->object->GetInChildren<SmoothedSlider>();
    timer->InitDependencies(context);
    int reached = 0;
    timer->Reset(clockMs - 1000, clockMs + 3000, Unowned([&] { ++reached; }));
    EXPECT_FLOAT_EQ(slider->SmoothedValue(), 0.75f);
    Steps(16);
    EXPECT_NEAR(slider->SmoothedValue(), 0.25f, 0.06f);
    Steps(16);
    EXPECT_NEAR(slider->SmoothedValue(), 0, 0.01f);
    EXPECT_EQ(reached, 1);
    timer->Reset(clockMs, clockMs);  // no time at all
    Steps(2);
    EXPECT_EQ(slider->SmoothedValue(), 0);
}

TEST_F(WidgetTest, AHintGoesByItselfOrAtTheSecondTap) {
    auto* bubble = Show<TextBubble>("TextBubble+bubble \"Hello\" at=center 400x\n");
    const Group& group = *bubble->object->Get<Group>();
    EXPECT_EQ(group.alpha, 0);
    EXPECT_FALSE(group.catchesTouches);
    bubble->SetTextBubbleActive(true);
    bubble->SetTextBubbleActive(true);
    Steps(19);
    EXPECT_EQ(group.alpha, 1);
    Steps(4);
    EXPECT_EQ(group.alpha, 0);
    EXPECT_FALSE(bubble->IsTextOn());
    bubble->ToggleTextBubble();
    Steps(2);
    bubble->ToggleTextBubble();  // too quick to mean it
    Steps(3);
    EXPECT_EQ(group.alpha, 1);
    bubble->ToggleTextBubble();
    Steps(3);
    EXPECT_EQ(group.alpha, 0);
    bubble->SetUseTimer(false);
    bubble->ToggleTextBubble();
    Steps(40);
    EXPECT_EQ(group.alpha, 1);
    EXPECT_TRUE(group.catchesTouches);
}

TEST_F(WidgetTest, ANoticeIsSeenAnewEachTime) {
    auto* notice = Show<MessageDisplayer>("notice\n");
    const Object& panel = *notice->object->Children()[0];
    EXPECT_FALSE(panel.IsActive());
    for (const char* message : {"One", "Two"}) {
        notice->ShowMessage(message);
        Steps(8);
        EXPECT_TRUE(panel.IsActive());
        EXPECT_EQ(panel.GetInChildren<Text>()->GetText(), message);
        EXPECT_EQ(panel.pose.alpha, 1);
    }
    Steps(16);
    EXPECT_FALSE(panel.IsActive());
}

TEST_F(WidgetTest, ADropdownOfIds) {
    auto* dropdown = Show<CustomDropdown>("iconDropdown at=0.5,0.7 500x96 defaultItemName=Standard_All\n");
    std::string chosen;
    std::vector<int> places;
    int toggled = 0;
    dropdown->InitDependencies(context);
    dropdown->onValueChanged.Add(Unowned([&](int place) { places.push_back(place); }));
    dropdown->onDropdownToggled.Add(Unowned([&](CustomDropdown&) { ++toggled; }));
    dropdown->Init({.onItemSelected = Unowned([&](const std::string& id) { chosen += id + " "; }),
                    .itemsToAdd = {"Standard_Free", "Standard_All", "Standard_Free", "Standard_Info"}});
    const auto label = [&] { return dropdown->object->Find("label")->Get<Text>()->GetText(); };
    EXPECT_EQ(label(), "All");
    Tap(*dropdown->object);
    Steps(1);
    std::vector<DropdownItem*> rows;
    dropdown->object->CollectInChildren(rows);
    ASSERT_EQ(rows.size(), 3u);
    Tap(*rows[1]->object);  // that one is shown already
    EXPECT_EQ(chosen, "Standard_All ");
    EXPECT_EQ(places, std::vector{1});
    EXPECT_EQ(toggled, 2);
    dropdown->RemoveItem("Standard_All");
    EXPECT_EQ(label(), "Free");
    dropdown->AddItem("Standard_Edit");
    EXPECT_EQ(dropdown->ItemNames(), (std::vector<std::string>{"Standard_Free", "Standard_Info", "Standard_Edit"}));
    EXPECT_EQ(label(), "Free");
    dropdown->Init({.selectedItemName = "Standard_Yes"});
    dropdown->AddItem("Standard_No");
    EXPECT_EQ(label(), "Yes") << "what is shown need not be one of the items";
}

TEST_F(WidgetTest, AButtonTakesTheLookOfItsState) {
    auto* button = Show<PointerEventCustomButton>(
        "ButtonTransitionAsset+PointerEventCustomButton+image sprite=btn_green at=center 300x130\n"
        "  label: text \"Go\" material=body\n"
        "  pressedState: ButtonTransitionStateAsset overrideSprite=btn_red scaleFactor=.5 positionOffset=0,-8\n");
    const Object& object = *button->object;
    const auto sprite = [&] { return object.Get<Image>()->GetSprite()->name; };
    std::string heard;
    button->onPointerDown.Add(Unowned([&] { heard += "down "; }));
    button->onPointerUp.Add(Unowned([&] { heard += "up "; }));
    Press(object);
    Steps(1);
    EXPECT_EQ(sprite(), "btn_red");
    EXPECT_TRUE(object.GetInChildren<Text>()->GetMaterial()) << "the look has none: the label keeps its own";
    EXPECT_FLOAT_EQ(object.GetPlacement().scale.x, 0.5f);
    EXPECT_FLOAT_EQ(object.GetPlacement().position.y, -8);
    Release(object);
    Steps(1);
    EXPECT_EQ(sprite(), "btn_green");
    EXPECT_FLOAT_EQ(object.GetPlacement().scale.x, 1);
    EXPECT_FLOAT_EQ(object.GetPlacement().position.y, 0);
    button->SetInteractable(false);  // without a look of its own
    EXPECT_EQ(sprite(), "btn_green");
    Tap(object);
    EXPECT_EQ(heard, "down up up ");

    const auto* off = Show<CustomButton>(
        "ButtonTransitionAsset+button at=center pos=0,100 interactable=no\n"
        "  disabledState: ButtonTransitionStateAsset positionOffset=0,-8\n");
    Steps(2);
    EXPECT_FLOAT_EQ(off->object->GetPlacement().position.y, 92) << "from its own place, also from the beginning";
}

TEST_F(WidgetTest, ALockFollowsItsButton) {
    auto* locked = Show<LockedGraphicChanger>(
        "LockedGraphicChanger 200x200\n"
        "  overrideMaterialImages: image sprite=coin effect=outlined 90x90\n"
        "  lockedOnlyObjects: box 10x10\n  unlockedOnlyObjects: box 10x10\n");
    const auto parts = locked->object->Children();
    const auto grey = [&] { return parts[0]->Get<Image>()->effect.grey; };
    EXPECT_FALSE(parts[1]->IsActive());
    locked->SetUsingButtonState(ButtonSelectionState::DisabledPressed);
    EXPECT_EQ(grey(), 1);
    EXPECT_TRUE(parts[1]->IsActive());
    EXPECT_FALSE(parts[2]->IsActive());
    locked->SetUsingButtonState(ButtonSelectionState::Pressed);
    EXPECT_EQ(grey(), 0);
    EXPECT_GT(parts[0]->Get<Image>()->effect.outline, 0) << "as it was before";
}

TEST_F(WidgetTest, ABlockIsNeverShortened) {
    auto* blocker =
        Show<InteractionBlocker>("InteractionBlocker mode=BlockingObject\n  blockingObject: image sprite=white\n");
    const Image& cover = *blocker->object->GetInChildren<Image>();
    EXPECT_FALSE(cover.catchesTouches);
    blocker->DisableInteraction(2);
    Steps(8);
    blocker->DisableInteraction(0.5f);
    Steps(7);
    EXPECT_TRUE(cover.catchesTouches);
    Steps(2);
    EXPECT_FALSE(cover.catchesTouches);
}

TEST_F(WidgetTest, AWindowCoversWhatItFrames) {
    auto* window = Show<HighlightWindow>(
        "HighlightWindow\n  animator: clips\n    clip FadeIn stay alpha=0:0,.25:1\n"
        "    clip FadeOut stay alpha=0:1,.25:0\n    clip Invisible stay alpha=0:0\n");
    const Object& first = *Show<Image>("image sprite=white at=0.2,0.5 100x60\n")->object;
    const Object& second = *Show<Image>("image sprite=white at=0.8,0.6 scale=.5 200x200\n")->object;
    const Pose& pose = window->object->pose;
    EXPECT_EQ(pose.alpha, 0);
    window->object->SetActive(false);  // its page was left and is shown again
    window->object->SetActive(true);
    EXPECT_EQ(pose.alpha, 0);
    window->HighlightObjects(first, second);
    const Rect place = window->object->WorldRect(), a = first.WorldRect(), b = second.WorldRect();
    EXPECT_NEAR(place.min.x, a.min.x, 0.1f);
    EXPECT_NEAR(place.min.y, std::min(a.min.y, b.min.y), 0.1f);
    EXPECT_NEAR(place.max.x, b.max.x, 0.1f);
    EXPECT_NEAR(place.max.y, b.max.y, 0.1f);
    Steps(1);
    EXPECT_NEAR(pose.alpha, 0.5f, 0.2f);
    window->HighlightObject(first, true);
    EXPECT_EQ(pose.alpha, 1) << "it is not faded in twice";
    const Rect square = window->object->WorldRect();
    EXPECT_NEAR(square.Size().x, square.Size().y, 0.1f);
    EXPECT_NEAR(square.Center().x, a.Center().x, 0.1f);
    window->SetVisible(false);
    EXPECT_GT(pose.alpha, 0) << "it fades";
    Steps(2);
    EXPECT_EQ(pose.alpha, 0);
}

TEST(ColorX, ReadsWhatItWrites) {
    EXPECT_EQ(ColorX::ToHex({1, 0.5f, 0, 1}, true), "#FF7F00");
    EXPECT_EQ(ColorX::FromHex("##00ff80"), ColorX::FromInt(0, 255, 128));
    EXPECT_EQ(ColorX::FromHexWithAlpha("00FF8000"), ColorX::FromInt(0, 255, 128, 0));
    EXPECT_EQ(ColorX::FromHexWithAlpha("#ffffff", 0.25f), (Color{1, 1, 1, 0.25f}));
    for (const char* wrong : {"", "#fff", "12345g", "#"}) EXPECT_THROW(ColorX::FromHex(wrong), std::invalid_argument);
}

}  // namespace
