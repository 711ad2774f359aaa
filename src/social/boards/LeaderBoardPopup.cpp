#include "social/boards/LeaderBoardPopup.h"

#include "codec/Codec.h"
#include "engine/ui/Button.h"
#include "model/PlayerHelper.h"
#include "schema/config.h"
#include "schema/countries.h"
#include "schema/tribes.h"
#include "social/FriendsMessagesTab.h"
#include "social/base/FriendsService.h"
#include "social/boards/FacebookFriendsLeaderBoard.h"
#include "social/boards/TribeBoards.h"
#include "ui/RootUI.h"
#include "ui/main/MenuEntry.h"
#include "ui/widgets/controls/ToggleButton.h"
#include "ui/widgets/displays/CountBadge.h"

UI_TEMPLATE(LeaderBoardPopup, sections, playerBoards, friendLeaderboard, countryLeaderboard, worldLeaderboard,
            messagesTab, messagesNotificationDot, tribeBoards)

namespace {
enum PlayerTab { FriendsTab, CountryTab, WorldTab, MessagesTab };
constexpr int kTribeSection = 1;
}  // namespace

void LeaderBoardPopup::InitDependencies(GlobalContext& context) {
    UIPopup::InitDependencies(context);
    friendLeaderboard->InitDependencies(context);
    for (const auto& board : {countryLeaderboard, worldLeaderboard}) board->InitDependencies(context);
}

void LeaderBoardPopup::Init() {
    const CountryCode country = globalContext->Player().gameData->countryCode;
    if (country != CountryCode::Unknown) playerBoards->SetToggleAllLabels(CountryTab, protobuf::NameOf(country));
    playerBoards->onMemberChanged.Add<&LeaderBoardPopup::ShowPlayerBoard>(this);
    ShowPlayerBoard(FriendsTab);
    messagesTab->Init(*globalContext);
    FriendsService& friends = *globalContext->friendsService;
    friends.onNewNotification.Add<&LeaderBoardPopup::ShowUnreadMessages>(this);
    friends.onNewChatNotification.Add<&LeaderBoardPopup::ShowUnreadMessages>(this);
    friends.onMessagesRead.Add<&LeaderBoardPopup::ShowUnreadMessages>(this);
    ShowUnreadMessages();
    tribeBoards->Init(*globalContext);
    const bool hasTribes = PlayerHelper::IsTribesUnlocked(*globalContext->player->coreInfo, globalContext->Config());
    ToggleButton& tribes = *sections->GetToggleButtonByIndex(kTribeSection);
    tribes.SetInteractable(hasTribes);
    tribes.object->GetInChildren<CustomButton>()->onDisabledClick.Set(
        {this, [this] {
             const int land = globalContext->Config().root->tribeConfig->requiredLandLevel;
             globalContext->rootUI->ShowTopNotification(Translate("Tribe_UnlockLevel", land));
         }});
}

void LeaderBoardPopup::ShowPlayerBoard(int tab) {
    if (tab == FriendsTab) friendLeaderboard->ShowLeaderBoard(LeaderboardType::Unknown);
    if (tab == CountryTab) countryLeaderboard->ShowLeaderBoard(LeaderboardType::Country);
    if (tab == WorldTab) worldLeaderboard->ShowLeaderBoard(LeaderboardType::Global);
}

void LeaderBoardPopup::ShowUnreadMessages() {
    messagesNotificationDot->SetCount(globalContext->friendsService->GetUnreadNotifications());
}

MENU_ENTRY(leaderboardButton,
           {.label = "MainMenu_Leaderboard",
            .unlockLand = [](const RootConfig& root) -> int32_t {
                return root.newPlayerConfig->levelThatLeaderboardUnlocks;
            },
            .lockedMessage = "MainMenu_LeaderboardLocked",
            .count = [](GlobalContext& context) { return context.friendsService->GetUnreadNotifications(); },
            .open = [](GlobalContext& context) { context.rootUI->Open<LeaderBoardPopup>(); }})
