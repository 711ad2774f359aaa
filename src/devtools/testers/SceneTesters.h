// Try one part of the game apart from the rest, by keys: "Testers" in the developers' console shows them.
#pragma once

#include "engine/template/Fields.h"

class AttackPetView;
class BlockAttackPetView;
class UIPositionAnimator;

class CharacterMessageTester final : public Component {  // a long conversation, at once
    UI_COMPONENT(CharacterMessageTester, Component)
public:
    static constexpr const char* kTemplate = "Samples/Testers/Conversation";

protected:
    void OnStart() override;
};

class PetTester final : public Component {  // 1 and 2: an attack; 3: the defence
    UI_COMPONENT(PetTester, Component)
public:
    static constexpr const char* kTemplate = "Samples/Testers/Pets";

protected:
    void OnFrame(float seconds) override;

private:
    void Attack(AttackPetView& pet);

    Ref<Object> targetTransform;
    Ref<AttackPetView> attackPet1, attackPet2;
    Ref<BlockAttackPetView> blockAttackPet;
    float zDepth = 90;
};

class SiblingIndexTester final : public Component {  // 0 to 9: its place among its neighbours
    UI_COMPONENT(SiblingIndexTester, Component)
public:
    static constexpr const char* kTemplate = "Samples/Testers/Order";

protected:
    void OnFrame(float seconds) override;

private:
    Ref<Object> testTransform;
};

class UIPositionAnimatorTester final : public Component {  // 1: from start to target; 2: to its size
    UI_COMPONENT(UIPositionAnimatorTester, Component)
public:
    static constexpr const char* kTemplate = "Samples/Testers/Flight";

protected:
    void OnFrame(float seconds) override;

private:
    Ref<Object> start, target;
    Ref<UIPositionAnimator> positionAnimator;
};
