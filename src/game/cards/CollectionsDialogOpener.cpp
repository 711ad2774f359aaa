#include "game/cards/CollectionsDialogOpener.h"

#include "app/GlobalContext.h"
#include "app/LocalPlayerDataStore.h"
#include "engine/ui/Button.h"
#include "game/cards/CollectionDialog.h"
#include "model/PlayerHelper.h"
#include "schema/config.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/MenuEntry.h"
#include "ui/widgets/displays/CountBadge.h"
#include "ui/widgets/lists/ListItemAnimator.h"

UI_TEMPLATE(CollectionsDialogOpener, notificationDot, listItemAnimator)

void CollectionsDialogOpener::InitDialogOpener() {
    DialogOpener::InitDialogOpener(Action::To<&CollectionsDialogOpener::OnButtonClicked>(this));
    listItemAnimator->DisappearImmediate();
    Refresh();
}

void CollectionsDialogOpener::Refresh() {
    if (!unlocked && PlayerHelper::IsCollectionsUnlocked(*globalContext->player->coreInfo, globalContext->Config())) {
        unlocked = true;
        listItemAnimator->Appear();
    }
    notificationDot->SetCount(GetNumNotifications());
}

int CollectionsDialogOpener::GetNumNotifications() const {
    return unlocked ? globalContext->localPlayerDataStore->GetNewCardCount(globalContext->Config().cardSets) : 0;
}

void CollectionsDialogOpener::Hide() {
    unlocked = false;
    listItemAnimator->DisappearImmediate();
}

void CollectionsDialogOpener::OnButtonClicked() {
    auto* dialog = globalContext->rootUI->Open<CollectionDialog>();
    if (!dialog) return;
    dialog->Closed.Add<&CollectionsDialogOpener::Refresh>(this);
}

MENU_ENTRY(albumButton,
           {.label = "MainMenu_Collections",
            .unlockLand = [](const RootConfig& root) -> int32_t {
                return root.newPlayerConfig->levelThatChestsAndCardsUnlock;
            },
            .lockedMessage = "MainMenu_AlbumLocked",
            .count =
                [](GlobalContext& context) {
                    return context.localPlayerDataStore->GetNewCardCount(context.Config().cardSets);
                },
            .open =
                [](GlobalContext& context) {
                    if (auto* opener =
                            context.rootUI->GetMainDialog()->GetDialogOpenerByType<CollectionsDialogOpener>()) {
                        opener->OnButtonClicked();
                    }
                }})
