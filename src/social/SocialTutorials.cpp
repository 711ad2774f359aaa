// Each way to play with others is announced on the land that opens it, and found in the side menu.
#include "analytics/AnalyticsHelper.h"
#include "config/GameConfigConstants.h"
#include "engine/ui/Button.h"
#include "schema/config.h"
#include "schema/social.h"
#include "social/FriendsPopup.h"
#include "social/InvitePopups.h"
#include "social/SocialGiftsPopup.h"
#include "social/base/FriendLists.h"
#include "tutorial/TriggeredTutorialStage.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/MainMenu.h"

namespace {

class SocialTutorialStage : public UnlockedFeatureTriggeredTutorialStage {
public:
    SocialTutorialStage(GlobalContext& context) : UnlockedFeatureTriggeredTutorialStage(context) {
        speaker = "quest_king";
    }

protected:
    Routine OpenFromMenu(CustomButton& (MainMenu::*entry)() const);
    const InitPlayerConfig& Start() const { return *globalContext.Config().root->newPlayerConfig; }
};

Routine SocialTutorialStage::OpenFromMenu(CustomButton& (MainMenu::*entry)() const) {
    constexpr double kBefore = 0.2, kMenuOpens = 0.25;  // seconds
    const MainMenu& menu = Main().mainMenu();
    co_await Pause(kBefore);
    if (!menu.isOpen()) co_await Press(&menu.OpenMenuButton());
    co_await Pause(kMenuOpens);
    const bool isPressed = menu.isOpen() && co_await Press(&(menu.*entry)());
    if (isPressed) co_await UntilPopupIsOpen();
}

// ---- What an invitation brings

class InviteFriendTutorialStage final : public SocialTutorialStage {
public:
    using SocialTutorialStage::SocialTutorialStage;
    std::string tutorialFlag() const override { return "InviteFriends"; }
    Routine RunTutorial() override;

protected:
    std::string messageKey1() const override { return "Tutorial_InviteFriend_Detail"; }
    int32_t featureUnlockLevel() const override { return Start().levelThatFriendsUnlocks; }
    std::string dialogPath() const override { return "UI/FeatureUnlockedDialogs/FriendsUnlockedTutorialDialog"; }
};

Routine InviteFriendTutorialStage::RunTutorial() {
    CompleteTutorialStage();  // first: a player who leaves in the middle has had the lesson
    co_await UnlockedFeatureTriggeredTutorialStage::RunTutorial();
    globalContext.analyticsHelper->LogPassiveTutorialStep("InviteFriendTutorial");
    co_await OpenFromMenu(&MainMenu::FriendsButton);
    const Ref popup = globalContext.rootUI->GetPopup<InviteFriendsPopup>();
    if (popup) co_await SayAbout(popup->detailsSection, "Tutorial_InviteFriend_Detail");
    if (popup) co_await SayAbout(popup->progressSection, "Tutorial_InviteFriend_Progress");
    const bool canInvite = globalContext.Config().root->friendsConfig->inviteFriendBotAmount > 0;
    if (popup && canInvite) co_await Press(popup->GetLinkInviteButton(), "Tutorial_InviteFriend_Invite");
    if (popup && !canInvite) co_await Say("Tutorial_InviteFriend_Invite");
    globalContext.analyticsHelper->LogPassiveTutorialStep("InviteFriendTutorialEnd");
}

// ---- The friend list, and whom the player may know

class FriendsTutorialStage final : public SocialTutorialStage {
public:
    using SocialTutorialStage::SocialTutorialStage;
    std::string tutorialFlag() const override { return "UnlockFriends"; }
    Routine RunTutorial() override;

protected:
    std::string messageKey1() const override { return "Tutorial_FriendsUnlocked_Message"; }
    int32_t featureUnlockLevel() const override { return Start().levelThatFriendsUnlocks; }
    std::string dialogPath() const override { return "UI/FeatureUnlockedDialogs/FriendsUnlockedTutorialDialog"; }

private:
    Routine AddSomebody();
    Ref<FriendListView> Suggested() const {
        const auto* popup = globalContext.rootUI->GetPopup<FriendsPopup>();
        return popup ? popup->FirstSuggestion() : nullptr;
    }
};

Routine FriendsTutorialStage::RunTutorial() {
    CompleteTutorialStage();  // first: a player who leaves in the middle has had the lesson
    co_await UnlockedFeatureTriggeredTutorialStage::RunTutorial();
    globalContext.analyticsHelper->LogPassiveTutorialStep("FriendTutorial");
    co_await OpenFromMenu(&MainMenu::FriendsButton);
    const Ref invitations = globalContext.rootUI->GetPopup<InviteFriendsPopup>();
    const bool isThere = invitations && co_await Press(&invitations->FriendsButton());
    if (isThere) co_await AddSomebody();
    globalContext.analyticsHelper->LogPassiveTutorialStep("FriendTutorialEnd");
}

Routine FriendsTutorialStage::AddSomebody() {
    constexpr double kSeconds = 3;  // then nobody is suggested
    const auto isAnybodyThere = [this] { return Suggested() != nullptr; };
    co_await Until(std::ref(isAnybodyThere), 0, kSeconds);
    const Ref<FriendListView> person = Suggested();
    co_await SayAbout(person ? person->object : nullptr, "Tutorial_FriendsUnlocked_AddFriend");
    if (person) co_await Press(person->InviteButton());
}

// ---- Gifts. Their popup explains them itself, so this lesson does not come by itself.

class GiftsTutorialStage final : public SocialTutorialStage {
public:
    using SocialTutorialStage::SocialTutorialStage;
    std::string tutorialFlag() const override { return "UnlockGifting"; }
    bool ShouldLaunch() const override { return false; }
    Routine RunTutorial() override;

protected:
    std::string messageKey1() const override { return "Tutorial_GiftingUnlocked_Message"; }
    int32_t featureUnlockLevel() const override {
        return globalContext.Config().root->socialGiftConfig->requiredLandLevel;
    }
    std::string dialogPath() const override { return GameConfigConstants::GiftingUnlockedDialogPath; }
};

Routine GiftsTutorialStage::RunTutorial() {
    co_await UnlockedFeatureTriggeredTutorialStage::RunTutorial();
    globalContext.analyticsHelper->LogPassiveTutorialStep("GiftingTutorial");
    co_await TurnTo(MainDialogPageType::Merge);
    co_await OpenFromMenu(&MainMenu::GiftsButton);
    const Ref popup = globalContext.rootUI->GetPopup<SocialGiftsPopup>();
    if (!popup) co_return;
    popup->SetTabToGifts();
    co_await Say("Tutorial_Gifting_1");
    if (popup) popup->ShowTips();
    globalContext.analyticsHelper->LogPassiveTutorialStep("GiftingTutorialEnd");
}

// ---- The leaderboard is only announced

class LeaderboardUnlockedTutorialStage final : public SocialTutorialStage {
public:
    using SocialTutorialStage::SocialTutorialStage;
    std::string tutorialFlag() const override { return "UnlockLeaderboard"; }

protected:
    std::string messageKey1() const override { return "Tutorial_LeaderboardUnlocked_Message"; }
    int32_t featureUnlockLevel() const override { return Start().levelThatLeaderboardUnlocks; }
    std::string dialogPath() const override { return GameConfigConstants::LedaerboardUnlockedDialogPath; }
};

}  // namespace
TRIGGERED_TUTORIAL(2, GiftsTutorialStage)
TRIGGERED_TUTORIAL(3, InviteFriendTutorialStage)
TRIGGERED_TUTORIAL(TriggeredTutorialStage::kOnlyWhenAskedFor, FriendsTutorialStage)
TRIGGERED_TUTORIAL(TriggeredTutorialStage::kOnlyWhenAskedFor, LeaderboardUnlockedTutorialStage)
