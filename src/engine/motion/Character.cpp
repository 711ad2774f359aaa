#include "engine/motion/Character.h"

#include "engine/template/Fields.h"
#include "engine/ui/Animator.h"

UI_TEMPLATE(Character, animator)
UI_TRIGGERS(Character, animator, {"*", {}})

void Character::SetAnimation(std::string_view name, bool loop) {
    running.queue.clear();
    animator->Play(name, loop);
    running.rounds = animator->Rounds();
}

void Character::AddAnimation(std::string_view name, bool loop) {
    running.queue.push_back({std::string(name), loop});
}

void Character::Clear() {
    running.queue.clear();
    animator->Stop();
}

float Character::Duration(std::string_view name) const {
    return animator->LengthOf(name);
}
std::string_view Character::CurrentAnimation() const {
    return animator->CurrentClip();
}
void Character::SetSpeed(float factor) {
    animator->SetSpeed(factor);
}
void Character::SetTime(float seconds) {
    animator->SetTime(seconds);
}

void Character::OnAnimate(float) {
    const bool cameToItsEnd = animator->Rounds() != running.rounds;
    running.rounds = animator->Rounds();
    if (running.queue.empty() || (!cameToItsEnd && !animator->IsOver())) return;
    const Next next = std::move(running.queue.front());
    running.queue.erase(running.queue.begin());
    animator->Play(next.name, next.loop);
}
