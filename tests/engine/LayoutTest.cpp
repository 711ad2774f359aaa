#include "engine/ui/Widgets.h"
#include "tests/engine/MotionRun.h"

namespace {
class LayoutTest : public MotionRun {};
}  // namespace

TEST_F(LayoutTest, AGridWithoutColumnsIsAColumn) {
    const Object* around = Show("column at=center\n  grid columns=0 gap=10\n    box 100x50\n    box 100x50\n");
    Steps(1);
    EXPECT_EQ(around->Size().x, 100);
    EXPECT_EQ(around->Size().y, 110);
}
