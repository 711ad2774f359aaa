#include "social/FriendsPopup.h"

#include "app/PlayerCache.h"
#include "engine/template/Values.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Widgets.h"
#include "model/PlayerService.h"
#include "net/Fetch.h"
#include "schema/social_requests.h"
#include "social/FacebookLoginOffer.h"
#include "social/FriendsMessagesTab.h"
#include "social/InvitePopups.h"
#include "social/base/FacebookService.h"
#include "social/base/FriendLists.h"
#include "social/base/FriendsService.h"
#include "ui/RootUI.h"
#include "ui/widgets/controls/InputFieldController.h"
#include "ui/widgets/controls/ToggleButton.h"
#include "ui/widgets/displays/CountBadge.h"
#include "ui/widgets/displays/MessageDisplayer.h"

UI_TEMPLATE(FriendsPopup, searchField, inviteFriendsButton, searchResultAreaParent, emptySearchNotify, searchWaiting,
            friendsArea, suggestionsArea, suggestionsWaiting, searchResultView, friendSuggestionElements, friendList,
            friendsNumberAmountText, maxFriendsTextMaterial, connectToFacebookButton, tabs, messagesTab,
            messagesNotificationDot, messageDisplayer)
UI_CALLS(FriendsPopup, SearchForPlayerId)

void FriendsPopup::Init() {
    FriendsService& friends = *globalContext->friendsService;
    friends.friendsPopup = this;
    friends.onNewFriend.Add<&FriendsPopup::ShowFriends>(this);
    friends.onFriendRemoved.Add<&FriendsPopup::ShowFriends>(this);
    suggestions = ScrollItemManager<FriendListView>(friendSuggestionElements);
    friendList->InitDependencies(*globalContext);
    searchField->Input().onChanged.Add<&FriendsPopup::OnSearchTextChanged>(this);
    searchField->Input().onEntered.Add({this, [this](const std::string&) { SearchForPlayerId(); }});
    OnSearchTextChanged({});
    messagesTab->Init(*globalContext);
    friends.onNewNotification.Add<&FriendsPopup::ShowUnread>(this);
    friends.onNewChatNotification.Add<&FriendsPopup::ShowUnread>(this);
    friends.onMessagesRead.Add<&FriendsPopup::ShowUnread>(this);
    ShowUnread();
    inviteFriendsButton->SetAction<&FriendsPopup::OpenInvitePopup>(this);
    connectToFacebookButton->Init(*globalContext, Action::To<&FriendsPopup::ShowFriends>(this));
    ShowFriends();
    StartLastingRoutine(LoadSuggestions());
}

// ---- Who is there

void FriendsPopup::ShowFriends() {
    FriendListBase::ShowFriendCount(*globalContext, *friendsNumberAmountText, maxFriendsTextMaterial);
    const bool isConnected = FacebookService::IsFacebookLinked(*globalContext->player->coreInfo);
    connectToFacebookButton->object->SetActive(!isConnected);
    inviteFriendsButton->object->SetActive(isConnected);
    ShowSuggestions();
    if (found) AddPerson(*searchResultView, found);  // they may have been asked, or have accepted
    friendList->ShowFriends();
}

void FriendsPopup::ShowUnread() {
    messagesNotificationDot->SetCount(globalContext->friendsService->GetUnreadNotifications());
}

// Without an answer nobody is suggested, and nothing is said of it: the friends are what matters here.
Routine FriendsPopup::LoadSuggestions() {
    constexpr double kPatienceSeconds = 20;
    const auto command = std::make_shared<GetFriendSuggestionsCommand>();
    const Shared<RespGetFriendSuggestions> response = co_await Fetch(*globalContext, command, kPatienceSeconds);
    suggestionsWaiting->SetActive(false);
    if (response) {
        globalContext->playerCache->CachePlayerData(response->players);
        for (size_t i = 0; i < response->players.size(); ++i) suggested.push_back(response->players.At(i));
    }
    ShowSuggestions();
}

// Players who have been asked stay in the row until they accept, with a button that says so.
void FriendsPopup::ShowSuggestions() {
    std::vector<Shared<PlayerInfoTO>> strangers;
    for (const Shared<PlayerInfoTO>& player : suggested) {
        if (!globalContext->friendsService->IsFriend(player->playerId.str())) strangers.push_back(player);
    }
    suggestions.GetScrollItems(static_cast<int>(strangers.size()));
    for (size_t i = 0; i < strangers.size(); ++i) AddPerson(*suggestions.items()[i], strangers[i]);
    // The place is kept free for them: the friends below would move away under the finger.
    suggestionsArea->SetActive(suggestionsWaiting->IsActive() || !strangers.empty());
}

FriendListView* FriendsPopup::FirstSuggestion() const {
    return suggestions.activeItems().empty() ? nullptr : suggestions.activeItems().front().get();
}

void FriendsPopup::AddPerson(FriendListView& view, const Shared<PlayerInfoTO>& player) {
    using Chosen = Callback<const std::string&>;
    const std::string id = player->playerId.str();
    const bool isOther = globalContext->player->playerId != id && !globalContext->friendsService->IsInGameFriend(id);
    view.InitDependencies(*globalContext);
    view.Init(player, isOther);
    view.OnInvitePressed.Set(Chosen::To<&FriendsPopup::DoFriendInvite>(this));
    view.OnViewPressed.Set(Chosen::To<&FriendsPopup::DoFriendProfileView>(this));
}

void FriendsPopup::DoFriendInvite(const std::string& playerId) {
    globalContext->friendsService->SendPlayerInvite({}, {playerId});
    messageDisplayer->ShowSuccess(Translate("FriendsDialog_RequestSent"));
}
void FriendsPopup::DoFriendProfileView(const std::string& playerId) {
    globalContext->friendsService->ViewPlayerProfile(playerId);
}
void FriendsPopup::OpenInvitePopup() {
    globalContext->rootUI->OpenAbove<InvitePopup>(Callback<bool>());
}

// ---- The search

void FriendsPopup::SearchForPlayerId() {
    const std::string id = searchField->Input().GetTrimmedText();
    if (id.empty()) return searchField->Input().Focus();
    if (std::exchange(lookingFor, id) == id) return;
    ShowSearch(true);
    searchResultView->object->SetActive(false);
    emptySearchNotify->SetActive(false);
    searchWaiting->SetActive(true);
    // Only the answer to the latest search counts.
    const auto answered = [this, id](const Shared<PlayerTO>& player) {
        if (lookingFor != id) return;
        lookingFor.clear();
        searchWaiting->SetActive(false);
        searchResultView->object->SetActive(bool(player));
        emptySearchNotify->SetActive(!player);
        found = player ? PlayerService::CreatePlayerInfo(*player) : Shared<PlayerInfoTO>();
        if (found) AddPerson(*searchResultView, found);
    };
    const auto failed = [this, id] {
        if (lookingFor != id) return;
        ShowSearch(false);
        messageDisplayer->ShowMessage(Translate("Disconnected_Message"));
    };
    globalContext->friendsService->SearchForPlayerProfile(id, {this, answered}, {this, failed});
}
void FriendsPopup::OnSearchTextChanged(const std::string& text) {
    if (text.empty()) ShowSearch(false);
}
void FriendsPopup::ShowSearch(bool isShown) {
    if (!isShown) lookingFor.clear();
    searchResultAreaParent->SetActive(isShown);
    friendsArea->SetActive(!isShown);
}
