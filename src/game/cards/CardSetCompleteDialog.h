// Celebrates complete card sets, a page for each. Everything is credited before it opens.
//
//     rootUI->Open<CardSetCompleteDialog>(completed, whenClosed);
#pragma once

#include "engine/core/Callback.h"
#include "game/cards/CardActions.h"
#include "model/PlayerCurrencyService.h"
#include "ui/UIDialog.h"

class CurrencyDisplay;
class CustomButton;
class Image;
class Particles;
class Text;

class CardSetCompleteDialog final : public AnimatedDialog {
    UI_COMPONENT(CardSetCompleteDialog, AnimatedDialog)
public:
    static constexpr const char* kTemplate = "UI/Card/CardSetCompleteDialog";

    void OnClosed() override;

    void Init(const CardActions::CompletedSets& completed, Action whenClosed);

    // Called by the animation clips
    void ShowBonusInRewardAmount();
    void AnimateStars();
    void PlayRewardDustFX();

private:
    void RefreshUI();
    void ShowAmounts(const CurrencyList& amounts);
    void OnOKButtonPressed();
    Routine TurnPage();
    void End();

    Ref<Object> cardSetRectTr, particleTargetRectTr;
    Ref<Image> cardSetImage;
    Ref<Text> cardSetName;
    std::vector<Ref<CurrencyDisplay>> rewardDisplays;
    Ref<CustomButton> collectButton;
    Ref<Particles> dustFX;

    struct Page {
        std::string cardSetId;
        CurrencyList rewards, withBonus;
        bool hasBonus;  // of an event
    };
    std::vector<Page> pages;
    HeldBack rewards;  // until they fly
    size_t rewardIndex = 0;
    Action onCardSetCompleteDialogClosed;
};
