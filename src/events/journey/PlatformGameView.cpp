#include "events/journey/PlatformGameView.h"

#include <cmath>

#include "app/GlobalContext.h"
#include "engine/core/Contains.h"
#include "engine/motion/Particles.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/template/Values.h"
#include "engine/ui/Widgets.h"
#include "events/base/EventRun.h"
#include "events/journey/PlatformActions.h"
#include "schema/event_games.h"
#include "schema/progress.h"

UI_TEMPLATE(PlatformGameView, scene, farLayer, nearLayer, surfLayer, board, platformParent, rays, fightPlaces,
            firstPlatform, platform, lastPlatform, prizeRewardView, giftRewardView, prizeLook, giftLook, character,
            cannon, cat, dragon, seaSplash, hitText, hitMove, endOfLevelChest, besideGift, fightingPlace, endPlace,
            levelMusicClip, bossMusicClip, spaceBetweenPlatforms, bossMultiAttackInterval)

static constexpr float kLookAhead = 120, kZoom = .82f, kFightZoom = .88f, kEndZoom = 1.1f;

// ---- The way

void PlatformGameView::Init(GlobalContext& context, const PlatformMetaGameTemplate& event) {
    if (!globalContext) {
        running.far = farLayer->GetPlacement().position;
        running.near = nearLayer->GetPlacement().position;
        running.surf = surfLayer->GetPlacement().position;
        running.board = board->GetPlacement().position;
        cannon->onHit.Add<&PlatformGameView::OnBossHit>(this);
        hitMove->onAnimationEnd.Add({this, [this] { hitText->object->SetActive(false); }});
    }
    globalContext = &context;
    const int32_t position = PlatformActions::Position(context, event);
    BuildPlatforms(event, position);
    PlatformGamePlatform& here = *GetPlatform(PlatformGame::GetPlatformNumber(event, position));
    character->StandOn(here);
    // The camera begins one platform further on, and its first look goes back to the hero.
    running.camera.UpdateWithoutSmoothing({here.Standing().x + kLookAhead + spaceBetweenPlatforms, kZoom});
    if (PlatformGame::HasReachedBoss(event, position)) InitBossMode();
    PlaceCamera();
}

void PlatformGameView::BuildPlatforms(const PlatformMetaGameTemplate& event, int32_t position) {
    platformParent->DestroyChildren();
    platforms.clear();
    const auto& paid = ProgressOf(*globalContext, event).roundsProgress;
    for (int32_t n = 0; n <= event.totalPlatformAmount; ++n) {
        const auto& kind = n == event.totalPlatformAmount ? lastPlatform : n == 0 ? firstPlatform : platform;
        const Ref made = kind.Instantiate(platformParent.get());
        platforms.emplace_back(made.get());
        made->Init(n, {spaceBetweenPlatforms * static_cast<float>(n), 0},
                   n == PlatformGame::GetPlatformNumber(event, position));
        const MetaGameReward* reward = event.passPlatformRewards.Find(n);
        if (reward && !Contains(paid, n)) PutReward(*made, event, *reward);
    }
}
void PlatformGameView::PutReward(PlatformGamePlatform& place, const PlatformMetaGameTemplate& event,
                                 const MetaGameReward& reward) {
    const CurrencyList amounts = PlatformActions::RewardsOf(*globalContext, event, reward);
    if (amounts.size() == 1) {
        place.SetPlatformRewards(prizeRewardView, prizeLook).ShowPrize(*globalContext, amounts[0]);
    } else {
        place.SetPlatformRewards(giftRewardView, giftLook, besideGift);
    }
}
PlatformGamePlatform* PlatformGameView::GetPlatform(int number) const {
    return number >= 0 && number < static_cast<int>(platforms.size()) ? platforms[number].get() : nullptr;
}

bool PlatformGameView::InteractionEnabled() const {
    return !character->isMovingBetweenPlatforms() && !cannon->attackAnimationInProgress() &&
           !cat->attackAnimationInProgress();
}

Routine PlatformGameView::JumpTo(int number) {
    const Ref next = GetPlatform(number);
    if (!next) co_return;
    rays->SetActive(false);
    Routine jump = character->Jump(next.get(), {});
    co_await std::move(jump);
}
void PlatformGameView::EndJump(bool isGlad) {
    rays->SetActive(isGlad);
    if (isGlad) {
        character->Play("Celebrate", true);
    } else {
        character->Land();
    }
}

// ---- The camera

PlatformGameView::Camera PlatformGameView::WantedCamera() const {
    const float hero = character->Place().x;
    if (running.stage == Running::Way) return {hero + kLookAhead, kZoom};
    const float last = platforms.back()->Standing().x;
    constexpr float kFight = 413, kChest = 151;  // what is in the middle, from where the last platform begins
    return running.stage == Running::Fight ? Camera{last + kFight, kFightZoom} : Camera{last + kChest, kEndZoom};
}

void PlatformGameView::OnFrame(float seconds) {
    running.time += seconds;
    running.shake = std::max(0.f, running.shake - 90 * seconds);
}
void PlatformGameView::OnLateFrame(float) {
    if (!globalContext) return;
    const Camera wanted = WantedCamera();
    running.camera.UpdateValue({wanted.x, wanted.zoom});
    PlaceCamera();
}

void PlatformGameView::PlaceCamera() {
    constexpr float kRepeat = 1080;  // the layers' pictures repeat after it
    const Vec2 camera = running.camera.smoothedValue;
    const float width = object->Size().x;
    const Vec2 shake{running.shake * std::sin(running.time * 71), running.shake * std::sin(running.time * 53)};
    board->SetScale(camera.y);
    board->SetPosition(Vec2{width / 2 - camera.x * camera.y, running.board.y} + shake);
    const float way = camera.x * kZoom;
    const auto scroll = [&](Object& layer, Vec2 laidOut, float part) {
        layer.SetPosition({laidOut.x - std::fmod(way * part + kRepeat, kRepeat), laidOut.y + shake.y * part});
    };
    scroll(*farLayer, running.far, .1f);
    scroll(*nearLayer, running.near, .3f);
    scroll(*surfLayer, running.surf, 1);
    const float seen = width / 2 / camera.y + 2 * spaceBetweenPlatforms;
    for (const auto& floe : platforms) floe->object->SetActive(std::abs(floe->Standing().x - camera.x) < seen);
}
