// The figures on the last floe: a cannon and a cat that help the hero, and the dragon. Their clips stand in the theme's
// `journeyCannon`, `journeyCat`, `journeyBall` and `journeyDragon`.
#pragma once

#include <optional>

#include "engine/core/Callback.h"
#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "events/journey/PlatformPieces.h"

class Character;

// A ball that flies in a bow and bursts.
class CannonProjectile final : public Component {
    UI_COMPONENT(CannonProjectile, Component)
public:
    void Fire(Action whenItHits);
    bool IsFlying() const { return flight.Running(); }

private:
    Routine Fly(Action whenItHits);

    Ref<Character> actor;

    RoutineHandle flight;
};

class PlatformBossCharacter : public Component {
    UI_COMPONENT(PlatformBossCharacter, Component)
public:
    Event<> onHit;  // the dragon feels it

    void Init(bool withEntry);                 // puts it where its template has it
    void Attack(int attacks, float interval);  // seconds between two
    bool attackAnimationInProgress() const { return attack.Running() || entry.Running(); }

protected:
    virtual Routine Enter(Vec2 place) = 0;
    virtual int AttacksOf(int wanted) const { return wanted; }
    virtual void PlayAttackAnimation() = 0;
    void Play(std::string_view animation, bool loop = false) const;
    bool IsIdle() const;
    Routine MoveTo(Vec2 place, float time);

private:
    Routine AttackAgainAndAgain(int attacks, float interval);

    Ref<Character> actor;
    float attackAnimationDelay = 0;  // seconds before the first attack

    std::optional<Vec2> place;
    RoutineHandle attack, entry;
};

class PlatformBossCannon final : public PlatformBossCharacter {
    UI_COMPONENT(PlatformBossCannon, PlatformBossCharacter)
public:
    void ShowEndOfLevelAnimation();  // the golden ball

protected:
    Routine Enter(Vec2 place) override;
    void PlayAttackAnimation() override;

private:
    Routine FireProjectile();
    CannonProjectile& NextProjectile();
    Routine RollAway();

    std::vector<Ref<CannonProjectile>> projectiles;
    Ref<CannonProjectile> endOfLevelProjectile;
    float spawnPositionOffset = 0;  // units to the left
    float spawnEntryTime = 1;       // seconds from there

    bool endOfLevel = false;
};

class PlatformBossCat final : public PlatformBossCharacter {
    UI_COMPONENT(PlatformBossCat, PlatformBossCharacter)
public:
    void ShowEndOfLevelAnimation() { Play("Celebrate", true); }
    void Shiver() { Play("Shiver"); }

protected:
    Routine Enter(Vec2 place) override;
    int AttacksOf(int) const override { return 1; }
    void PlayAttackAnimation() override { Play("Attack"); }
    void OnFrame(float seconds) override;

private:
    TriggerNames periodicAnimationKeys;
    RandomFloat periodicAnimationInterval;  // seconds

    Pastimes pastimes;
};

class PlatformBossDragon final : public PlatformBossCharacter {
    UI_COMPONENT(PlatformBossDragon, PlatformBossCharacter)
public:
    void ShowHurt() const { Play("Hurt"); }
    void FightBack() const { Play("Attack"); }
    void ShowBossDestroyed() const { Play("Defeat"); }

protected:
    Routine Enter(Vec2 place) override;
    int AttacksOf(int) const override { return 0; }
    void PlayAttackAnimation() override {}

private:
    Sound riseAudio;
};
