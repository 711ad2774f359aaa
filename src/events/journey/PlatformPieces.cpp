#include "events/journey/PlatformPieces.h"

#include <cmath>

#include "engine/device/Random.h"
#include "engine/device/Time.h"
#include "engine/motion/Calm.h"
#include "engine/motion/Character.h"
#include "engine/motion/Particles.h"
#include "engine/ui/Widgets.h"
#include "ui/currency/CurrencyDisplay.h"

UI_TEMPLATE(PlatformRewardView, actor, prize)
UI_TEMPLATE(PlatformGamePlatform, picture, sprites, rewardParent, splash, landAudio)
UI_TEMPLATE(PlatformGameCharacter, actor, periodicAnimationKeys, periodicAnimationInterval)

void Pastimes::Begin(RandomFloat& interval) {
    untilNext = interval.GetNewValue();
    done = 0;
}
std::optional<std::string> Pastimes::Next(float seconds, const TriggerNames& animations, RandomFloat& interval) {
    constexpr int kMost = 2;
    if (done >= kMost || animations.all.empty() || (untilNext -= seconds) > 0) return {};
    ++done;
    untilNext = interval.GetNewValue();
    return animations.all[Random::Below(static_cast<int>(animations.all.size()), Random::Look)];
}

// ---- A prize

void PlatformRewardView::ShowPrize(GlobalContext& context, const CurrencyAmount& amount) {
    CurrencyDisplay* display = prize.get();
    if (!display) return;
    display->InitDependencies(context);
    display->ShowCurrency(amount, {.iconPrefix = "inventory_", .showSingleAmount = true});
}
void PlatformRewardView::CollectReward() {
    actor->SetAnimation("Open", false);
}
void PlatformRewardView::Disappear() {
    actor->SetAnimation("Gone", false);
}

// ---- A floe

void PlatformGamePlatform::Init(int number, Vec2 place, bool characterOnIt) {
    running.number = number;
    running.place = place;
    running.isLoaded = characterOnIt;
    running.time = Random::Float(0, 10, Random::Look);  // each has its own swell
    const int choices = static_cast<int>(sprites.all.size());
    if (choices > 0) picture->SetSprite(sprites.all[Random::Below(choices, Random::Look)]);
    OnFrame(0);
}
PlatformRewardView& PlatformGamePlatform::SetPlatformRewards(const Template<PlatformRewardView>& reward,
                                                             const Sprite& look, Vec2 besideIt) {
    running.standing = besideIt;
    rewardParent->DestroyChildren();
    platformRewardView = reward.Instantiate(rewardParent.get());
    if (look && !sprites.all.empty()) picture->SetSprite(look);
    return *platformRewardView;
}

// A spring that the hero's weight pushes down, on a sea that is still only while nobody is there.
void PlatformGamePlatform::OnFrame(float seconds) {
    constexpr float kStiffness = 170, kDamping = 8, kLoadedDepth = 13, kSwell = 5;
    constexpr float kLongestStep = 1 / 30.f;
    running.time += seconds * Calm::Pace();
    for (float left = seconds; left > 0; left -= kLongestStep) {
        const float step = std::min(left, kLongestStep), rest = running.isLoaded ? -kLoadedDepth : 0;
        running.velocity -= (kStiffness * (running.sink - rest) + kDamping * running.velocity) * step;
        running.sink += running.velocity * step;
    }
    const float swell = kSwell * std::sin(running.time * 1.7f);
    object->SetPosition(running.place + Vec2{0, running.sink + swell});
    object->SetRotation(.7f * std::sin(running.time * 1.1f + 1));
}
Vec2 PlatformGamePlatform::Standing() const {
    return object->GetPlacement().position + running.standing;
}

void PlatformGamePlatform::CharacterLandedOnPlatform() {
    constexpr float kPush = 300;  // units a second
    running.isLoaded = true;
    running.velocity -= kPush;
    splash->Play();
    Sounds::Play(landAudio);
}

void PlatformGamePlatform::CollectReward() {
    if (platformRewardView) platformRewardView->CollectReward();
}
void PlatformGamePlatform::RemoveRewardsAfterCollection() {
    if (platformRewardView) platformRewardView->Disappear();
}

// ---- The hero

void PlatformGameCharacter::StandOn(PlatformGamePlatform& platform, Vec2 beside) {
    running.platform = &platform;
    running.beside = beside;
    running.pastimes.Begin(periodicAnimationInterval);
    OnFrame(0);
}
void PlatformGameCharacter::Play(std::string_view animation, bool loop) {
    actor->SetAnimation(animation, loop);
}
Vec2 PlatformGameCharacter::Place() const {
    return object->GetPlacement().position;
}

Routine PlatformGameCharacter::Jump(Ref<PlatformGamePlatform> platform, Vec2 beside) {
    constexpr float kSeconds = .42f;  // one round of the actor's clip Jump
    const Vec2 start = Place();
    running.isJumping = true;
    if (running.platform && running.platform != platform) running.platform->CharacterLeftPlatform();
    Play("Jump", true);
    for (float part = 0; part < 1;) {
        co_await NextFrame{};
        part = std::min(1.f, part + Time::FramePart(kSeconds));
        object->SetPosition(start + (platform->Standing() + beside - start) * part);
    }
    running.isJumping = false;
    StandOn(*platform, beside);
    platform->CharacterLandedOnPlatform();
}
void PlatformGameCharacter::Land() {
    Play("Land");
}

void PlatformGameCharacter::OnFrame(float seconds) {
    if (running.isJumping || !running.platform) return;
    object->SetPosition(running.platform->Standing() + running.beside);
    if (running.isFighting || actor->CurrentAnimation() != "Idle") return;
    if (const auto next = running.pastimes.Next(seconds, periodicAnimationKeys, periodicAnimationInterval)) Play(*next);
}
