#include "game/combat/PeaceShieldDialogs.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfigConstants.h"
#include "engine/ui/Button.h"
#include "model/PlayerHelper.h"
#include "schema/combat.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "tutorial/TriggeredTutorialStage.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/PeaceShieldStatusUI.h"

UI_TEMPLATE(PeaceShieldActivationDialog)
UI_TEMPLATE(PeaceShieldUnlockedDialog, buyButton)

void PeaceShieldUnlockedDialog::Init() {
    const LocalisationRepository& texts = *globalContext->localisation;
    const int hours = globalContext->Config().root->peaceShieldConfig->peaceShieldUnitHours;
    FeatureUnlockedDialog::Init(texts.GetCurrencyName(CurrencyType::PeaceShield, 1),
                                texts.GetFormattedTranslation("PeaceShieldUnlockDialog_Description1", hours) + "\n" +
                                    texts.GetTranslation("PeaceShieldUnlockDialog_Description2"));
    buyButton->SetAction<&PeaceShieldUnlockedDialog::OnBuyClicked>(this);
}

// On a page without shields they are found in the backpack.
Object* PeaceShieldUnlockedDialog::FeatureButton() const {
    const MainDialog* main = globalContext->rootUI->GetMainDialog();
    Object* button = main ? &main->peaceShieldDisplay().ActivateShieldButton() : nullptr;
    return button && button->IsActiveInTree() ? button : FeatureUnlockedDialog::FeatureButton();
}

void PeaceShieldUnlockedDialog::Close() {
    buyButton->SetInteractable(false);
    FeatureUnlockedDialog::Close();
}
void PeaceShieldUnlockedDialog::OnBuyClicked() {
    openShopAfterClose = !HasJustOpened();
    OnCloseClicked();
}
void PeaceShieldUnlockedDialog::OnClosed() {
    FeatureUnlockedDialog::OnClosed();
    MainDialog* main = globalContext->rootUI->GetMainDialog();
    if (openShopAfterClose && main) main->GoToShop(CurrencyType::PeaceShield);
}

namespace {

// Players who are beyond the land that unlocks shields get it, too.
class PeaceShieldTutorialStage final : public TriggeredTutorialStage {
public:
    using TriggeredTutorialStage::TriggeredTutorialStage;
    std::string tutorialFlag() const override { return GameConfigConstants::UnlockPeaceShieldTutorialFlag; }
    int32_t ShouldLaunchSources() const override {
        return TutorialTriggerSources::GameOpened | TutorialTriggerSources::LandCompleted;
    }
    bool ShouldLaunch() const override {
        return PlayerHelper::IsPeaceShieldUnlocked(*globalContext.Player().coreInfo, globalContext.Config());
    }
    Routine RunTutorial() override { co_await UntilClosed(globalContext.rootUI->Open<PeaceShieldUnlockedDialog>()); }
};

}  // namespace
TRIGGERED_TUTORIAL(5, PeaceShieldTutorialStage)
