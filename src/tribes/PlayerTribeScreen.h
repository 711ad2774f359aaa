// The player's own tribe: who it is, how far it is, and its tree and market.
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/friends.h"
#include "schema/tribe.h"

class CountBadge;
class GlobalContext;
class SliderController;
class ToggleButtonGroup;
class TribeChat;
class TribeInfoDisplay;
class TribeMarket;
class TribeTree;

class PlayerTribeScreen final : public Component {
    UI_COMPONENT(PlayerTribeScreen, Component)
public:
    void Init(GlobalContext& context, Action whenMembershipChanged);
    void Refresh();
    void ShowGains();  // coins came or went, and experience with them
    bool IsTreeOpen() const { return openTab == 0; }

protected:
    void OnFrame(float seconds) override;

private:
    void ShowLevel(const TribeBasicInfo& info);
    void OnLeaderboardRefreshed(const Shared<LeaderBoardTO>& board, int playerPosition, int tribePosition);
    void OpenTribeLeaderboard();
    void OpenTribeMemberLeaderboard();
    void ShowInfo();
    void OnTabChanged(int tab);
    void ShowWhatWaitsInChat();
    void ShowAffordableCount(int count);  // of the market's goods
    void OnNewChatMessage(const TribeChatTO& chat);
    void AskForCard(const std::string& cardId);  // in the chat, which opens

    Ref<TribeInfoDisplay> playerTribeInfoDisplay;
    Ref<CustomButton> playerTribeInfoButton, leaderboardButton, membersButton;
    Ref<SliderController> xpSlider;
    Ref<CountBadge> tribeInfoNotificationObject, treeNotificationObject, chatNotificationObject,
        marketNotificationObject;
    Ref<ToggleButtonGroup> tabs;
    Ref<TribeTree> tribeTree;
    Ref<TribeChat> tribeChat;
    Ref<TribeMarket> tribeMarket;

    Ref<GlobalContext> globalContext;
    Action onTribeMembershipChanged;
    int openTab = 0, newMessages = 0;
    std::string tribeId;   // of the one that is shown
    int64_t shownDay = 0;  // its end
    int64_t shownLevel = 0;
};
