// Celebrates complete card sets, a page for each that paid energy. Everything is credited before it opens.
//
//     rootUI->Open<CardSetCompleteDialog>(completed, whenClosed);
#pragma once

#include "engine/core/Callback.h"
#include "game/cards/CardRules.h"
#include "ui/UIDialog.h"

class Animator;
class CustomButton;
class Image;
class Particles;
class Text;

class CardSetCompleteDialog final : public GameUIDialog {
    UI_COMPONENT(CardSetCompleteDialog, GameUIDialog)
public:
    static constexpr const char* kTemplate = "UI/Card/CardSetCompleteDialog";

    std::string GetDialogID() const override { return "CardSetCompleteDialog"; }
    void InitDependencies(GlobalContext& context) override;
    void OnClosed() override;

    void Init(const CardRules::CompletedSets& completed, Action whenClosed);

    // By the clips
    void ShowBonusInRewardAmount();
    void AnimateStars();
    void PlayRewardDustFX();

private:
    void AddPages(const CompletedCardSetInfo& set);
    void RefreshUI();
    void OnOKButtonPressed();
    Routine TurnPage();
    void End();
    bool IsEnergy(const CurrencyAmount& reward) const;
    bool IsEventRunning() const;

    Ref<Animator> animator;
    Ref<Object> cardSetRectTr, particleTargetRectTr;
    Ref<Image> cardSetImage;
    Ref<Text> cardSetName, rewardAmount;
    Ref<CustomButton> collectButton;
    Ref<Particles> dustFX;
    int numOfStarParticles = 5;

    struct Page {
        std::string cardSetId;
        Shared<CurrencyAmount> reward;  // empty: the set paid something else
        int64_t bonus = 0;              // of an event, on top
    };
    std::vector<Page> pages;
    HeldBack rewards;  // until they fly
    size_t rewardIndex = 0;
    Action onCardSetCompleteDialogClosed;
    Ref<GlobalContext> globalContext;
};
