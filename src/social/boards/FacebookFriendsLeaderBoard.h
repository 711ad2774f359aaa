// The player among friends, by their stars. Below stand players whom one may know, and free places for more friends.
#pragma once

#include "engine/core/Callback.h"
#include "engine/draw/Font.h"
#include "schema/forward/player.h"
#include "schema/profiles.h"
#include "social/boards/LeaderBoard.h"

class CurrencyDisplay;
class FriendListView;
class RichTextInputFieldController;

// A free place.
class LeaderBoardEmptyElement final : public Component {
    UI_COMPONENT(LeaderBoardEmptyElement, Component)
public:
    void Init(GlobalContext& context, int rank, const CurrencyAmount* reward, Action whenInvited);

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
    Ref<Object> suggestionsTitle, noSearchResultsText;
    Ref<FriendListView> suggestion;
};

class FacebookFriendsLeaderBoard final : public LeaderBoard {
    UI_COMPONENT(FacebookFriendsLeaderBoard, LeaderBoard)
public:
    void InitDependencies(GlobalContext& context) override;
    void ShowLeaderBoard(LeaderboardType type) override;
    void Refresh();  // friends have come or gone

private:
    void AskAgain() override;
    enum class RowKind { Invitation, Player, SuggestionsTitle, Suggestion, FreePlace, Found, NobodyFound };
    struct PlannedRow {
        RowKind kind;
        int number = 0;  // of its kind
    };
    void OnFriendsFound(const std::vector<Shared<PlayerTO>>& profiles);
    void OnFriendsUnreachable();
    Routine LoadSuggestions();
    void ShowPlannedRows();
    void FillRow(Object& row, int index) override;
    void SearchForPlayerId();
    void CloseSearch();
    void AskToBeFriends(const std::string& playerId);
    void InviteFriend();
    void ShowInvitePopup();
    void ShowConnectToFacebookPopup();
    void ShowFriends();

    Ref<RichTextInputFieldController> searchField;
    Ref<Text> friendsNumberAmountText;
    StyleRef maxFriendsTextMaterial;  // of the count when there is no room for more

    std::vector<Shared<PlayerInfoTO>> facebookFriendList;  // with the player, the best first
    std::vector<Shared<PlayerInfoTO>> suggestions;
    bool areSuggestionsKnown = false;  // or nobody answers
    std::vector<PlannedRow> planned;
    std::string lookingFor;  // whose id the server is asked for; empty: nobody's
    bool isSearchShown = false;
    Shared<PlayerInfoTO> found;  // by the search; empty: nobody
};
