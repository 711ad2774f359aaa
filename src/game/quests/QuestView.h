// A card of the quest strip: who wants something, what it is and which of it is on the board, and what it pays. It can
// be delivered once all of it is there.
#pragma once

#include "engine/core/Callback.h"
#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "schema/quests.h"

class AnimatedQuestCharacter;
class CurrencyDisplay;
class GlobalContext;
class MergeItemDisplay;

// One of the wanted items.
class QuestItemDisplay final : public Component {
    UI_COMPONENT(QuestItemDisplay, Component)
public:
    void Init(GlobalContext& context, const std::string& groupIdAndLevel);
    const std::string& ItemId() const { return itemId; }
    void SetPresent(bool isOnBoard);
    bool IsPresent() const { return requiredByQuestObject->IsActive(); }

private:
    void OnClicked();

    Ref<MergeItemDisplay> mergeItemDisplay;
    Ref<Object> requiredByQuestObject;

    Ref<GlobalContext> globalContext;
    std::string itemId;
};

class QuestView final : public Component {
    UI_COMPONENT(QuestView, Component)
public:
    Event<QuestView&> onCompleteQuestButtonClicked;

    void Init(GlobalContext& context, const Shared<QuestTemplate>& wanted);
    const QuestTemplate& Quest() const { return *quest; }
    CustomButton& completeQuestButton() const { return *m_CompleteQuestButton; }

    void SetMergeItemPresent(std::string_view groupIdAndLevel, int numberPresent);
    void SetComplete(bool isComplete);
    bool IsComplete() const { return complete; }
    void SetBonusCoins(int64_t coins);  // of the player's pet; 0: none
    void PulseQuestPetIcon();
    Vec2 GetItemViewPosition(std::string_view groupIdAndLevel, int index) const;  // the card's own if there is none

    void SlideFrom(float worldX);  // moves it to its new place from there, or from where it is seen on its way
    void PlayAppearAnimation();
    void PlayHideAnimation(Action whenGone);  // after the delivery; then it destroys itself
    bool IsHiding() const { return hiding; }
    bool IsComingOrGoing() const;

protected:
    void OnAnimate(float seconds) override;

private:
    void ShowRewards(GlobalContext& context);
    void ShowGiver(const GlobalContext& context);
    void OnDeliverClicked();

    Ref<Object> mergeItemDisplayParent, questRewardDisplayParent, animatedCharacterParent, questPetBadge, claimGlow,
        card, claimRewardParent;
    std::vector<Ref<Object>> typeLooks;  // by QuestBackgroundType
    Template<QuestItemDisplay> itemDisplayTemplate;
    Template<CurrencyDisplay> rewardDisplayTemplate, claimRewardTemplate;
    Ref<Text> bonusCoinText, shieldReplacementText, claimShieldText;
    Ref<CustomButton> m_CompleteQuestButton;
    Ref<SimpleAnimation> cardMoves, questPetBadgeAnimation;
    Sound questCompleteAudio;

    Shared<QuestTemplate> quest;
    std::vector<Ref<QuestItemDisplay>> itemDisplays;
    Ref<AnimatedQuestCharacter> questGiverCharacter;
    bool complete = false, hiding = false;
};
