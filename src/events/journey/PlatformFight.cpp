// The end of the way: the dragon comes, is fought, and leaves a chest.
#include "app/GlobalContext.h"
#include "app/MusicPlayer.h"
#include "engine/motion/Character.h"
#include "engine/motion/Particles.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Widgets.h"
#include "events/journey/PlatformGameView.h"

// Those who help stand behind the hero, who steps forward.
void PlatformGameView::StandForFight() {
    running.stage = Running::Fight;
    character->SetBoss(true);
    for (const auto& place : fightPlaces) {
        place->SetPosition(Vec2{spaceBetweenPlatforms * static_cast<float>(platforms.size() - 1), 0} + fightingPlace);
    }
    globalContext->musicPlayer->PlayAudio(bossMusicClip, true);
}
void PlatformGameView::InitBossMode() {
    StandForFight();
    scene->SetAnimation("Storm", true);
    character->StandOn(*platforms.back(), fightingPlace);
    cannon->Init(false);
    cat->Init(false);
    dragon->Init(false);
    const Camera there = WantedCamera();
    running.camera.UpdateWithoutSmoothing({there.x, there.zoom});
}

Routine PlatformGameView::EnterBossMode() {
    constexpr double kDarkness = .7, kHelp = .5, kRoar = 1.5;
    StandForFight();
    scene->SetAnimation("Darken", false);
    character->Play("Shiver");
    co_await Wait{kDarkness};
    co_await character->Jump(platforms.back(), fightingPlace);
    character->Land();
    cannon->Init(true);
    cat->Init(true);
    co_await Wait{kHelp};
    seaSplash->Play();
    dragon->Init(true);
    while (dragon->attackAnimationInProgress()) co_await NextFrame{};
    Shake(26);
    character->Play("Shiver");
    cat->Shiver();
    co_await Wait{kRoar};
}

// ---- The fight

Routine PlatformGameView::AttackBoss(int attacks) {
    constexpr double kLongestFlight = 2;
    running.hits = 0;
    character->Play("Attack");
    cannon->Attack(attacks, bossMultiAttackInterval);
    cat->Attack(attacks, bossMultiAttackInterval);
    double waited = 0;
    while (running.hits < attacks && waited < kLongestFlight + static_cast<float>(attacks) * bossMultiAttackInterval) {
        constexpr double kStep = .02;
        co_await Wait{kStep};
        waited += kStep;
    }
}
void PlatformGameView::OnBossHit() {
    if (running.isOver) return Shake(30);  // the last, golden ball
    ++running.hits;
    Shake(12 + 6 * static_cast<float>(running.hits));
    dragon->ShowHurt();
    hitText->SetText("-" + std::to_string(running.hits));
    hitMove->Play();  // first, as the end of the last hit's clip hides the text
    hitText->object->SetActive(true);
}
void PlatformGameView::FightBack() {
    dragon->FightBack();
    character->Play("Fall");
    cat->Shiver();
}

// ---- It is over

Routine PlatformGameView::PlayBossDestroyedAnimation() {
    constexpr double kUntilItSinks = 1.5, kUntilTheSkyClears = 1;
    running.isOver = true;
    dragon->ShowBossDestroyed();
    co_await Wait{kUntilItSinks};
    Shake(30);
    seaSplash->Play();
    co_await Wait{kUntilTheSkyClears};
    dragon->object->SetActive(false);
    scene->SetAnimation("Clear", false);
    character->Play("Celebrate", true);
    cat->ShowEndOfLevelAnimation();
    globalContext->musicPlayer->PlayAudio(levelMusicClip, true);
}

Routine PlatformGameView::PlayEndOfLevelAnimation() {
    constexpr double kShot = 1.2;
    cannon->ShowEndOfLevelAnimation();
    character->Play("Attack");
    co_await Wait{kShot};
    running.stage = Running::End;
    co_await character->Jump(platforms.back(), endPlace);
    character->Play("Celebrate", true);
}
Routine PlatformGameView::ShowEndOfLevelChest() {
    constexpr double kFall = .9, kOpen = .5;
    endOfLevelChest->object->SetActive(true);
    endOfLevelChest->SetAnimation("Appear", false);
    co_await Wait{kFall};
    Shake(16);
    endOfLevelChest->SetAnimation("Open", false);
    co_await Wait{kOpen};
}
