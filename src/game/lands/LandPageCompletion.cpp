// The land page when all is built: the celebration, and the way on.
#include "analytics/AnalyticsHelper.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "game/lands/LandCelebration.h"
#include "game/lands/LandViewMetaGameDisplayManager.h"
#include "game/lands/LandViewPage.h"
#include "model/PlayerService.h"
#include "social/base/FacebookService.h"
#include "ui/ComingSoonPopup.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/main/MainMenu.h"
#include "ui/rewards/ShowRewards.h"

bool LandViewPage::IsLandComplete() const {
    return PlayerService::IsLandCompleted(Progress().landNumber, Progress(), globalContext->Config());
}
bool LandViewPage::HasNextLand() const {
    return globalContext->Config().GetNextLandTemplate(Progress().landNumber) != nullptr;
}

bool LandViewPage::IsShowingLandComplete() const {
    return celebration->IsShown();
}

// On the last land there is a party only when it has just been completed, as nothing else would end it.
void LandViewPage::RefreshLandCompleted(bool isJustBuilt) {
    const bool isComplete = IsLandComplete(), wasShown = celebration->IsShown();
    ShowMenuButton();
    if (isComplete != wasShown) animator->SetBool("landCompleted", isComplete);
    if (isComplete) {
        if (!isJustBuilt && !wasShown && !HasNextLand()) celebration->CalmDown();
        celebration->Begin(IsSeen());
        celebration->NextButton().SetInteractable(HasNextLand());
    } else {
        celebration->End();
    }
    globalContext->analyticsHelper->SurveyCheckShowButton(false, false);
}

// Once the land is complete, the player can only go on to the next one, from the moment in which the last step is paid.
void LandViewPage::ShowMenuButton() {
    const bool isHeld = IsLandComplete() && HasNextLand();
    mainDialog->mainMenu().SetMenuButtonVisible(!IsSeen() || !isHeld);
    m_MapButton->SetInteractable(!isHeld);
}

void LandViewPage::OnNavigationButtonClicked(MainDialogPageType clicked, MainDialogPageType previous, bool changed) {
    if (changed || clicked == previous || !IsSeen() || !IsLandComplete() || !HasNextLand()) return;
    mainDialog->ShowMessage(globalContext->localisation->GetTranslation("LandViewPage_NextLandFirst"));
}

// The last land pays its prizes at once, and they cover it: the party comes after them, and then the news that more
// lands will come.
Routine LandViewPage::Celebrate() {
    constexpr double kPartySeconds = 4;
    while (!HasNextLand() && AreRewardsShown(*globalContext)) co_await NextFrame{};
    if (celebration->IsShown()) co_return;  // the last step and a repair have ended together
    RefreshLandCompleted(true);
    if (HasNextLand()) co_return;
    co_await Wait{kPartySeconds};
    while (globalContext->rootUI->IsPopupOpen()) co_await NextFrame{};
    if (!celebration->IsCalm()) ShowThatMoreWillCome();  // it is calm once the player has been told
}

void LandViewPage::ShowThatMoreWillCome() {
    if (HasNextLand()) return;
    const OpenPopupAction open(this, [this](const Action& whenClosed) {
        auto* popup = globalContext->rootUI->Open<ComingSoonPopup>();
        if (!popup) return;
        popup->AddCloseAction(Action::To<&LandCelebration::CalmDown>(celebration.get()));
        popup->AddCloseAction(whenClosed);
    });
    globalContext->dialogQueue->AddPopupToQueueForPage(open, MainDialogPageType::Land);
}

void LandViewPage::AttemptShareOnFacebook() {
    globalContext->facebookService->Share(globalContext->localisation->GetTranslation("Facebook_ShareMoveLand"));
}

void LandViewPage::ShowLandMetaGameBonusAnimationIfNeeded() {
    landPageMetaGameUpdater->ShowLandMetaGameBonusAnimationIfNeeded();
}
