#include "events/journey/PlatformMetaGameButton.h"

#include "app/GlobalContext.h"
#include "model/MetaGame.h"

UI_TEMPLATE(PlatformMetaGameButton, completeText)

void PlatformMetaGameButton::Init(GlobalContext& context, const MetaGameTemplate& event) {
    NotificationMetaGameButtonUpdater::Init(context, event);
    RefreshCompleteState();
}
void PlatformMetaGameButton::UpdateProgressBar() {
    NotificationMetaGameButtonUpdater::UpdateProgressBar();
    RefreshCompleteState();
}
bool PlatformMetaGameButton::IsComplete() const {
    const MetaGameTemplate* event = EventTemplate();
    return event && MetaGame::Of(*event)->IsComplete(*globalContext->player);
}
int64_t PlatformMetaGameButton::NotificationNumber() const {
    return IsComplete() ? 0 : NotificationMetaGameButtonUpdater::NotificationNumber();
}
