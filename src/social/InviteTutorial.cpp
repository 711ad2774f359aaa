// On the land that opens them the player learns where friends are found and what an invitation brings.
#include "analytics/AnalyticsHelper.h"
#include "engine/ui/Button.h"
#include "schema/config.h"
#include "schema/social.h"
#include "social/InvitePopups.h"
#include "tutorial/TriggeredTutorialStage.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/MainMenu.h"

namespace {

class InviteFriendTutorialStage final : public UnlockedFeatureTriggeredTutorialStage {
public:
    using UnlockedFeatureTriggeredTutorialStage::UnlockedFeatureTriggeredTutorialStage;
    std::string tutorialFlag() const override { return "InviteFriends"; }
    Routine RunTutorial() override;

protected:
    std::string messageKey1() const override { return "Tutorial_InviteFriend_Detail"; }
    int32_t featureUnlockLevel() const override {
        return globalContext.Config().root->newPlayerConfig->levelThatFriendsUnlocks;
    }
    std::string dialogPath() const override { return "UI/FeatureUnlockedDialogs/FriendsUnlockedTutorialDialog"; }

private:
    Routine OpenInvitations();
};

Routine InviteFriendTutorialStage::RunTutorial() {
    speaker = "quest_king";
    CompleteTutorialStage();  // who leaves in the middle has had it
    co_await UnlockedFeatureTriggeredTutorialStage::RunTutorial();
    globalContext.analyticsHelper->LogPassiveTutorialStep("InviteFriendTutorial");
    co_await OpenInvitations();
    const Ref popup = globalContext.rootUI->GetPopup<InviteFriendsPopup>();
    if (popup) co_await SayAbout(popup->detailsSection, "Tutorial_InviteFriend_Detail");
    if (popup) co_await SayAbout(popup->progressSection, "Tutorial_InviteFriend_Progress");
    const bool canInvite = globalContext.Config().root->friendsConfig->inviteFriendBotAmount > 0;
    if (popup && canInvite) co_await Press(popup->GetLinkInviteButton(), "Tutorial_InviteFriend_Invite");
    if (popup && !canInvite) co_await SayAbout(popup->buttonsSection, "Tutorial_InviteFriend_Invite");
    globalContext.analyticsHelper->LogPassiveTutorialStep("InviteFriendTutorialEnd");
}

Routine InviteFriendTutorialStage::OpenInvitations() {
    constexpr double kMenuOpens = 0.3;  // seconds
    const MainMenu& menu = Main().mainMenu();
    if (!menu.isOpen()) co_await Press(&menu.OpenMenuButton());
    co_await Wait{kMenuOpens};
    const bool isPressed = menu.isOpen() && co_await Press(&menu.FriendsButton());
    if (isPressed) co_await UntilPopupIsOpen();
}

}  // namespace
TRIGGERED_TUTORIAL(3, InviteFriendTutorialStage)
