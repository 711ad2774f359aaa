// The day's video treats are announced on the land that opens them; their icon flies to their button.
#include "config/GameConfigConstants.h"
#include "game/adpool/AdPoolPopupOpener.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "tutorial/TriggeredTutorialStage.h"
#include "ui/FeatureUnlockedDialog.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/NavigationBar.h"

class AdPoolUnlockedDialog final : public FeatureUnlockedDialog {
    UI_COMPONENT(AdPoolUnlockedDialog, FeatureUnlockedDialog)
protected:
    void OnInit() override {
        FeatureUnlockedDialog::OnInit();
        if (AdPoolPopupOpener* opener = PoolOpener()) opener->HideFor(object);
    }
    Object* FeatureButton() const override {
        AdPoolPopupOpener* opener = PoolOpener();
        if (!opener) return nullptr;
        opener->HideFor(nullptr);
        if (opener->object->IsActiveInTree()) return opener->object;
        // Over the map there are no such buttons: it is found where items are merged.
        const MainDialog& main = *globalContext->rootUI->GetMainDialog();
        return main.navigationBar().GetButtonByType(MainDialogPageType::Merge)->object;
    }

private:
    AdPoolPopupOpener* PoolOpener() const {
        const MainDialog* main = globalContext->rootUI->GetMainDialog();
        return main ? main->GetDialogOpenerByType<AdPoolPopupOpener>() : nullptr;
    }
};
UI_TEMPLATE(AdPoolUnlockedDialog)

namespace {

class AdPoolTutorialStage final : public UnlockedFeatureTriggeredTutorialStage {
public:
    using UnlockedFeatureTriggeredTutorialStage::UnlockedFeatureTriggeredTutorialStage;
    std::string tutorialFlag() const override { return GameConfigConstants::UnlockAdPoolTutorialFlag; }
    bool IsCompleted() const override {
        return UnlockedFeatureTriggeredTutorialStage::IsCompleted() ||
               !PlayerService::ShouldShowAdPool(*globalContext.player, globalContext.Config());
    }

protected:
    std::string messageKey1() const override { return "Tutorial_AdPoolUnlocked_Message"; }
    int32_t featureUnlockLevel() const override {
        return globalContext.Config().root->newPlayerConfig->levelThatAdPoolUnlocks;
    }
    std::string dialogPath() const override { return GameConfigConstants::AdPoolUnlockedDialogPath; }
};

}  // namespace
TRIGGERED_TUTORIAL(7, AdPoolTutorialStage)
