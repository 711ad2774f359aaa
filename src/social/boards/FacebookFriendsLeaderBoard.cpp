#include "social/boards/FacebookFriendsLeaderBoard.h"

#include <set>

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/PlayerCache.h"
#include "engine/template/Values.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "net/Fetch.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/social.h"
#include "schema/social_requests.h"
#include "services/OutsideServices.h"
#include "social/FriendsPopup.h"
#include "social/InvitePopups.h"
#include "social/base/FacebookService.h"
#include "social/base/FriendLists.h"
#include "social/base/FriendsService.h"
#include "social/boards/LeaderBoardElement.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/widgets/controls/InputFieldController.h"
#include "ui/widgets/lists/LongList.h"

UI_TEMPLATE(LeaderBoardEmptyElement, rankText, trophyImage, rewardCurrencyDisplay, inviteButton)
UI_TEMPLATE(LeaderBoardFacebookEntry, messageText, rewardCurrencyDisplay, facebookInviteButton, facebookJoinButton)
UI_TEMPLATE(FriendsBoardRow, player, freePlace, invitation, suggestionsTitle, suggestion, noSearchResultsText)
UI_TEMPLATE(FacebookFriendsLeaderBoard, searchField, friendsNumberAmountText, maxFriendsTextMaterial)
UI_CALLS(FacebookFriendsLeaderBoard, SearchForPlayerId, ShowFriends)

namespace {

void ShowReward(GlobalContext& context, CurrencyDisplay& display, const CurrencyAmount* reward) {
    display.InitDependencies(context);
    display.object->SetActive(reward && reward->amount > 0);
    if (reward) {
        display.ShowCurrency(*reward, {.iconPrefix = "inventory_", .usePlusSign = true, .showSingleAmount = true});
    }
}

}  // namespace

// ---- Rows

void LeaderBoardEmptyElement::Init(GlobalContext& context, int rank, const CurrencyAmount* reward, Action whenInvited) {
    context.uiService->SetRankTextAndTrophy(rank, *rankText, *trophyImage);
    ShowReward(context, *rewardCurrencyDisplay, reward);
    inviteButton->SetAction(std::move(whenInvited));
}

void LeaderBoardFacebookEntry::Setup(GlobalContext& context, bool isLinked, Action whenInvited, Action whenJoined) {
    facebookInviteButton->object->SetActive(isLinked);
    facebookInviteButton->SetAction(std::move(whenInvited));
    facebookJoinButton->object->SetActive(!isLinked);
    facebookJoinButton->SetAction(std::move(whenJoined));
    messageText->SetText(context.localisation->GetTranslation(isLinked ? "FriendsDialog_FBTab_InviteFriends"
                                                                       : "Standard_FacebookNotLinked"));
    ShowReward(context, *rewardCurrencyDisplay,
               isLinked ? RewardForInviting(context) : FacebookService::LoginReward(context));
}

// ---- The board

void FacebookFriendsLeaderBoard::InitDependencies(GlobalContext& context) {
    LeaderBoard::InitDependencies(context);
    context.friendsService->onNewFriend.Add<&FacebookFriendsLeaderBoard::Refresh>(this);
    context.friendsService->onFriendRemoved.Add<&FacebookFriendsLeaderBoard::Refresh>(this);
    context.friendsService->onRequestSent.Add<&LongList::Refresh>(leaderboardElements.get());
    TextInput& search = searchField->Input();
    search.onEntered.Add({this, [this](const std::string&) { SearchForPlayerId(); }});
    search.onChanged.Add({this, [this](const std::string& text) {
                              if (text.empty()) CloseSearch();
                          }});
}

void FacebookFriendsLeaderBoard::ShowLeaderBoard(LeaderboardType) {
    if (!facebookFriendList.empty()) return RefreshLocalPlayer();
    hasInitialised = true;
    ShowWaiting();
    AskAgain();
}
void FacebookFriendsLeaderBoard::AskAgain() {
    Refresh();
    if (suggestions.empty()) StartLastingRoutine(LoadSuggestions());
}

void FacebookFriendsLeaderBoard::Refresh() {
    if (!hasInitialised) return;
    FriendListBase::ShowFriendCount(*globalContext, *friendsNumberAmountText, maxFriendsTextMaterial);
    globalContext->friendsService->GetAllFriendPlayerProfiles(
        FriendsService::FoundProfiles::To<&FacebookFriendsLeaderBoard::OnFriendsFound>(this),
        Action::To<&FacebookFriendsLeaderBoard::OnFriendsUnreachable>(this));
}
// Friends who are on the board already stay there.
void FacebookFriendsLeaderBoard::OnFriendsUnreachable() {
    if (facebookFriendList.empty()) ShowFailed();
}

void FacebookFriendsLeaderBoard::OnFriendsFound(const std::vector<Shared<PlayerTO>>& profiles) {
    const PlayerTO& player = *globalContext->player;
    facebookFriendList = {PlayerService::CreatePlayerInfo(player)};
    std::set<std::string> known{player.playerId.str()};
    for (const Shared<PlayerTO>& profile : profiles) {
        if (known.insert(profile->playerId.str()).second) {
            facebookFriendList.push_back(PlayerService::CreatePlayerInfo(*profile));
        }
    }
    std::erase_if(suggestions, [&](const auto& stranger) { return known.contains(stranger->playerId.str()); });
    std::ranges::stable_sort(facebookFriendList, std::greater(), [](const Shared<PlayerInfoTO>& info) {
        return AmountOf(info->currencies, CurrencyType::Stars);
    });
    const auto own = std::ranges::find(facebookFriendList, player.playerId,
                                       [](const Shared<PlayerInfoTO>& info) { return info->playerId; });
    m_localPlayerPosition = static_cast<int>(own - facebookFriendList.begin()) + 1;
    ShowPlannedRows();
}

// Without an answer nobody is suggested, and nothing is said of it: the friends are what matters here.
Routine FacebookFriendsLeaderBoard::LoadSuggestions() {
    constexpr double kPatienceSeconds = 20;
    const auto command = std::make_shared<GetFriendSuggestionsCommand>();
    const Shared<RespGetFriendSuggestions> response = co_await Fetch(*globalContext, command, kPatienceSeconds);
    areSuggestionsKnown = true;
    suggestions.clear();
    if (response) globalContext->playerCache->CachePlayerData(response->players);
    for (size_t i = 0; response && i < response->players.size(); ++i) {
        const Shared<PlayerInfoTO> player = response->players.At(i);
        if (!globalContext->friendsService->IsFriend(player->playerId.str())) suggestions.push_back(player);
    }
    if (!facebookFriendList.empty()) ShowPlannedRows();
}

// ---- What stands where

void FacebookFriendsLeaderBoard::ShowPlannedRows() {
    if (isSearchShown) {
        planned = {{found ? RowKind::Found : RowKind::NobodyFound}};
        return ShowRows(1, -1);
    }
    constexpr int kLongList = 6;
    planned = {{RowKind::Invitation}};
    const auto add = [this](RowKind kind, int first, int end) {
        for (int number = first; number < end; ++number) planned.push_back({kind, number});
    };
    const int friends = static_cast<int>(facebookFriendList.size());
    const int places = globalContext->Config().root->leaderboardConfig->maxPlayersInSingleRequest;
    add(RowKind::Player, 0, friends);
    add(RowKind::SuggestionsTitle, 0, suggestions.empty() ? 0 : 1);
    add(RowKind::Suggestion, 0, static_cast<int>(suggestions.size()));
    if (!areSuggestionsKnown) {
        // The rows below the suggestions come together with them: otherwise they would move away under the finger.
    } else if (FacebookService::IsFacebookLinked(*globalContext->player->coreInfo)) {
        add(RowKind::FreePlace, friends, places);
    } else if (friends >= kLongList) {
        add(RowKind::Invitation, 0, 1);  // the first one has scrolled out of view
    }
    const int rowsBeforeFriends = 1;
    ShowRows(static_cast<int>(planned.size()), rowsBeforeFriends + m_localPlayerPosition - 1);
}

void FacebookFriendsLeaderBoard::FillRow(Object& object, int index) {
    using Chosen = Callback<const std::string&>;
    const auto& row = *object.Get<FriendsBoardRow>();
    const auto [kind, number] = planned[index];
    row.player->object->SetActive(kind == RowKind::Player);
    row.freePlace->object->SetActive(kind == RowKind::FreePlace);
    row.invitation->object->SetActive(kind == RowKind::Invitation);
    row.suggestionsTitle->SetActive(kind == RowKind::SuggestionsTitle);
    const bool isStranger = kind == RowKind::Suggestion || kind == RowKind::Found;
    row.suggestion->object->SetActive(isStranger);
    row.noSearchResultsText->SetActive(kind == RowKind::NobodyFound);
    const auto view = Chosen::To<&FacebookFriendsLeaderBoard::OnLeaderboardElementClicked>(this);
    const auto invite = Action::To<&FacebookFriendsLeaderBoard::InviteFriend>(this);
    if (kind == RowKind::Player) {
        row.player->InitDependencies(*globalContext);
        row.player->Setup(number + 1, facebookFriendList[number],
                          {CurrencyHelper::CurrencyTemplateId(CurrencyType::Stars)}, view);
    } else if (kind == RowKind::FreePlace) {
        // Only the next friend to come brings the reward.
        const bool isNext = number == static_cast<int>(facebookFriendList.size());
        row.freePlace->Init(*globalContext, number + 1, isNext ? RewardForInviting(*globalContext) : nullptr, invite);
    } else if (isStranger) {
        const Shared<PlayerInfoTO>& player = kind == RowKind::Found ? found : suggestions[number];
        const std::string id = player->playerId.str();
        const bool isOther =
            globalContext->player->playerId != id && !globalContext->friendsService->IsInGameFriend(id);
        row.suggestion->InitDependencies(*globalContext);
        row.suggestion->Init(player, isOther);
        row.suggestion->OnInvitePressed.Set(Chosen::To<&FacebookFriendsLeaderBoard::AskToBeFriends>(this));
        row.suggestion->OnViewPressed.Set(view);
    } else if (kind == RowKind::Invitation) {
        row.invitation->Setup(*globalContext, FacebookService::IsFacebookLinked(*globalContext->player->coreInfo),
                              Action::To<&FacebookFriendsLeaderBoard::ShowInvitePopup>(this),
                              Action::To<&FacebookFriendsLeaderBoard::ShowConnectToFacebookPopup>(this));
    }
}

// ---- Anybody, by their id

void FacebookFriendsLeaderBoard::SearchForPlayerId() {
    const std::string id = searchField->Input().GetTrimmedText();
    if (id.empty()) return searchField->Input().Focus();
    if (std::exchange(lookingFor, id) == id) return;
    ShowWaiting();
    // Only the answer to the latest search counts.
    const auto answered = [this, id](const Shared<PlayerTO>& player) {
        if (lookingFor != id) return;
        lookingFor.clear();
        isSearchShown = true;
        found = player ? PlayerService::CreatePlayerInfo(*player) : Shared<PlayerInfoTO>();
        ShowPlannedRows();
    };
    const auto failed = [this, id] {
        if (lookingFor != id) return;
        CloseSearch();
        globalContext->rootUI->ShowTopNotification(globalContext->localisation->GetTranslation("Disconnected_Message"));
    };
    globalContext->friendsService->SearchForPlayerProfile(id, {this, answered}, {this, failed});
}
void FacebookFriendsLeaderBoard::CloseSearch() {
    const bool hasSearched = std::exchange(isSearchShown, false) || !lookingFor.empty();
    lookingFor.clear();
    if (!hasSearched) return;
    if (facebookFriendList.empty()) return AskAgain();
    ShowPlannedRows();
}

// ---- More friends

void FacebookFriendsLeaderBoard::AskToBeFriends(const std::string& playerId) {
    globalContext->friendsService->SendPlayerInvite({}, {playerId});
    globalContext->rootUI->ShowTopSuccess(globalContext->localisation->GetTranslation("FriendsDialog_RequestSent"));
}
void FacebookFriendsLeaderBoard::InviteFriend() {
    const bool isLoggedIn = FacebookService::IsFacebookLinked(*globalContext->player->coreInfo) &&
                            globalContext->outsideServices->socialNetwork->Account();
    if (isLoggedIn) return ShowInvitePopup();
    globalContext->facebookService->OpenFacebookLoginDialog(
        Action::To<&FacebookFriendsLeaderBoard::ShowInvitePopup>(this));
}
void FacebookFriendsLeaderBoard::ShowInvitePopup() {
    auto* popup = globalContext->rootUI->OpenAbove<InviteFriendsPopup>();
    if (popup) popup->AddCloseAction(Action::To<&LongList::Refresh>(leaderboardElements.get()));
}
void FacebookFriendsLeaderBoard::ShowConnectToFacebookPopup() {
    globalContext->facebookService->OpenFacebookLoginDialog(Action::To<&FacebookFriendsLeaderBoard::Refresh>(this));
}
void FacebookFriendsLeaderBoard::ShowFriends() {
    globalContext->rootUI->OpenAbove<FriendsPopup>();
}
