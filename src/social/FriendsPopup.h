// The player's friends: who they are, whom the player may know, and a search for anybody by their id; and what they
// have written.
#pragma once

#include "engine/draw/Font.h"
#include "schema/social_requests.h"
#include "ui/UIPopup.h"
#include "ui/widgets/lists/ScrollItemManager.h"

class CountBadge;
class FacebookLoginOffer;
class FriendListBase;
class FriendListView;
class FriendsMessagesTab;
class MessageDisplayer;
class ToggleButtonGroup;
class RichTextInputFieldController;

class FriendsPopup final : public UIPopup {
    UI_COMPONENT(FriendsPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Friends/FriendsPopup";

    void Init();
    void SetFriendsTabDirty() { ShowFriends(); }  // somebody has come or gone
    FriendListView* FirstSuggestion() const;      // null: there is none, or not yet

private:
    void ShowFriends();
    void ShowUnread();
    Routine LoadSuggestions();
    void ShowSuggestions();
    void AddPerson(FriendListView& view, const Shared<PlayerInfoTO>& player);

    void SearchForPlayerId();
    void OnSearchTextChanged(const std::string& text);
    void ShowSearch(bool isShown);

    void DoFriendInvite(const std::string& playerId);
    void DoFriendProfileView(const std::string& playerId);
    void OpenInvitePopup();

    Ref<RichTextInputFieldController> searchField;
    Ref<CustomButton> inviteFriendsButton;
    Ref<Object> searchResultAreaParent, emptySearchNotify, searchWaiting, friendsArea, suggestionsArea,
        suggestionsWaiting;
    Ref<FriendListView> searchResultView;
    std::vector<Ref<FriendListView>> friendSuggestionElements;
    Ref<FriendListBase> friendList;
    Ref<Text> friendsNumberAmountText;
    StyleRef maxFriendsTextMaterial;  // of the count when there is no room for more
    Ref<FacebookLoginOffer> connectToFacebookButton;
    Ref<ToggleButtonGroup> tabs;
    Ref<FriendsMessagesTab> messagesTab;
    Ref<CountBadge> messagesNotificationDot;
    Ref<MessageDisplayer> messageDisplayer;

    ScrollItemManager<FriendListView> suggestions;
    std::vector<Shared<PlayerInfoTO>> suggested;
    Shared<PlayerInfoTO> found;  // by the search
    std::string lookingFor;      // whose id the server is asked for; empty: nobody's
};
