#include "social/boards/FacebookFriendsLeaderBoard.h"

#include <set>

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCache.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/social.h"
#include "services/OutsideServices.h"
#include "social/FacebookService.h"
#include "social/FriendsPopup.h"
#include "social/FriendsService.h"
#include "social/InvitePopups.h"
#include "social/boards/LeaderBoardElement.h"
#include "ui/UIService.h"
#include "ui/currency/CurrencyDisplay.h"

UI_TEMPLATE(LeaderBoardEmptyElement, rankText, trophyImage, rewardCurrencyDisplay, inviteButton)
UI_TEMPLATE(LeaderBoardFacebookEntry, messageText, rewardCurrencyDisplay, facebookInviteButton, facebookJoinButton)
UI_TEMPLATE(FriendsBoardRow, player, freePlace, invitation)
UI_TEMPLATE(FacebookFriendsLeaderBoard, friendsNumberAmountText, addFriendsButton)

namespace {

constexpr int kRowsBeforeFriends = 1;  // an invitation

void ShowReward(GlobalContext& context, CurrencyDisplay& display, const CurrencyAmount* reward) {
    display.InitDependencies(context);
    display.object->SetActive(reward && reward->amount > 0);
    if (reward) {
        display.ShowCurrency(*reward, {.iconPrefix = "inventory_", .usePlusSign = true, .showSingleAmount = true});
    }
}
const CurrencyAmount* RewardForInviting(const GlobalContext& context) {
    const auto& rewards = context.Config().root->newPlayerConfig->rewardForInvitingFriend;
    return rewards.empty() ? nullptr : &rewards[0];
}
int64_t StarsOf(const PlayerInfoTO& player) {
    const CurrencyAmount* stars = player.currencies.Find(CurrencyHelper::CurrencyTemplateId(CurrencyType::Stars));
    return stars ? stars->amount : 0;
}

}  // namespace

// ---- Rows

void LeaderBoardEmptyElement::Init(GlobalContext& context, int rank, Action whenInvited) {
    context.uiService->SetRankTextAndTrophy(rank, *rankText, *trophyImage);
    ShowReward(context, *rewardCurrencyDisplay, RewardForInviting(context));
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
               isLinked ? RewardForInviting(context) : FacebookService::LoginReward(context.Config()));
}

// ---- The board

void FacebookFriendsLeaderBoard::InitDependencies(GlobalContext& context, const std::string& popupId) {
    LeaderBoard::InitDependencies(context, popupId);
    addFriendsButton->SetAction<&FacebookFriendsLeaderBoard::ShowFriends>(this);
    context.friendsService->onNewFriend.Add<&FacebookFriendsLeaderBoard::Refresh>(this);
}

void FacebookFriendsLeaderBoard::ShowLeaderBoard(LeaderboardType) {
    if (hasInitialised) return RefreshLocalPlayer();
    hasInitialised = true;
    ShowWaiting();
    Refresh();
}

void FacebookFriendsLeaderBoard::Refresh() {
    if (!hasInitialised) return;
    ShowFriendCount();
    FriendsService& friends = *globalContext->friendsService;
    friends.SearchForPlayerProfiles(
        friends.GetAllFriendPlayerIds(),
        FriendsService::FoundProfiles::To<&FacebookFriendsLeaderBoard::OnFriendsFound>(this));
}

void FacebookFriendsLeaderBoard::OnFriendsFound(const std::vector<Shared<PlayerTO>>& profiles) {
    constexpr size_t kLongList = 6;
    const PlayerTO& player = *globalContext->player;
    facebookFriendList = {PlayerService::CreatePlayerInfo(player)};
    std::set<std::string> known{player.playerId.str()};
    for (const Shared<PlayerTO>& profile : profiles) {
        if (known.insert(profile->playerId.str()).second) {
            facebookFriendList.push_back(PlayerService::CreatePlayerInfo(*profile));
        }
    }
    std::ranges::stable_sort(facebookFriendList, std::greater(),
                             [](const Shared<PlayerInfoTO>& info) { return StarsOf(*info); });
    const auto own = std::ranges::find(facebookFriendList, player.playerId,
                                       [](const Shared<PlayerInfoTO>& info) { return info->playerId; });
    m_localPlayerPosition = static_cast<int>(own - facebookFriendList.begin()) + 1;
    const int count = static_cast<int>(facebookFriendList.size());
    const bool isLinked = FacebookService::IsFacebookLinked(*player.coreInfo);
    const int places = globalContext->Config().root->leaderboardConfig->maxPlayersInSingleRequest;
    freePlaces = isLinked ? std::max(0, places - count) : 0;
    hasSecondInvitation = !isLinked && facebookFriendList.size() >= kLongList;
    ShowRows(kRowsBeforeFriends + count + freePlaces + hasSecondInvitation,
             kRowsBeforeFriends + m_localPlayerPosition - 1);
}

void FacebookFriendsLeaderBoard::FillRow(Object& object, int index) {
    auto& row = *object.Get<FriendsBoardRow>();
    const int place = index - kRowsBeforeFriends, count = static_cast<int>(facebookFriendList.size());
    const bool isPlayer = place >= 0 && place < count, isFree = place >= count && place < count + freePlaces;
    row.player->object->SetActive(isPlayer);
    row.freePlace->object->SetActive(isFree);
    row.invitation->object->SetActive(!isPlayer && !isFree);
    const auto invite = Action::To<&FacebookFriendsLeaderBoard::InviteFriend>(this);
    if (isPlayer) {
        row.player->InitDependencies(*globalContext);
        row.player->Setup(place + 1, facebookFriendList[static_cast<size_t>(place)],
                          {CurrencyHelper::CurrencyTemplateId(CurrencyType::Stars)},
                          Callback<const std::string&>::To<&FacebookFriendsLeaderBoard::OnLeaderboardElementClicked>(this));
    } else if (isFree) {
        row.freePlace->Init(*globalContext, place + 1, invite);
    } else {
        row.invitation->Setup(*globalContext, FacebookService::IsFacebookLinked(*globalContext->player->coreInfo), invite,
                              Action::To<&FacebookFriendsLeaderBoard::ShowConnectToFacebookPopup>(this));
    }
}

void FacebookFriendsLeaderBoard::ShowFriendCount() {
    const FriendsService& friends = *globalContext->friendsService;
    friendsNumberAmountText->SetText(std::to_string(friends.totalNumFriends()) + "/" +
                                     std::to_string(friends.GetMaxFriends()));
}

// ---- More friends

void FacebookFriendsLeaderBoard::InviteFriend() {
    const bool isLoggedIn = globalContext->outsideServices->socialNetwork->Account().has_value();
    if (isLoggedIn) return ShowInvitePopup();
    globalContext->facebookService->OpenFacebookLoginDialogAsChild(
        Action::To<&FacebookFriendsLeaderBoard::ShowInvitePopup>(this), parentPopupId);
}
void FacebookFriendsLeaderBoard::ShowInvitePopup() {
    InviteFriendsPopup::Show(*globalContext);
}
void FacebookFriendsLeaderBoard::ShowConnectToFacebookPopup() {
    globalContext->facebookService->OpenFacebookLoginDialogAsChild(
        Action::To<&FacebookFriendsLeaderBoard::Refresh>(this), parentPopupId);
}
void FacebookFriendsLeaderBoard::ShowFriends() {
    FriendsPopup::Show(*globalContext, parentPopupId);
}
