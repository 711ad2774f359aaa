#include "tribes/TribeButtonInfoDisplay.h"

#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "engine/ui/Button.h"
#include "model/Days.h"
#include "model/PlayerHelper.h"
#include "schema/config.h"
#include "schema/tribes.h"
#include "tribes/base/TribeChatActions.h"
#include "tribes/base/WishTreeActions.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/NavigationBar.h"

UI_TEMPLATE(TribeButtonInfoDisplay, tribeNotificationObj, lockObject)

void TribeButtonInfoDisplay::InitDialogOpener() {
    button = &object->GetInParents<NavigationBarButton>()->Button();
    button.get()->onDisabledClick.Add<&TribeButtonInfoDisplay::OnLockedClicked>(this);
    Refresh();
}

void TribeButtonInfoDisplay::Refresh() {
    const PlayerCoreTO& core = *globalContext->Player().coreInfo;
    const MainDialog* main = globalContext->rootUI->GetMainDialog();
    const std::set<std::string> news = News();
    if (main && main->CurrentPageType() == MainDialogPageType::Tribe) seen = news;
    const bool isUnlocked = PlayerHelper::IsTribesUnlocked(core, globalContext->Config());
    lockObject->SetActive(!isUnlocked);
    button.get()->SetInteractable(isUnlocked);
    tribeNotificationObj->SetActive(!std::ranges::includes(seen, news));
}

void TribeButtonInfoDisplay::OnLockedClicked() {
    MainDialog* main = globalContext->rootUI->GetMainDialog();
    if (!main) return;
    main->ShowMessage(Translate("Tribe_UnlockLevel", globalContext->Config().root->tribeConfig->requiredLandLevel));
}

std::set<std::string> TribeButtonInfoDisplay::News() const {
    std::set<std::string> news;
    const Shared<const TribeTO> tribe = WishTreeActions::OwnTribe(*globalContext);
    if (!tribe) return news;
    if (TribeChatActions::CanCheckIn(*globalContext)) {
        news.insert("greeting of " + std::to_string(EndOfDay(globalContext->serverTime->NowMs())));
    }
    if (tribe->HasAnyPendingApplications(globalContext->player->playerId)) {
        for (const TribeMemberTO& application : tribe->tribeApplications) {
            if (!application.accepted) news.insert("request of " + application.playerId);
        }
    }
    const std::string tree = "tree of " + std::to_string(tribe->tribeWishTreeTO->startTime) + ", ";
    for (const WishTreeLevel& level : WishTreeActions::LevelsOf(*globalContext, *tribe)) {
        const std::string gift = tree + std::to_string(level.regular->level);
        if (level.regularState == TreeRewardState::Open) news.insert(gift);
        if (level.additionalState == TreeRewardState::Open) news.insert(gift + ", the second");
    }
    return news;
}
