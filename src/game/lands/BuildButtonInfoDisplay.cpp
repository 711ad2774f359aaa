#include "game/lands/BuildButtonInfoDisplay.h"

#include "app/GlobalContext.h"
#include "game/lands/BuildingActions.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/widgets/displays/CountBadge.h"

UI_TEMPLATE(BuildButtonInfoDisplay, notificationDot)

void BuildButtonInfoDisplay::Refresh() {
    const MainDialog* main = globalContext->rootUI->GetMainDialog();
    const bool isLandShown = main && main->CurrentPageType() == MainDialogPageType::Land;
    notificationDot->SetCount(isLandShown ? 0 : BuildingActions::NumLandUpgradesPlayerCanAfford(*globalContext));
}
