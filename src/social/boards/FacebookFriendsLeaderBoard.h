// The player among friends, by their stars. Places that are still free invite more of them.
#pragma once

#include "schema/player.h"
#include "schema/profiles.h"
#include "social/boards/LeaderBoard.h"

class CurrencyDisplay;
class CustomButton;
class Image;
class Text;

// A free place.
class LeaderBoardEmptyElement final : public Component {
    UI_COMPONENT(LeaderBoardEmptyElement, Component)
public:
    void Init(GlobalContext& context, int rank, Action whenInvited);

private:
    Ref<Text> rankText;
    Ref<Image> trophyImage;
    Ref<CurrencyDisplay> rewardCurrencyDisplay;
    Ref<CustomButton> inviteButton;
};

// Invites friends from the social network, or first the player to it.
class LeaderBoardFacebookEntry final : public Component {
    UI_COMPONENT(LeaderBoardFacebookEntry, Component)
public:
    void Setup(GlobalContext& context, bool isLinked, Action whenInvited, Action whenJoined);

private:
    Ref<Text> messageText;
    Ref<CurrencyDisplay> rewardCurrencyDisplay;
    Ref<CustomButton> facebookInviteButton, facebookJoinButton;
};

class FriendsBoardRow final : public Component {
    UI_COMPONENT(FriendsBoardRow, Component)
public:
    Ref<LeaderBoardElement> player;
    Ref<LeaderBoardEmptyElement> freePlace;
    Ref<LeaderBoardFacebookEntry> invitation;
};

class FacebookFriendsLeaderBoard final : public LeaderBoard {
    UI_COMPONENT(FacebookFriendsLeaderBoard, LeaderBoard)
public:
    void InitDependencies(GlobalContext& context, const std::string& popupId) override;
    void ShowLeaderBoard(LeaderboardType type) override;
    void Refresh();  // friends have come or gone

private:
    void AskAgain() override { Refresh(); }
    void OnFriendsFound(const std::vector<Shared<PlayerTO>>& profiles);
    void FillRow(Object& row, int index) override;
    void ShowFriendCount();
    void InviteFriend();
    void ShowInvitePopup();
    void ShowConnectToFacebookPopup();
    void ShowFriends();

    Ref<Text> friendsNumberAmountText;
    Ref<CustomButton> addFriendsButton;

    std::vector<Shared<PlayerInfoTO>> facebookFriendList;  // with the player, the best first
    int freePlaces = 0;
    bool hasSecondInvitation = false;  // below a list that is long already
};
