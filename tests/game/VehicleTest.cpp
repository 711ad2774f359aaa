#include <gtest/gtest.h>

#include <cmath>

#include "game/maps/ExplorationVehicles.h"

TEST(ExplorationVehicleTest, TurnToWhereTheyGo) {
    using Direction = ExplorationMapSubmarine::Direction;
    const auto at = [](float degreesFromUp) {  // to the right
        const float angle = degreesFromUp * 3.14159265f / 180;
        return Vec2{std::sin(angle) * 300, std::cos(angle) * 300};
    };
    struct {
        float degreesFromUp;
        Direction submarine;
    } const ways[] = {{0, Direction::Up},        {22, Direction::Up},        {-22, Direction::Up},
                      {30, Direction::Diagonal}, {-67, Direction::Diagonal}, {70, Direction::Side},
                      {-90, Direction::Side},    {150, Direction::Side}};
    for (const auto& way : ways) {
        EXPECT_EQ(ExplorationMapSubmarine::DirectionOf(at(way.degreesFromUp)), way.submarine) << way.degreesFromUp;
        EXPECT_NEAR(ExplorationMapRocket::TurnTowards(at(way.degreesFromUp), false), -way.degreesFromUp, 0.01f);
    }
    EXPECT_NEAR(ExplorationMapRocket::TurnTowards(at(-40), true), -40, 0.01f) << "its mirrored picture turns along";
}
