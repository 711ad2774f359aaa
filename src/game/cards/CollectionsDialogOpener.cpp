#include "game/cards/CollectionsDialogOpener.h"

#include "app/GlobalContext.h"
#include "app/LocalPlayerDataStore.h"
#include "game/cards/CollectionDialog.h"
#include "model/PlayerHelper.h"
#include "schema/config.h"
#include "ui/RootUI.h"
#include "ui/main/MenuEntry.h"

UI_TEMPLATE(CollectionsDialogOpener)

int CollectionsDialogOpener::GetNumNotifications(GlobalContext& context) {
    return context.localPlayerDataStore->GetNewCardCount(context.Config().cardSets);
}
bool CollectionsDialogOpener::IsUnlocked() const {
    return PlayerHelper::IsCollectionsUnlocked(*globalContext->player->coreInfo, globalContext->Config());
}
void CollectionsDialogOpener::OnButtonClicked() {
    globalContext->rootUI->Open<CollectionDialog>();  // which refreshes the main screen's badges when it closes
}

MENU_ENTRY(albumButton, {.label = "MainMenu_Collections",
                         .unlockLand = [](const RootConfig& root) -> int32_t {
                             return root.newPlayerConfig->levelThatChestsAndCardsUnlock;
                         },
                         .lockedMessage = "MainMenu_AlbumLocked",
                         .count = CollectionsDialogOpener::GetNumNotifications,
                         .open = [](GlobalContext& context) { context.rootUI->Open<CollectionDialog>(); }})
