#include "game/cards/CollectionsUnlockedDialog.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfigConstants.h"
#include "game/cards/CollectionsDialogOpener.h"
#include "schema/config.h"
#include "schema/rewards.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

UI_TEMPLATE(CollectionsUnlockedDialog)

CollectionsUnlockedDialog* CollectionsUnlockedDialog::ShowForLand(const GlobalContext& context, int landNumber) {
    if (landNumber != context.Config().root->newPlayerConfig->levelThatChestsAndCardsUnlock) return nullptr;
    auto* dialog = context.rootUI->ShowDialogByDefault<CollectionsUnlockedDialog>(
        GameConfigConstants::CollectionsUnlockedDialogPath);
    if (!dialog) return nullptr;
    dialog->Init(context.localisation->GetTranslation("CollectionDialog_Title"),
                 context.localisation->GetTranslation("Tutorial_CollectionsUnlocked_Message"));
    return dialog;
}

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
