#include "game/daily/SurveyDialog.h"

#include "analytics/AnalyticsHelper.h"
#include "analytics/PlayerSurvey.h"
#include "config/GameConfig.h"
#include "engine/core/After.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Button.h"
#include "game/lands/LandViewPage.h"
#include "model/CurrencyHelper.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/currency/CurrencyDisplay.h"

UI_TEMPLATE(SurveyDialog, rewardCurrencyDisplay, confirmButton)
UI_TEMPLATE(SurveyOpener, animationPlayer, canvasGroup, rootObject)

// ---- The invitation

Shared<CurrencyAmount> SurveyDialog::GetReward() const {
    constexpr int64_t kUsualEnergy = 50;
    const GameConfig& config = globalContext->Config();
    const std::string key = globalContext->analyticsHelper->survey().GetNextSurveyKey();
    const Survey* survey = config.root->surveyConfig ? config.root->surveyConfig->surveys.Find(key) : nullptr;
    const CurrencyAmount* reward =
        survey ? config.GetRewardKeyCurrencyAmount(survey->rewardKey, globalContext->LandNumber()) : nullptr;
    if (reward) return reward->Clone();
    return protobuf::Make<CurrencyAmount>(CurrencyHelper::CurrencyTemplateId(CurrencyType::Energy), kUsualEnergy);
}

void SurveyDialog::Init() {
    confirmButton->SetAction<&SurveyDialog::ShowSurvey>(this);
    rewardCurrencyDisplay->InitDependencies(*globalContext);
    rewardCurrencyDisplay->ShowCurrency(
        *GetReward(),
        {.iconPrefix = "inventory_", .addCurrencyName = true, .showSingleAmount = true, .showAnimation = true});
}

void SurveyDialog::ShowSurvey() {
    Close();
    globalContext->analyticsHelper->survey().ShowSurvey();
}

// ---- Its button

void SurveyOpener::InitDialogOpener() {
    DialogOpener::InitDialogOpener(Action::To<&SurveyOpener::OnSurveyButtonClicked>(this));
    rootObject->SetActive(false);
    globalContext->analyticsHelper->survey().onChecked.Add<&SurveyOpener::ShowButton>(this);
}

void SurveyOpener::OnSurveyButtonClicked() {
    globalContext->rootUI->Open<SurveyDialog>();
}

void SurveyOpener::ShowButton(bool wanted) {
    const MainDialog* main = globalContext->rootUI->GetMainDialog();
    const bool isLandPage = main && main->CurrentPageType() == MainDialogPageType::Land;
    const auto* land = isLandPage ? main->GetPage<LandViewPage>() : nullptr;
    const bool show = wanted && land && !land->IsShowingLandComplete();
    if (show != visible) Move(show);
    if (!wanted) SettleDown();
}

void SurveyOpener::Move(bool show) {
    visible = show;
    GetButton()->SetInteractable(show);
    rootObject->SetActive(true);
    const char* clip = show ? "Show" : "Hide";
    animationPlayer->Play(clip);
    const SimpleAnimationState* state = animationPlayer->GetClip(clip);
    if (AcceptsRoutines() && state) {
        StartRoutine(After(Wait{state->SpeedAdjustedLength()}, Action::To<&SurveyOpener::SettleDown>(this)));
    } else {
        SettleDown();
    }
}
void SurveyOpener::SettleDown() {
    rootObject->SetActive(visible);
}
