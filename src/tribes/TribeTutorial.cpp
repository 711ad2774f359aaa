// Tribes are announced on the land that opens them; their icon flies to their page's button, which the player is shown.
#include "analytics/AnalyticsHelper.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "config/GameConfigConstants.h"
#include "schema/config.h"
#include "schema/tribes.h"
#include "tutorial/TriggeredTutorialStage.h"
#include "ui/FeatureUnlockedDialog.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/NavigationBar.h"

class TribeUnlockedDialog final : public FeatureUnlockedDialog {
    UI_COMPONENT(TribeUnlockedDialog, FeatureUnlockedDialog)
    Object* FeatureButton() const override {
        const MainDialog* main = globalContext->rootUI->GetMainDialog();
        const NavigationBarButton* button =
            main ? main->navigationBar().GetButtonByType(MainDialogPageType::Tribe) : nullptr;
        return button ? button->object : nullptr;
    }
};
UI_TEMPLATE(TribeUnlockedDialog)

namespace {

class TribeTutorialStage final : public UnlockedFeatureTriggeredTutorialStage {
public:
    using UnlockedFeatureTriggeredTutorialStage::UnlockedFeatureTriggeredTutorialStage;
    std::string tutorialFlag() const override { return "UnlockTribes"; }
    Routine RunTutorial() override;

protected:
    std::string messageKey1() const override { return "Tutorial_TribesUnlocked_Message"; }
    int32_t featureUnlockLevel() const override { return globalContext.Config().root->tribeConfig->requiredLandLevel; }
    std::string dialogPath() const override { return GameConfigConstants::TribesUnlockedDialogPath; }
    bool ComesLaterToo() const override { return true; }
};

Routine TribeTutorialStage::RunTutorial() {
    speaker = "quest_king";
    co_await UnlockedFeatureTriggeredTutorialStage::RunTutorial();
    globalContext.analyticsHelper->LogPassiveTutorialStep("TribeTutorial");
    const bool isThere = co_await GoTo(MainDialogPageType::Tribe);
    const std::string text =
        globalContext.localisation->GetFormattedTranslation("Tutorial_Tribes_TribeCoin", Markup{IconOf("TribeCoin")});
    if (isThere) co_await Say(text);
    globalContext.analyticsHelper->LogPassiveTutorialStep("TribeTutorialEnd");
}

}  // namespace
TRIGGERED_TUTORIAL(4, TribeTutorialStage)
