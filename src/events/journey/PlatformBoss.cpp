#include "events/journey/PlatformBoss.h"

#include "engine/device/Time.h"
#include "engine/motion/Character.h"
#include "engine/motion/Interpolator.h"

UI_TEMPLATE(CannonProjectile, actor)
UI_TEMPLATE(PlatformBossCharacter, actor, attackAnimationDelay)
UI_TEMPLATE(PlatformBossCannon, projectiles, endOfLevelProjectile, spawnPositionOffset, spawnEntryTime)
UI_TEMPLATE(PlatformBossCat, periodicAnimationKeys, periodicAnimationInterval)
UI_TEMPLATE(PlatformBossDragon, riseAudio)

// ---- A ball

void CannonProjectile::Fire(Action whenItHits) {
    flight = StartRoutine(Fly(std::move(whenItHits)));
}
Routine CannonProjectile::Fly(Action whenItHits) {
    constexpr double kFlight = .5, kBurst = .3;  // as its clip has them
    actor->SetAnimation("Fire", false);
    co_await Wait{kFlight};
    whenItHits();
    co_await Wait{kBurst};
}

// ---- Who fights

void PlatformBossCharacter::Init(bool withEntry) {
    if (!place) place = object->GetPlacement().position;
    object->SetActive(true);
    object->SetPosition(*place);
    if (withEntry) entry = StartRoutine(Enter(*place));
}
void PlatformBossCharacter::Play(std::string_view animation, bool loop) const {
    actor->SetAnimation(animation, loop);
}
bool PlatformBossCharacter::IsIdle() const {
    return actor->CurrentAnimation() == "Idle";
}
Routine PlatformBossCharacter::MoveTo(Vec2 place, float time) {
    const Vec2 start = object->GetPlacement().position;
    for (float part = 0; part < 1;) {
        co_await NextFrame{};
        part = std::min(1.f, part + Time::FramePart(time));
        object->SetPosition(start + (place - start) * part);
    }
}

void PlatformBossCharacter::Attack(int attacks, float interval) {
    attack = StartRoutine(AttackAgainAndAgain(AttacksOf(attacks), interval));
}
Routine PlatformBossCharacter::AttackAgainAndAgain(int attacks, float interval) {
    co_await Wait{attackAnimationDelay};
    for (int i = 0; i < attacks; ++i) {
        if (i > 0) co_await Wait{interval};
        PlayAttackAnimation();
    }
}

// ---- The cannon

Routine PlatformBossCannon::Enter(Vec2 place) {
    object->SetPosition(place - Vec2{spawnPositionOffset, 0});
    Play("Roll", true);
    co_await MoveTo(place, spawnEntryTime);
    Play("Stand");
}
void PlatformBossCannon::PlayAttackAnimation() {
    Play("Attack");
    StartRoutine(FireProjectile());
}
Routine PlatformBossCannon::FireProjectile() {
    constexpr double kFire = .14;  // in its clip
    co_await Wait{kFire};
    CannonProjectile& ball = endOfLevel ? *endOfLevelProjectile : NextProjectile();
    const Action hit(this, [this] { onHit(); });
    ball.Fire(hit);
}
CannonProjectile& PlatformBossCannon::NextProjectile() {
    for (const auto& ball : projectiles) {
        if (!ball->IsFlying()) return *ball;
    }
    Object& last = *projectiles.back()->object;
    projectiles.emplace_back(Instantiate<CannonProjectile>(last, last.Parent()));
    return *projectiles.back();
}
void PlatformBossCannon::ShowEndOfLevelAnimation() {
    endOfLevel = true;
    Attack(1, 0);
    StartRoutine(RollAway());
}
Routine PlatformBossCannon::RollAway() {
    constexpr double kAfterTheShot = 1;
    co_await Wait{kAfterTheShot};
    Play("Roll", true);
    Routine rolling = MoveTo(object->GetPlacement().position - Vec2{spawnPositionOffset, 0}, spawnEntryTime);
    co_await std::move(rolling);
    object->SetActive(false);
}

// ---- The cat

Routine PlatformBossCat::Enter(Vec2 place) {
    constexpr int kJumps = 2;
    constexpr float kDistance = 420, kSeconds = .42f;  // of each
    object->SetPosition(place - Vec2{kDistance * kJumps, 0});
    for (int jump = kJumps - 1; jump >= 0; --jump) {
        Play("Jump", true);
        const Vec2 next = place - Vec2{kDistance * static_cast<float>(jump), 0};
        co_await MoveTo(next, kSeconds);
    }
    Play("Land");
}

void PlatformBossCat::OnFrame(float seconds) {
    if (attackAnimationInProgress()) pastimes.Begin(periodicAnimationInterval);
    if (!IsIdle()) return;
    if (const auto next = pastimes.Next(seconds, periodicAnimationKeys, periodicAnimationInterval)) Play(*next);
}

// ---- The dragon

Routine PlatformBossDragon::Enter(Vec2 place) {
    constexpr float kDepth = 1150, kSeconds = .8f;
    object->SetPosition(place - Vec2{0, kDepth});
    Sounds::Play(riseAudio);
    for (float part = 0; part < 1;) {
        co_await NextFrame{};
        part = std::min(1.f, part + Time::FramePart(kSeconds));
        object->SetPosition(place - Vec2{0, kDepth * (1 - Eased(Ease::Back, part))});
    }
    FightBack();
}
