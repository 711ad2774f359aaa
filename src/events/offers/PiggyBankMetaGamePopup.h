// How full the piggy bank is, what is inside, and its price. Who buys it sees it burst.
#pragma once

#include "schema/events.h"
#include "ui/UIPopup.h"
#include "ui/currency/HeldBack.h"

class CurrencyDisplay;
class EndTimeDisplay;
class GraphicChanger;
class SliderController;

// A goal on the bar: what it pays.
class PiggyBankGoalUI final : public Component {
    UI_COMPONENT(PiggyBankGoalUI, Component)
public:
    void Init(GlobalContext& context, const PiggyBankGoal& goal, int32_t finalGoalValue);

private:
    Ref<CurrencyDisplay> rewardDisplay;
};

class PiggyBankMetaGamePopup final : public UIPopup {
    UI_COMPONENT(PiggyBankMetaGamePopup, UIPopup)
public:
    void Init(const PiggyBankMetaGameTemplate& event);

    void OnBackgroundClicked() override { Close(); }
    bool CanBeClosed() const override { return !isBreaking; }

    void OnBroken();  // called by the clip

private:
    void ShowContents();
    void ShowBar();
    Routine ShowPrice();
    void OnEventOver();
    void OnConfirmClicked();
    void OnPurchased();

    MetaGameProgress& Progress() const;

    Ref<Animator> animator;
    Ref<EndTimeDisplay> endTimeDisplay;
    Ref<Text> collectionText, maxGoalText, currentPointsText;
    Ref<SliderController> progressBar;
    Ref<Object> valueIndicator, contentsObject;
    Ref<CurrencyDisplay> contentsDisplay;
    Ref<GraphicChanger> fullGraphicChanger;
    std::vector<Ref<PiggyBankGoalUI>> goalMarkers;
    Ref<CustomButton> confirmButton;

    Shared<PiggyBankMetaGameTemplate> piggyBank;
    Shared<CurrencyAmount> bought;
    HeldBack waiting;             // until the bank is broken
    int32_t piggyBankPoints = 0;  // no more than fit in
    bool isBreaking = false;
};
