#include "game/cards/CollectionsUnlockedDialog.h"

#include "app/GlobalContext.h"
#include "config/GameConfigConstants.h"
#include "game/cards/CollectionsDialogOpener.h"
#include "schema/config.h"
#include "tutorial/TriggeredTutorialStage.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

UI_TEMPLATE(CollectionsUnlockedDialog)

FeatureDialogOpener* CollectionsUnlockedDialog::NewButton() const {
    const MainDialog* main = globalContext->rootUI->GetMainDialog();
    return main ? main->GetDialogOpenerByType<CollectionsDialogOpener>() : nullptr;
}

namespace {

class CollectionsTutorialStage final : public UnlockedFeatureTriggeredTutorialStage {
public:
    using UnlockedFeatureTriggeredTutorialStage::UnlockedFeatureTriggeredTutorialStage;
    std::string tutorialFlag() const override { return "UnlockCollections"; }

protected:
    std::string messageKey1() const override { return "Tutorial_CollectionsUnlocked_Message"; }
    int32_t featureUnlockLevel() const override {
        return globalContext.Config().root->newPlayerConfig->levelThatChestsAndCardsUnlock;
    }
    std::string dialogPath() const override { return GameConfigConstants::CollectionsUnlockedDialogPath; }
};

}  // namespace
TRIGGERED_TUTORIAL(8, CollectionsTutorialStage)
