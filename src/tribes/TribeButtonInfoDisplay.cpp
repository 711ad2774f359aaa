#include "tribes/TribeButtonInfoDisplay.h"

#include "app/GlobalContext.h"
#include "model/PlayerHelper.h"
#include "tribes/TribeChatRules.h"
#include "tribes/WishTreeRules.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

UI_TEMPLATE(TribeButtonInfoDisplay, tribeNotificationObj, lockObject)

void TribeButtonInfoDisplay::Refresh() {
    const PlayerCoreTO& core = *std::as_const(*globalContext->player).coreInfo;
    const MainDialog* main = globalContext->rootUI->GetMainDialog();
    if (main && main->CurrentPageType() == MainDialogPageType::Tribe) openedThisSession = true;
    lockObject->SetActive(!PlayerHelper::IsTribesUnlocked(core, globalContext->Config()));
    tribeNotificationObj->SetActive(!openedThisSession && HasNews());
}

bool TribeButtonInfoDisplay::HasNews() const {
    const Shared<TribeTO> tribe = WishTreeRules::OwnTribe(*globalContext);
    if (!tribe) return false;
    const auto isOpen = [](const WishTreeLevel& level) {
        return level.regularState == TreeRewardState::Open || level.additionalState == TreeRewardState::Open;
    };
    return TribeChatRules::CanCheckIn(*globalContext) ||
           tribe->HasAnyPendingApplications(globalContext->player->playerId) ||
           std::ranges::any_of(WishTreeRules::LevelsOf(*globalContext, *tribe), isOpen);
}
