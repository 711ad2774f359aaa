// A character that gives a quest, or speaks to the player: it stands about, now and then does something, and is glad
// when a wish comes true. It sits on a figure of content/ui/QuestGivers:
//
//     auto* baker = Instantiate<AnimatedQuestCharacter>(*prefabPool->LoadPrefab("QuestGivers/quest_cook"), place);
//     baker->NumMergeItemsChanged(1);
#pragma once

#include "engine/template/Fields.h"
#include "ui/effects/RandomValues.h"

class Character;

class AnimatedQuestCharacter final : public Component {
    UI_COMPONENT(AnimatedQuestCharacter, Component)
public:
    void Init();                            // for another quest
    void NumMergeItemsChanged(int change);  // how many of the wanted items have come, or gone
    void AllQuestItemsFound();
    void QuestClaimed();  // from then on nothing else moves it, until the next Init

protected:
    void OnCreated() override;
    void OnEnabled() override;

private:
    const std::string& IdleAnimation() const;
    void ShowIdle();
    void Cheer();
    Routine DoSomethingNowAndThen();

    std::string noItemsFoundAnim = "Idle", itemsFoundIdleAnim = "Wave", questCompletedAnimation = "Happy";
    RandomFloat randomAnimationInterval{4, 9};  // seconds

    Ref<Character> figure;
    int numMergeItemsFound = 0;
    bool questClaimed = false;
};
