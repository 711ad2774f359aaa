// What follows the finger: pages, swipes, and elements that are dropped somewhere.
#include "engine/template/Fields.h"
#include "engine/ui/ScrollView.h"
#include "tests/ui/WidgetRun.h"
#include "ui/widgets/layout/DraggableUIElement.h"
#include "ui/widgets/layout/PageScrollHandler.h"
#include "ui/widgets/layout/PageScroller.h"
#include "ui/widgets/layout/SwipeControls.h"
#include "ui/widgets/lists/ScrollRectNested.h"

namespace {

class DragTest : public WidgetRun {
protected:
    static constexpr double kFrame = 1 / 64.0;

    // From one point to another in so many frames.
    void Drag(Vec2 from, Vec2 to, int frames) {
        app.Pointer().Down(1, from);
        for (int i = 1; i <= frames; ++i) {
            app.Pointer().Move(1, from + (to - from) * (static_cast<float>(i) / static_cast<float>(frames)));
            Steps(1, kFrame);
        }
    }
    void DragAndRelease(Vec2 from, Vec2 to, int frames) {
        Drag(from, to, frames);
        app.Pointer().Up(1, to);
    }
    // Pages of 400 x 300 in the lower left corner.
    PageScrollHandler* ShowPages(int count, const std::string& strip = "row", const std::string& options = "") {
        auto* pages = Show<PageScrollHandler>("PageScroller+mask 400x300 at=bottomleft " + options +
                                              "\n  PageScrollHandler\n    panelParent: " + strip + "\n");
        for (int i = 0; i < count; ++i) pages->AddPanel(*app.GetScene().Root().AddChild("page"));
        Steps(1);
        return pages;
    }
};

// ---- Pages

TEST_F(DragTest, PagesStandSideBySideOrOnTopOfEachOther) {
    const struct {
        const char *strip, *spacing;
        Vec2 size, third;  // of the strip; where it is to show the third page
    } cases[] = {
        {"row", "0", {2000, 300}, {-800, 0}},
        {"row", "0.1", {2160, 300}, {-880, 0}},
        {"column", "0.1", {400, 1620}, {0, -660}},
    };
    for (const auto& one : cases) {
        auto* pages = Show<PageScrollHandler>("mask 400x300 at=bottomleft\n  PageScrollHandler spacingAmount=" +
                                              std::string(one.spacing) + "\n    panelParent: " + one.strip + "\n");
        for (int i = 0; i < 5; ++i) pages->AddPanel(*app.GetScene().Root().AddChild("page"));
        int changes = 0;
        pages->onPageChangeTriggered.Add({pages, [&](int, int, int) { ++changes; }});
        EXPECT_TRUE(pages->ScrollToPanel(2, true));
        EXPECT_FALSE(pages->ScrollToPanel(5, true));
        EXPECT_EQ(changes, 0) << "only animated changes are told";
        EXPECT_EQ(pages->Strip().Size(), one.size);
        EXPECT_NEAR(pages->Strip().GetPlacement().position.x, one.third.x, 0.01f);
        EXPECT_NEAR(pages->Strip().GetPlacement().position.y, one.third.y, 0.01f);
        const Rect seen = pages->GetPanelByIndex(2)->WorldRect();
        EXPECT_NEAR(seen.min.x, 0, 0.01f);
        EXPECT_NEAR(seen.max.y, 300, 0.01f);

        pages->object->Parent()->SetSize(500, 200);
        Steps(1);
        EXPECT_NEAR(pages->GetPanelByIndex(2)->WorldRect().max.x, 500, 0.01f) << "also when the view changes its size";
        EXPECT_NEAR(pages->GetPanelByIndex(2)->WorldRect().min.y, 0, 0.01f);
        pages->object->Parent()->Destroy();
    }
}

TEST_F(DragTest, PagesFollowTheFingerAndSnap) {
    PageScrollHandler* pages = ShowPages(3);
    const struct {
        const char* what;
        Vec2 from, to;
        int frames, page;
    } cases[] = {
        {"a short flick turns the page", {300, 150}, {200, 150}, 5, 1},
        {"a slow drag of less than half a page does not", {300, 150}, {150, 150}, 60, 1},
        {"one of more than half a page does", {350, 150}, {50, 150}, 60, 2},
        {"there is nothing behind the last one", {300, 150}, {200, 150}, 5, 2},
        {"and back", {100, 150}, {200, 150}, 5, 1},
        {"a flick may be over within a frame", {100, 150}, {200, 150}, 1, 0},
        {"or two", {300, 150}, {200, 150}, 2, 1},
        {"upwards is another matter", {200, 50}, {200, 250}, 5, 1},
    };
    for (const auto& one : cases) {
        DragAndRelease(one.from, one.to, one.frames);
        EXPECT_EQ(pages->selectedPanelIndex(), one.page) << one.what;
        Steps(80, kFrame);
        EXPECT_FALSE(pages->isChangingPage());
        EXPECT_NEAR(pages->Strip().GetPlacement().position.x, -400.f * static_cast<float>(one.page), 0.1f) << one.what;
    }
    Drag({300, 150}, {200, 150}, 10);
    Steps(20, kFrame);
    EXPECT_NEAR(pages->Strip().GetPlacement().position.x, -470, 0.5f) << "the first 30 made it a drag";
}

TEST_F(DragTest, PagesStayInAViewThatChangesItsSizeBelowTheFinger) {
    PageScrollHandler* pages = ShowPages(3);
    Drag({300, 150}, {250, 150}, 5);
    pages->object->Parent()->SetSize(300, 200);
    Steps(1, kFrame);
    app.Pointer().Move(1, {200, 150});
    Steps(10, kFrame);
    app.Pointer().Up(1, {200, 150});
    Steps(80, kFrame);
    const Rect seen = pages->GetPanelByIndex(pages->selectedPanelIndex())->WorldRect();
    EXPECT_NEAR(seen.min.x, 0, 0.01f);
    EXPECT_NEAR(seen.min.y, 0, 0.01f);
}

TEST_F(DragTest, NoPageStopsHalfWay) {
    PageScrollHandler* pages = ShowPages(3);
    auto* scroller = pages->object->GetInParents<PageScroller>();
    const struct {
        const char* what;
        std::function<void()> cut;
        int page;
    } cases[] = {
        {"the screen is hidden while it changes pages",
         [&] {
             pages->ScrollToPanel(1, false);
             Steps(10, kFrame);
             scroller->object->SetActive(false);
             scroller->object->SetActive(true);
         },
         1},
        {"it is hidden under the finger",
         [&] {
             Drag({300, 150}, {200, 150}, 60);
             scroller->object->SetActive(false);
             scroller->object->SetActive(true);
         },
         1},
        {"pages are held while one is dragged",
         [&] {
             Drag({300, 150}, {200, 150}, 60);
             scroller->SetPageScrollingEnabled(false);
         },
         1},
    };
    for (const auto& one : cases) {
        one.cut();
        app.Pointer().Up(1, {200, 150});
        Steps(80, kFrame);
        EXPECT_NEAR(pages->Strip().GetPlacement().position.x, -400.f * static_cast<float>(one.page), 0.1f) << one.what;
    }
}

TEST_F(DragTest, AListOnAPageScrollsItsOwnWay) {
    PageScrollHandler* pages = ShowPages(2);
    std::vector<std::string> mistakes;
    const auto built = Templates::Build("list", "scroll\n  column\n    image sprite=row *x900\n", mistakes);
    auto* list = Instantiate<ScrollView>(*built, pages->GetPanelByIndex(0));
    Steps(1);
    Drag({200, 100}, {190, 200}, 10);
    EXPECT_GT(list->ContentPosition().y, 50);
    app.Pointer().Up(1, {190, 200});
    EXPECT_EQ(pages->selectedPanelIndex(), 0);
    list->Stop();
    const float scrolled = list->ContentPosition().y;
    DragAndRelease({300, 150}, {150, 190}, 5);
    EXPECT_EQ(list->ContentPosition().y, scrolled);
    EXPECT_EQ(pages->selectedPanelIndex(), 1);
    EXPECT_TRUE(list->IsEnabled()) << "it stands still only while the pages are dragged";
}

TEST_F(DragTest, ANestedListNamesWhoGetsDragsAcrossIt) {
    auto* list = Show<ScrollRectNested>(R"(box
  PageScroller+mask 400x300 at=topright
    PageScrollHandler
      panelParent: row
  ScrollRectNested+mask 400x500 at=bottomleft
    column
      image sprite=row *x900
)");
    auto* elsewhere = app.GetScene().Root().GetInChildren<PageScrollHandler>();
    for (int i = 0; i < 2; ++i) elsewhere->AddPanel(*app.GetScene().Root().AddChild("page"));
    list->SetParentScroll(elsewhere->object->Parent());
    DragAndRelease({300, 150}, {150, 160}, 5);
    EXPECT_EQ(elsewhere->selectedPanelIndex(), 1);
    EXPECT_EQ(list->ContentPosition().y, 0);
    Drag({200, 100}, {190, 200}, 10);
    EXPECT_GT(list->ContentPosition().y, 50);
}

TEST_F(DragTest, AListThatFitsDoesNotScroll) {
    auto* scroll = Show<ScrollView>("scroll 400x500 at=bottomleft\n  column+ScrollViewEnabler\n    box *x900\n");
    Steps(2);
    EXPECT_TRUE(scroll->vertical);
    EXPECT_FALSE(scroll->horizontal);
    Object& row = *scroll->Content()->Children().front();
    row.SetHeight(300);
    Steps(1);
    EXPECT_FALSE(scroll->vertical);
    row.SetHeight(600);
    Steps(1);
    EXPECT_TRUE(scroll->vertical);
}

TEST_F(DragTest, SwipesHaveADirection) {
    const struct {
        const char* options;
        Vec2 way;
        int frames, direction;  // -1: none
    } cases[] = {
        {"", {0, 200}, 5, 0},
        {"", {200, 0}, 5, 1},
        {"", {0, -200}, 5, 2},
        {"", {-200, 0}, 5, 3},
        {"", {150, 150}, 5, -1},
        {"", {-20, 200}, 5, 0},  // a little before the first one
        {"", {60, 0}, 200, -1},  // too slow
        {"onlyDetectOnMouseUp", {200, 0}, 5, 1},
        {"numDirections=8", {150, 150}, 5, 1},
        {"firstDirectionAngle=90", {200, 0}, 5, 0},
    };
    for (const auto& one : cases) {
        auto* swipes = Show<SwipeControls>("SwipeControls " + std::string(one.options) + "\n");
        int direction = -1;
        swipes->onSwipe.Add({swipes, [&](int found, int) { direction = found; }});
        DragAndRelease({500, 900}, Vec2{500, 900} + one.way, one.frames);
        EXPECT_EQ(direction, one.direction) << one.options << " " << one.way.x << "," << one.way.y;
        direction = -1;
        DragAndRelease({500, 900}, {500, 1100}, 5);
        EXPECT_NE(direction, -1) << "the next one counts again";
        swipes->object->Destroy();
    }
}

// ---- Drag and drop

class TestBoard : public Component {
    UI_COMPONENT(TestBoard, Component)
public:
    Ref<Object> home, layer;
    Ref<DraggableUIElement> gem;
    Ref<UIDropArea> target;
};
UI_TEMPLATE(TestBoard, home, layer, gem, target)

class DropTest : public DragTest {
protected:
    DropTest() {
        board = Show<TestBoard>(R"(TestBoard
  home: box 200x200 at=bottomleft
    gem: DraggableUIElement+image sprite=gem returnsUntaken 100x100 at=center
    image sprite=coin 20x20 at=topleft
  target: UIDropArea+image sprite=tile 200x200 at=bottomleft pos=400,0
  layer: box
)");
        gem = board->gem.get();
        target = board->target.get();
        gem->draggingParent = board->layer;
        gem->onDraggingBegan.Add({gem, [this](auto&) { heard += "began "; }});
        gem->onDraggingEnded.Add({gem, [this](auto&) { heard += "ended "; }});
        target->onPointerEnter.Add({gem, [this](Component* c) { heard += c == gem ? "enter " : "? "; }});
        target->onPointerExit.Add({gem, [this](Component* c) { heard += c == gem ? "exit " : "? "; }});
        target->onDrop.Add({gem, [this](Component* c) { heard += c == gem ? "drop " : "? "; }});
    }
    Vec2 GemCenter() { return gem->object->WorldRect().Center(); }

    TestBoard* board = nullptr;
    DraggableUIElement* gem = nullptr;
    UIDropArea* target = nullptr;
    std::string heard;
};

TEST_F(DropTest, WhatNobodyTakesGoesBack) {
    Drag({80, 100}, {500, 100}, 20);
    Steps(30, kFrame);
    EXPECT_EQ(gem->object->Parent(), board->layer.get());
    EXPECT_NEAR(GemCenter().x, 520, 0.5f) << "it is held where it was touched";
    app.Pointer().Up(1, {500, 100});
    EXPECT_TRUE(gem->isRestoringTransform());
    Steps(10, kFrame);
    EXPECT_FALSE(gem->isRestoringTransform());
    EXPECT_EQ(gem->object->Parent(), board->home.get());
    EXPECT_EQ(gem->object->SiblingIndex(), 0);
    EXPECT_NEAR(GemCenter().x, 100, 0.01f);
    EXPECT_EQ(gem->object->Size(), (Vec2{100, 100}));
    EXPECT_EQ(heard, "began enter drop ended ");
}

TEST_F(DropTest, WhatIsTakenStaysInItsNewHome) {
    target->onDrop.Add({gem, [this](Component*) {
                            gem->object->SetParent(*target->object);
                            gem->object->SetPosition({});
                            gem->SaveOriginalTransform();
                        }});
    DragAndRelease({100, 100}, {500, 100}, 20);
    Steps(20, kFrame);
    EXPECT_EQ(gem->object->Parent(), target->object);
    EXPECT_NEAR(GemCenter().x, 500, 0.01f);
    DragAndRelease({500, 100}, {900, 900}, 20);
    Steps(20, kFrame);
    EXPECT_EQ(gem->object->Parent(), target->object);
    EXPECT_NEAR(GemCenter().x, 500, 0.01f);
}

TEST_F(DropTest, ADragThatIsCutOffEndsAtHome) {
    const struct {
        const char* what;
        std::function<void()> cut;
        const char* heard;
    } cases[] = {
        {"another application comes to the front",
         [this] {
             app.GetScene().FocusChanged(false);
             app.Pointer().Cancel();
         },
         "began enter exit "},
        {"code ends it", [this] { gem->CancelDragging(false, true); }, "began enter ended exit "},
        {"dragging is forbidden", [this] { gem->draggingEnabled = false; }, "began enter drop "},
        {"its screen is switched off",
         [this] {
             board->layer->SetActive(false);
             board->layer->SetActive(true);
         },
         "began enter ended exit "},
    };
    for (const auto& one : cases) {
        heard.clear();
        Drag({100, 100}, {500, 100}, 20);
        one.cut();
        app.Pointer().Up(1, {500, 100});
        Steps(20, kFrame);
        gem->draggingEnabled = true;
        EXPECT_EQ(heard, one.heard) << one.what;
        EXPECT_EQ(gem->object->Parent(), board->home.get()) << one.what;
        EXPECT_NEAR(GemCenter().x, 100, 0.01f) << one.what;
    }
}

TEST_F(DropTest, ASecondFingerDoesNotGetIt) {
    Drag({100, 100}, {300, 300}, 20);
    Steps(20, kFrame);
    app.Pointer().Down(2, {300, 300});
    app.Pointer().Move(2, {700, 700});
    Steps(20, kFrame);
    EXPECT_NEAR(GemCenter().x, 300, 0.5f);
    app.Pointer().Up(2, {700, 700});
    EXPECT_TRUE(gem->isBeingDragged());
    app.Pointer().Up(1, {300, 300});
    Steps(20, kFrame);
    EXPECT_EQ(gem->object->Parent(), board->home.get());
}

TEST_F(DropTest, ItsOwnerMayForbidTheDrag) {
    gem->onDraggingPreBegin.Add({gem, [](DraggableUIElement& element) { element.draggingEnabled = false; }});
    DragAndRelease({100, 100}, {500, 100}, 20);
    EXPECT_EQ(heard, "");
    EXPECT_NEAR(GemCenter().x, 100, 0.01f);
}

TEST_F(DropTest, ItStepsAsideAndBack) {
    gem->SetPositionOffset({30, 0}, false);
    Steps(10, kFrame);
    EXPECT_NEAR(GemCenter().x, 130, 0.01f);
    EXPECT_FALSE(gem->Overlaps(*target->object));
    gem->SetPositionOffset({250, 0}, true);
    EXPECT_FALSE(gem->Overlaps(*target->object)) << "edges that touch are no overlap";
    gem->SetPositionOffset({251, 0}, true);
    EXPECT_TRUE(gem->Overlaps(*target->object));
    gem->RestoreTransform();
    Steps(10, kFrame);
    EXPECT_NEAR(GemCenter().x, 100, 0.01f);
}

}  // namespace
