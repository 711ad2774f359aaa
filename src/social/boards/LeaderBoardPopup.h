// Where the player stands: among friends, in the country, in the world; and the tribes.
#pragma once

#include "ui/UIPopup.h"

class CountBadge;
class FacebookFriendsLeaderBoard;
class FriendsMessagesTab;
class LeaderBoard;
class ToggleButtonGroup;
class TribeBoards;

class LeaderBoardPopup final : public UIPopup {
    UI_COMPONENT(LeaderBoardPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/LeaderBoard/LeaderBoardPopup";

    void Init();

    void InitDependencies(GlobalContext& context) override;

private:
    void ShowPlayerBoard(int tab);
    void ShowUnreadMessages();

    Ref<ToggleButtonGroup> sections, playerBoards;
    Ref<FacebookFriendsLeaderBoard> friendLeaderboard;
    Ref<LeaderBoard> countryLeaderboard, worldLeaderboard;
    Ref<FriendsMessagesTab> messagesTab;
    Ref<CountBadge> messagesNotificationDot;
    Ref<TribeBoards> tribeBoards;
};
