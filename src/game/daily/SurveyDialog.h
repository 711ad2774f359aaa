// Asks the player for an opinion, and tells what it is worth; the questions are on a web page.
#pragma once

#include "engine/template/Fields.h"
#include "ui/DialogOpener.h"
#include "ui/UIPopup.h"

class CurrencyDisplay;

class SurveyDialog final : public UIPopup {
    UI_COMPONENT(SurveyDialog, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/SurveyDialog";

    void Init();

private:
    void ShowSurvey();
    Shared<CurrencyAmount> GetReward() const;

    Ref<CurrencyDisplay> rewardCurrencyDisplay;
    Ref<CustomButton> confirmButton;
};

// Its button on the land page, while a survey is due and no land is being celebrated.
class SurveyOpener final : public DialogOpener {
    UI_COMPONENT(SurveyOpener, DialogOpener)
public:
    void Refresh() override {}  // ShowButton hears of each check
    void ShowButton(bool wanted);
    bool IsVisible() const { return visible; }

protected:
    void OnDisabled() override { SettleDown(); }

private:
    void InitDialogOpener() override;
    void OnSurveyButtonClicked();
    void Move(bool show);
    void SettleDown();

    Ref<SimpleAnimation> animationPlayer;  // clips: hide, show
    Ref<Group> canvasGroup;
    Ref<Object> rootObject;

    bool visible = false;
};
