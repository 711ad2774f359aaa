#include "devtools/testers/SceneTesters.h"

#include "engine/ui/Keyboard.h"
#include "game/pets/PetView.h"
#include "tutorial/CharacterConversationDialog.h"
#include "ui/RootUI.h"
#include "ui/effects/UIPositionAnimator.h"

UI_TEMPLATE(CharacterMessageTester)
UI_TEMPLATE(PetTester, targetTransform, attackPet1, attackPet2, blockAttackPet, zDepth)
UI_TEMPLATE(SiblingIndexTester, testTransform)
UI_TEMPLATE(UIPositionAnimatorTester, start, target, positionAnimator)

void CharacterMessageTester::OnStart() {
    constexpr int kRepeats = 4;
    RootUI& rootUI = *object->GetInParents<RootUI>();
    CharacterConversationDialog::Conversation messages;
    const auto say = [&](const char* speaker, const char* text) {
        CharacterMessageConfig& message = messages.Add();
        message.assetName = speaker;
        message.messageId = text;
    };
    for (int i = 0; i < kRepeats; ++i) {
        say("quest_builder", "Tutorial_Merge_1");
        say("quest_builder", "Tutorial_Merge_2");
        say("quest_girl", "Tutorial_Quest2_MergeLocked");
    }
    rootUI.Open<CharacterConversationDialog>(messages, Action());
    object->Destroy();  // all is said by the dialog
}

void PetTester::OnFrame(float) {
    if (Keyboard::WentDown(Key('1'))) Attack(*attackPet1);
    if (Keyboard::WentDown(Key('2'))) Attack(*attackPet2);
    if (!Keyboard::WentDown(Key('3'))) return;
    blockAttackPet->Show();
    StartRoutine(blockAttackPet->BlockAttack(false));
}
void PetTester::Attack(AttackPetView& pet) {
    pet.Show();
    StartRoutine(pet.AttackTarget({targetTransform->WorldRect().Center(), zDepth}));
}

void SiblingIndexTester::OnFrame(float) {
    for (int place = 0; place <= 9; ++place) {
        if (Keyboard::WentDown(static_cast<Key>('0' + place))) testTransform->SetSiblingIndex(place);
    }
}

void UIPositionAnimatorTester::OnFrame(float) {
    constexpr float kSizeSeconds = 1;
    if (Keyboard::WentDown(Key('1'))) {
        positionAnimator->AnimateBetweenTransforms(*start, *target);
    }
    if (Keyboard::WentDown(Key('2'))) {
        positionAnimator->SetPosition(start->WorldRect().Center());
        positionAnimator->AnimateSize(*target, kSizeSeconds);
    }
}
