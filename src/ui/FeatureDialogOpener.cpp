#include "ui/FeatureDialogOpener.h"

#include "ui/widgets/displays/CountBadge.h"
#include "ui/widgets/lists/ListItemAnimator.h"

UI_TEMPLATE(FeatureDialogOpener, notificationDot, listItemAnimator)

void FeatureDialogOpener::InitDialogOpener() {
    DialogOpener::InitDialogOpener(Action::To<&FeatureDialogOpener::OnButtonClicked>(this));
    listItemAnimator->DisappearImmediate();
    Refresh();
}

void FeatureDialogOpener::Refresh() {
    if (!unlocked && IsUnlocked()) {
        unlocked = true;
        listItemAnimator->Appear();
    }
    notificationDot->SetCount(unlocked ? CountNotifications() : 0);
}

void FeatureDialogOpener::Hide() {
    unlocked = false;
    listItemAnimator->DisappearImmediate();
}
