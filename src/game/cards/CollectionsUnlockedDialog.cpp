#include "game/cards/CollectionsUnlockedDialog.h"

#include "app/GlobalContext.h"
#include "config/GameConfigConstants.h"
#include "game/cards/CollectionsDialogOpener.h"
#include "schema/config.h"
#include "tutorial/TriggeredTutorialStage.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

UI_TEMPLATE(CollectionsUnlockedDialog)

CollectionsDialogOpener* CollectionsUnlockedDialog::VisibleOpener() const {
    const MainDialog* main = globalContext->rootUI->GetMainDialog();
    const MainDialogPage* page = main ? main->GetCurrentPage() : nullptr;
    auto* opener = main ? main->GetDialogOpenerByType<CollectionsDialogOpener>() : nullptr;
    return opener && page && opener->object->GetInParents<MainDialogPage>() == page ? opener : nullptr;
}

void CollectionsUnlockedDialog::OnInit() {
    FeatureUnlockedDialog::OnInit();
    if (CollectionsDialogOpener* opener = VisibleOpener()) opener->Hide();
}

Object* CollectionsUnlockedDialog::FeatureButton() const {
    CollectionsDialogOpener* opener = VisibleOpener();
    if (!opener) return FeatureUnlockedDialog::FeatureButton();
    opener->Refresh();
    return opener->object;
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
