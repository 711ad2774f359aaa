#include "engine/template/Fields.h"
#include "engine/ui/Widgets.h"
#include "tests/engine/MotionRun.h"

namespace {
class LayoutTest : public MotionRun {};

class BrokenMeasure : public Component {
    UI_COMPONENT(BrokenMeasure, Component)
protected:
    Vec2 OnMeasure(float) override { throw std::runtime_error("broken"); }
};
UI_TEMPLATE(BrokenMeasure)
}  // namespace

TEST_F(LayoutTest, AGridWithoutColumnsIsAColumn) {
    Object* around = Show("column at=center\n  grid gap=10\n    box 100x50\n    box 100x50\n");
    around->Children()[0]->Get<LayoutGroup>()->SetColumns(0);
    Steps(1);
    EXPECT_EQ(around->Size().x, 100);
    EXPECT_EQ(around->Size().y, 110);
}

TEST_F(LayoutTest, InTooShortARowATextWithFitGivesWay) {
    Object* row = Show("row at=center 200x50 gap=10\n  box 60x50\n  row\n    text \"1,400,000\" fontSize=50 fit=10\n");
    Steps(1);
    const Object& text = *row->Children()[1]->Children()[0];
    EXPECT_LE(text.Size().x, 130);
    EXPECT_LE(text.WorldRect().max.x, row->WorldRect().max.x);
}

TEST_F(LayoutTest, ALongNameEndsWhereItsRoomDoes) {
    Object* name = Show("text \"Wilhelmina WWW\" fontSize=50 fit=40 tags=no at=center 200x60\n");
    Steps(1);
    const TextLayout& layout = name->Get<Text>()->Layout();
    EXPECT_LE(layout.size.x, 203);
    EXPECT_EQ(layout.items.back().letter, U'…');
    EXPECT_GT(layout.items.size(), 4u);
}

TEST_F(LayoutTest, AFailureInOneElementLeavesTheOthers) {
    Object* around = Show("column at=center\n  box 100x50\n");
    auto broken = std::make_unique<Object>("broken");
    broken->SetSize(Length{}, Length{});
    broken->Add<BrokenMeasure>();
    around->AddChild(std::move(broken));
    Steps(1);
    EXPECT_EQ(around->Size().y, 50);
    ASSERT_FALSE(errors.empty());
    EXPECT_EQ(errors[0], "BrokenMeasure.OnMeasure failed: broken");
    errors.clear();
}

TEST_F(LayoutTest, WhatIsSwitchedOffCanBeMoved) {
    Object* box = Show("box at=topright 10x10 pos=-5,-5");
    Steps(1);
    box->SetActive(false);
    box->SetWorldPosition({100, 100});
    box->SetWorldPosition({70, 80});
    box->SetActive(true);
    EXPECT_EQ(box->WorldPosition(), (Vec2{70, 80}));
}
