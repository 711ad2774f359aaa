#include "engine/motion/Particles.h"

#include <cmath>

#include "MotionRun.h"
#include "engine/motion/Calm.h"

namespace {

class ParticleTest : public MotionRun {
protected:
    Particles* Effect(const std::string& settings, const std::string& place = "100x100 at=center") {
        return Show("particles " + place + " sprites=dot " + settings)->Get<Particles>();
    }
};

TEST_F(ParticleTest, GivesTheOrderedNumberOverItsDuration) {
    Particles* cloud = Effect("life=10 duration=1");
    cloud->maxParticles = 12;  // as a currency's cloud is started
    cloud->rate = 12 / cloud->duration;
    EXPECT_FALSE(cloud->IsPlaying());
    cloud->Play();
    EXPECT_TRUE(cloud->IsPlaying());
    Steps(4);
    EXPECT_EQ(cloud->Live().size(), 6u);
    Steps(4);
    EXPECT_EQ(cloud->Live().size(), 12u);
    EXPECT_FALSE(cloud->IsPlaying());
    Steps(72);
    EXPECT_GT(cloud->Live().size(), 0u);
    Steps(9);
    EXPECT_EQ(cloud->Live().size(), 0u);
}

TEST_F(ParticleTest, StoppedOnesFallToTheirEndWhileAllElseRests) {
    Particles* coins = Effect("life=1 rate=20 loop=yes");
    coins->Play();
    Steps(4);
    EXPECT_GT(coins->Live().size(), 0u);
    coins->Stop();
    Calm::Advance(60);
    Steps(9);
    Calm::Disturb();
    EXPECT_EQ(coins->Live().size(), 0u);
}

TEST_F(ParticleTest, BurstsEachTimeItPlaysUpToItsMaximum) {
    Particles* stars = Effect("burst=40 maxParticles=100 life=1");
    for (const size_t expected : {40u, 80u, 100u}) {
        stars->Play();
        Step(0.125);
        EXPECT_EQ(stars->Live().size(), expected);
    }
    stars->Restart();
    Step(0.125);
    EXPECT_EQ(stars->Live().size(), 40u);
    stars->object->SetActive(false);
    EXPECT_EQ(stars->Live().size(), 0u);
}

// Written back particles go on from what was written; the custom channel is left alone.
TEST_F(ParticleTest, CodeMayReadAndWriteLiveOnes) {
    Particles* coins = Effect("burst=3 life=2 speed=0");
    coins->Play();
    Step(0.125);
    ASSERT_EQ(coins->Live().size(), 3u);
    Particle& first = coins->Live()[0];
    EXPECT_FLOAT_EQ(first.Age(), 0.0625f);
    EXPECT_EQ(first.position, Vec2());
    EXPECT_NE(first.seed, coins->Live()[1].seed);
    first.position = {10, 20};
    first.velocity = {80, 0};
    first.custom = {1, 2, 3, 4};
    coins->Live()[1].remaining = 0.1f;
    Step(0.125);
    ASSERT_EQ(coins->Live().size(), 2u);
    EXPECT_EQ(coins->Live()[0].position, (Vec2{20, 20}));
    EXPECT_EQ(coins->Live()[0].custom, (std::array<float, 4>{1, 2, 3, 4}));
}

TEST_F(ParticleTest, StayOnTheScreenOrMoveWithTheirElement) {
    scene.SetScreen({540, 960});
    for (const bool world : {false, true}) {
        Particles* trail = Effect(world ? "burst=1 life=9 speed=0 world" : "burst=1 life=9 speed=0");
        trail->Play();
        Step(0.125);
        const Vec2 before = trail->object->WorldPosition();
        const auto distance = [&](Vec2 worldPoint) {
            const Vec2 apart = trail->Live()[0].position - trail->FromWorld(worldPoint);
            return std::hypot(apart.x, apart.y);
        };
        EXPECT_NEAR(distance(before), 0, 1e-3);
        trail->object->SetPosition({300, 0});
        Step(0.125);
        EXPECT_NEAR(distance(world ? before : trail->object->WorldPosition()), 0, 1e-3);
        EXPECT_NEAR(distance(world ? trail->object->WorldPosition() : before), 300, 1e-3) << "canvas units";
    }
}

TEST_F(ParticleTest, TheSameSeedGivesTheSameParticles) {
    std::vector<Vec2> runs[2];
    for (auto& run : runs) {
        Random::Seed(3);
        Particles* sparks =
            Effect("rate=50 life=1,2 speed=10,500 size=5,9 gravity=0,-90 drag=1 area=circle outwards loop");
        sparks->Play();
        Steps(8);
        for (const Particle& particle : sparks->Live()) run.push_back(particle.position);
        const int next = Random::Below(1000);
        Random::Seed(3);
        EXPECT_EQ(Random::Below(1000), next) << "an effect does not change what the game draws";
    }
    EXPECT_EQ(runs[0].size(), 50u);
    EXPECT_EQ(runs[0], runs[1]);
}

}  // namespace
