// The way over the winter sea: a row of floes with prizes, the hero on them, a dragon at the end, and a camera that
// follows. It shows what it is told; whose turn it is and what it pays, the dialog knows.
//
// PlatformGameView.cpp has the way, PlatformFight.cpp what happens at its end.
#pragma once

#include "engine/motion/Character.h"
#include "engine/motion/SmoothedValues.h"
#include "engine/sound/Sounds.h"
#include "events/journey/PlatformBoss.h"
#include "events/journey/PlatformPieces.h"
#include "schema/forward/event_games.h"
#include "schema/forward/events.h"

class PlatformGameView final : public Component {
    UI_COMPONENT(PlatformGameView, Component)
public:
    void Init(GlobalContext& context, const PlatformMetaGameTemplate& event);  // as the record has it
    PlatformGamePlatform* GetPlatform(int number) const;                       // null: there is none
    bool InteractionEnabled() const;

    Routine JumpTo(int platform);
    void EndJump(bool isGlad);  // the hero goes no further

    Routine EnterBossMode();
    void InitBossMode();  // for a fight that began before this was opened
    Routine AttackBoss(int attacks);
    void FightBack();
    Routine PlayBossDestroyedAnimation();
    Routine PlayEndOfLevelAnimation();
    Routine ShowEndOfLevelChest();

protected:
    void OnFrame(float seconds) override;
    void OnLateFrame(float seconds) override;

private:
    struct Camera {
        float x = 0, zoom = 1;
    };
    void BuildPlatforms(const PlatformMetaGameTemplate& event, int32_t position);
    void PutReward(PlatformGamePlatform& platform, const PlatformMetaGameTemplate& event, const MetaGameReward& reward);
    Camera WantedCamera() const;
    void PlaceCamera();
    void StandForFight();
    void OnBossHit();
    void Shake(float strength) { running.shake = strength; }

    Ref<Character> scene;
    Ref<Object> farLayer, nearLayer, surfLayer;  // behind the board and before it
    Ref<Object> board, platformParent;
    Ref<Object> rays;                      // behind a hero who is glad
    std::vector<Ref<Object>> fightPlaces;  // laid out around the place where the hero fights
    Template<PlatformGamePlatform> firstPlatform, platform, lastPlatform;
    Template<PlatformRewardView> prizeRewardView, giftRewardView;
    Sprite prizeLook, giftLook;  // of their platforms
    Ref<PlatformGameCharacter> character;
    Ref<PlatformBossCannon> cannon;
    Ref<PlatformBossCat> cat;
    Ref<PlatformBossDragon> dragon;
    Ref<Particles> seaSplash;  // where the dragon comes and goes
    Ref<Text> hitText;
    Ref<SimpleAnimation> hitMove;
    Ref<Character> endOfLevelChest;

    Vec2 besideGift;               // of the hero who stands beside a gift
    Vec2 fightingPlace, endPlace;  // of the hero on the last platform: he makes room for others
    Sound levelMusicClip, bossMusicClip;
    float spaceBetweenPlatforms = 420;
    float bossMultiAttackInterval = .4f;  // seconds

    Ref<GlobalContext> globalContext;
    std::vector<Ref<PlatformGamePlatform>> platforms;
    struct Running {
        SmoothedVector2 camera{.3f};  // x, zoom
        enum { Way, Fight, End } stage = Way;
        float shake = 0, time = 0;
        Vec2 far, near, surf, board;  // where they were laid out
        int hits = 0;
        bool isOver = false;
    };
    Fresh<Running> running;
};
