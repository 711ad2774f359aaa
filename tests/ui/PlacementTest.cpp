// What takes its place or size from something else: the screen's safe area, another mask, a grid, what it follows.
#include "engine/device/System.h"
#include "engine/template/Fields.h"
#include "engine/ui/Button.h"
#include "tests/ui/WidgetRun.h"
#include "ui/widgets/layout/CanvasHelper.h"
#include "ui/widgets/layout/CustomRectMask.h"
#include "ui/widgets/layout/DynamicGridLayout.h"
#include "ui/widgets/layout/Followers.h"
#include "ui/widgets/layout/SafeArea.h"
#include "ui/widgets/layout/SizeMatchers.h"

namespace {

class TestPlaces : public Component {
    UI_COMPONENT(TestPlaces, Component)
public:
    Optional<Object> background, onlyTop, listMask, flying, target, fitted;
};
UI_TEMPLATE(TestPlaces, background, onlyTop, listMask, flying, target, fitted)

class PlacementTest : public WidgetRun {
protected:
    ~PlacementTest() override { System::SetScreenEdges({}); }
    Object& Find(const char* name) { return *app.GetScene().Root().Find(name); }
    void SetScreen(Vec2 pixels, Insets covered) {
        System::SetScreenEdges(covered);
        app.GetScene().SetScreen(pixels);
        app.Step(0);
    }
};

TEST_F(PlacementTest, ContentStaysInTheSafeAreaAndBackgroundsLeaveIt) {
    Show<SafeAreaSetter>(R"(SafeAreaSetter+TestPlaces
  background: SafeAreaCanceller+image sprite=white
  onlyTop: SafeAreaCanceller+image sprite=white automatic=no cancelTop
)");
    const Object& panel = *Find("background").Parent();
    const struct {
        const char* what;
        Vec2 screen;
        Insets covered;
        Rect panel, onlyTop;
    } cases[] = {
        {"no notch", {1080, 1920}, {}, {{0, 0}, {1080, 1920}}, {{0, 0}, {1080, 1920}}},
        {"a notch", {1080, 2340}, {.top = 90}, {{0, 0}, {1080, 2250}}, {{0, 0}, {1080, 2340}}},
        {"smaller pixels",
         {2160, 4680},
         {.top = 180, .bottom = 100},
         {{0, 100}, {2160, 4500}},
         {{0, 100}, {2160, 4680}}},
        {"a notch on a short phone",
         {1080, 1920},
         {.top = 90, .bottom = 60},
         {{0, 60}, {1080, 1830}},
         {{0, 60}, {1080, 1920}}},
        {"turned", {2340, 1080}, {90, 0, 0, 50}, {{90, 0}, {2340, 1080}}, {{90, 0}, {2340, 1080}}},
    };
    const auto expectNear = [](const Rect& found, const Rect& wanted, const char* what) {
        EXPECT_NEAR(found.min.x, wanted.min.x, 0.5f) << what;
        EXPECT_NEAR(found.min.y, wanted.min.y, 0.5f) << what;
        EXPECT_NEAR(found.max.x, wanted.max.x, 0.5f) << what;
        EXPECT_NEAR(found.max.y, wanted.max.y, 0.5f) << what;
    };
    for (const auto& one : cases) {
        SetScreen(one.screen, one.covered);
        expectNear(panel.WorldRect(), one.panel, one.what);
        EXPECT_GT(panel.Size().x, 1079.5f) << one.what << ": what is drawn for the reference resolution has room";
        EXPECT_GT(panel.Size().y, 1919.5f) << one.what;
        expectNear(Find("background").WorldRect(), {{0, 0}, one.screen}, one.what);
        expectNear(Find("onlyTop").WorldRect(), one.onlyTop, one.what);
    }
    SetScreen({1080, 2340}, {.top = 90});
    EXPECT_NEAR(Find("background").Get<SafeAreaCanceller>()->GetTopOffset(), 90, 0.01f);
}

TEST_F(PlacementTest, AMaskMayBorrowItsRectangle) {
    Show<CustomRectMask>(R"(TestPlaces
  mask 300x300 at=bottomleft
    listMask: mask 200x200 at=bottomleft pos=200,0
  flying: CustomRectMask
    button sprite=row
)");
    auto* mask = Find("flying").Get<CustomRectMask>();
    const auto hit = [&](Vec2 point) {
        const Object* found = PointerInput::ObjectAt(app.GetScene(), point);
        return found && found->Get<CustomButton>();
    };
    EXPECT_TRUE(hit({600, 600})) << "without a target it clips nothing";
    mask->targetMask = Find("listMask").Get<Mask>();
    EXPECT_TRUE(hit({250, 100}));
    EXPECT_FALSE(hit({150, 100})) << "beside the target";
    EXPECT_FALSE(hit({350, 100})) << "beyond the mask around the target";
    Find("listMask").SetPosition({100, 0});
    EXPECT_TRUE(hit({150, 100}));
    mask->SetEnabled(false);
    EXPECT_TRUE(hit({600, 600}));
}

TEST_F(PlacementTest, GridCellsFitIntoTheirGrid) {
    const struct {
        const char* options;
        int children;
        float padding;  // at the sides that are fitted
        Vec2 cell;
    } cases[] = {
        {"fitMode=FixedColumnCount 1000x600 constraintCount=4", 12, 0, {235, 235}},
        {"fitMode=FixedColumnCount 1000x600 constraintCount=4 fitToSize", 12, 96, {187, 187}},
        {"fitMode=FixedColumnCount 1000x600 constraintCount=4 fitToSize", 4, 0, {235, 235}},
        {"fitMode=FixedColumnCount 1000x600 constraintCount=4 aspectRatio=.5", 12, 0, {235, 117.5f}},
        {"600x1000 constraintCount=4 fitMode=FixedRowCount fitToSize", 12, 96, {187, 187}},
    };
    for (const auto& one : cases) {
        std::string text = "box\n  grid+DynamicGridLayout gap=20 " + std::string(one.options) + "\n";
        for (int i = 0; i < one.children; ++i) text += "    box 10x10\n";
        auto* grid = Show<DynamicGridLayout>(text);
        Steps(2);
        const Vec2 cell = grid->object->Children().front()->Size();
        EXPECT_NEAR(cell.x, one.cell.x, 0.01f) << one.options;
        EXPECT_NEAR(cell.y, one.cell.y, 0.01f) << one.options;
        const Insets padding = grid->object->Get<LayoutGroup>()->Padding();
        EXPECT_EQ(std::max(padding.left, padding.top), one.padding) << one.options;
    }
    auto* grid =
        Show<DynamicGridLayout>("box\n  grid+DynamicGridLayout 1000x600 fitMode=FixedColumnCount\n    box 10x10\n");
    grid->constraintCount = 0;
    grid->UpdateGrid();
    EXPECT_EQ(grid->object->Children().front()->Size().x, 1000);
}

TEST_F(PlacementTest, WhatIsFartherAwayIsSmallerAndNearerToTheMiddle) {
    auto* follower =
        Show<TransformFollowerUI>("TestPlaces\n  target: box 10x10 at=center\n  TransformFollowerUI 10x10 at=center\n");
    Object& point = Find("target");
    follower->transformToFollow = &point;
    const auto expect = [&](Vec2 position, float scale) {
        Steps(1);
        EXPECT_NEAR(follower->object->GetPlacement().position.x, position.x, 0.01f);
        EXPECT_NEAR(follower->object->GetPlacement().position.y, position.y, 0.01f);
        EXPECT_NEAR(follower->object->GetPlacement().scale.x, scale, 0.001f);
    };
    point.SetPosition({100, 50});
    expect({216, 108}, 1);
    point.SetScale(0.5f);
    expect({108, 54}, 0.5f);
    follower->distanceScaleMultiplier = 2;
    expect({108, 54}, 0.25f);
    follower->center = {0.75f, 0.5f};
    expect({108 + 270, 54}, 0.25f);
}

TEST_F(PlacementTest, AFollowerIsWhereItsTargetIsAndTurnsWithIt) {
    auto* follower = Show<TransformFollower>(R"(TestPlaces
  box 300x300 at=topright rotation=90 scale=2
    target: box 50x50 at=topleft
  box 300x300 at=bottomleft scale=.5
    TransformFollower 50x50 at=center
)");
    Steps(1);
    const Vec2 before = follower->object->WorldPosition();
    follower->targetTransform = &Find("target");
    Steps(1);
    const Vec2 now = follower->object->WorldPosition(), wanted = Find("target").WorldPosition();
    EXPECT_NE(before, now);
    EXPECT_NEAR(now.x, wanted.x, 0.1f);
    EXPECT_NEAR(now.y, wanted.y, 0.1f);
    EXPECT_NEAR(follower->object->GetPlacement().rotation, 90, 0.1f);
}

TEST_F(PlacementTest, SizesFollowOtherElements) {
    const struct {
        const char* element;
        Vec2 size;  // on the screen; around it are 300 x 300, and 400 x 200 to be matched
    } cases[] = {
        {"RectTransformScaleFitter 200x100 at=center", {300, 150}},
        {"RectTransformScaleFitter 200x100 at=center m_Mode=EnvelopParent", {600, 300}},
        {"UISizeMatcher mode=MatchSize", {400, 200}},
        {"UISizeMatcher mode=MaxSize", {400, 300}},
        {"UISizeMatcher mode=MinSize", {300, 200}},
        {"UISizeMatcher mode=MatchSize applyY=no", {400, 300}},
    };
    for (const auto& one : cases) {
        Show<Component>("TestPlaces\n  target: box 400x200\n  box 300x300 at=center\n    fitted: " +
                        std::string(one.element) + "\n");
        Object& fitted = Find("fitted");
        if (auto* matcher = fitted.Get<UISizeMatcher>()) matcher->referenceObject = &Find("target");
        fitted.Parent()->SetSize(301, 301);
        Steps(1);
        fitted.Parent()->SetSize(300, 300);
        Steps(1);
        const Vec2 size = fitted.WorldRect().Size();
        EXPECT_NEAR(size.x, one.size.x, 0.01f) << one.element;
        EXPECT_NEAR(size.y, one.size.y, 0.01f) << one.element;
        app.GetScene().Root().Children().back()->Destroy();
        Steps(1);
    }
}

}  // namespace
