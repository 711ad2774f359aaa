// The player's place in a tournament, on the screens of its event; a click opens the leaderboard.
//
//     leaderboardButton->InitDependencies(context);
//     leaderboardButton->Init(event);
//     leaderboardButton->Refresh();  // after points have been won: the first ones put the player on the board
#pragma once

#include <string>

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/forward/events.h"
#include "schema/friends.h"
#include "ui/ContextUser.h"

class LeaderboardButton : public Component, public ContextUser {
    UI_COMPONENT(LeaderboardButton, Component)
public:
    void Init(const MetaGameTemplate& tournament, Action whenClicked = {});
    void Refresh();
    void SetLeaderboardPositionText(int position);
    void Pulse();  // with each point that arrives

protected:
    virtual void OnLeaderboardButtonClicked();

private:
    void OnLeaderboardUpdated(const Shared<LeaderBoardTO>& list, int position, int tribePosition);

    Ref<CustomButton> leaderboardButton;
    Optional<Image> metaGameIconImage;
    Optional<SimpleAnimation> iconMoves;

    std::string tournamentId;
    Action onClicked;
    bool playerInLeaderboard = false;
    int64_t knownPoints = -1;  // with more of them the place may be another one
};
