// What the way over the sea is made of: floes that give way under the hero, prizes on them, and the hero. Lengths are
// units of the board.
#pragma once

#include <optional>

#include "engine/core/Fresh.h"
#include "engine/motion/SpriteList.h"
#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "schema/forward/currency.h"
#include "ui/effects/RandomValues.h"
#include "ui/effects/SmallAnimators.h"

class Character;
class CurrencyDisplay;
class GlobalContext;

// The small movements that a waiting figure makes now and then. Only a few times: then the scene may come to rest
// (engine/motion/Calm.h).
class Pastimes {
public:
    void Begin(RandomFloat& interval);
    std::optional<std::string> Next(float seconds, const TriggerNames& animations, RandomFloat& interval);

private:
    float untilNext = 0;
    int done = 0;
};

// What waits on a floe: a prize that shows what it is, or a gift. Its actor has the clips Wait, Open and Gone.
class PlatformRewardView final : public Component {
    UI_COMPONENT(PlatformRewardView, Component)
public:
    void ShowPrize(GlobalContext& context, const CurrencyAmount& amount);
    void CollectReward();
    void Disappear();

private:
    Ref<Character> actor;
    Optional<CurrencyDisplay> prize;
};

class PlatformGamePlatform final : public Component {
    UI_COMPONENT(PlatformGamePlatform, Component)
public:
    void Init(int number, Vec2 place, bool characterOnIt);
    PlatformRewardView& SetPlatformRewards(const Template<PlatformRewardView>& reward, const Sprite& look,
                                           Vec2 besideIt = {});
    int Number() const { return running.number; }
    Vec2 Standing() const;  // where feet are, with the swell

    void CharacterLandedOnPlatform();
    void CharacterLeftPlatform() { running.isLoaded = false; }
    void CollectReward();  // opens what lies on it
    void RemoveRewardsAfterCollection();
    Object& RewardPlace() const { return *rewardParent; }

protected:
    void OnFrame(float seconds) override;

private:
    Ref<Image> picture;
    SpriteList sprites;  // one of them; none: as the template has it
    Ref<Object> rewardParent;
    Ref<Particles> splash;
    Sound landAudio;

    Ref<PlatformRewardView> platformRewardView;
    struct Running {
        int number = 0;
        Vec2 place, standing;
        bool isLoaded = false;
        float sink = 0, velocity = 0, time = 0;
    };
    Fresh<Running> running;
};

class PlatformGameCharacter final : public Component {
    UI_COMPONENT(PlatformGameCharacter, Component)
public:
    // From where it stands to another place, in one bow. It lands when the routine ends.
    Routine Jump(Ref<PlatformGamePlatform> platform, Vec2 beside);
    void Land();
    void StandOn(PlatformGamePlatform& platform, Vec2 beside = {});  // and go up and down with it
    void Play(std::string_view animation, bool loop = false);
    void SetBoss(bool on) { running.isFighting = on; }  // it does not idle

    Vec2 Place() const;
    bool isMovingBetweenPlatforms() const { return running.isJumping; }

protected:
    void OnFrame(float seconds) override;

private:
    Ref<Character> actor;
    TriggerNames periodicAnimationKeys;
    RandomFloat periodicAnimationInterval;  // seconds

    struct Running {
        Ref<PlatformGamePlatform> platform;
        Vec2 beside;
        bool isJumping = false, isFighting = false;
        Pastimes pastimes;  // since the last jump
    };
    Fresh<Running> running;
};
