#include "events/journey/PlatformMetaGameButton.h"

#include "app/GlobalContext.h"
#include "events/journey/PlatformRules.h"
#include "schema/event_games.h"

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
    const auto* event = dynamic_cast<const PlatformMetaGameTemplate*>(EventTemplate());
    return event && PlatformRules::Position(*globalContext, *event) < 0;
}
int64_t PlatformMetaGameButton::NotificationNumber() const {
    return IsComplete() ? 0 : NotificationMetaGameButtonUpdater::NotificationNumber();
}
