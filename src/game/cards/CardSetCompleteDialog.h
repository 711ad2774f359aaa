// Celebrates complete card sets, a page for each that paid energy. Everything is credited before it opens.
//
//     rootUI->ShowDialogByDefault<CardSetCompleteDialog>("UI/Card/CardSetCompleteDialog")->Init(completed, whenClosed);
#pragma once

#include "engine/core/Callback.h"
#include "schema/land_requests.h"
#include "ui/UIDialog.h"

class Animator;
class CustomButton;
class Image;
class Text;

class CardSetCompleteDialog final : public GameUIDialog {
    UI_COMPONENT(CardSetCompleteDialog, GameUIDialog)
public:
    std::string GetDialogID() const override { return "CardSetCompleteDialog"; }
    void InitDependencies(GlobalContext& context) override;
    void OnClosed() override;

    void Init(const protobuf::MessageList<CompletedCardSetInfo>& completed, Action whenClosed);

    // By the clips
    void ShowBonusInRewardAmount();
    void AnimateStars();

private:
    void SetBonusRewards(const protobuf::MessageList<CurrencyAmount>& bonusRewards);
    void RefreshUI();
    void OnOKButtonPressed();
    bool IsEnergy(const CurrencyAmount& reward) const;

    Ref<Animator> animator;
    Ref<Object> cardSetRectTr, particleTargetRectTr;
    Ref<Image> cardSetImage;
    Ref<Text> cardSetName, rewardAmount;
    Ref<CustomButton> collectButton;
    int numOfStarParticles = 5;

    struct Page {
        std::string cardSetId;
        Shared<CurrencyAmount> reward;  // empty: the set paid something else
    };
    std::vector<Page> pages;
    protobuf::MessageList<CurrencyAmount> bonuses;
    size_t rewardIndex = 0;
    Action onCardSetCompleteDialogClosed;
    Ref<GlobalContext> globalContext;
};
