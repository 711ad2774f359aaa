#include "ui/effects/AnimatedQuestCharacter.h"

#include "engine/device/Random.h"
#include "engine/motion/Calm.h"
#include "engine/motion/Character.h"

UI_TEMPLATE(AnimatedQuestCharacter, noItemsFoundAnim, itemsFoundIdleAnim, questCompletedAnimation,
            randomAnimationInterval)

void AnimatedQuestCharacter::OnCreated() {
    figure = object->Get<Character>();
}
void AnimatedQuestCharacter::OnEnabled() {
    StartRoutine(DoSomethingNowAndThen());
}

void AnimatedQuestCharacter::Init() {
    questClaimed = false;
    numMergeItemsFound = 0;
    ShowIdle();
    figure->SetTime(Random::Float(0, figure->Duration(IdleAnimation()), Random::Look));  // several do not move in step
}

const std::string& AnimatedQuestCharacter::IdleAnimation() const {
    return numMergeItemsFound > 0 ? itemsFoundIdleAnim : noItemsFoundAnim;
}
void AnimatedQuestCharacter::ShowIdle() {
    figure->SetAnimation(IdleAnimation(), true);
}

void AnimatedQuestCharacter::NumMergeItemsChanged(int change) {
    const bool hadSome = numMergeItemsFound > 0;
    numMergeItemsFound = std::max(0, numMergeItemsFound + change);
    if (!questClaimed && hadSome != (numMergeItemsFound > 0)) ShowIdle();
}
void AnimatedQuestCharacter::AllQuestItemsFound() {
    if (!questClaimed) Cheer();
}
void AnimatedQuestCharacter::QuestClaimed() {
    if (!std::exchange(questClaimed, true)) Cheer();
}
void AnimatedQuestCharacter::Cheer() {
    figure->SetAnimation(questCompletedAnimation, false);
    figure->AddAnimation(itemsFoundIdleAnim, true);
}

Routine AnimatedQuestCharacter::DoSomethingNowAndThen() {
    const char* const all[] = {"Wave", "Work", "Happy"};
    while (true) {
        const double seconds = randomAnimationInterval.GetNewValue();
        co_await Wait{seconds};
        if (questClaimed || numMergeItemsFound > 0 || Calm::Pace() == 0) continue;
        figure->SetAnimation(all[Random::Below(static_cast<int>(std::size(all)), Random::Look)], false);
        figure->AddAnimation(noItemsFoundAnim, true);
    }
}
