// Tribes by the stars of their members, or by what they have gathered in the season. The theme's part `tribeBoard` is
// one in the game's look.
#pragma once

#include "schema/friends.h"
#include "schema/tribe.h"
#include "social/boards/LeaderBoard.h"
#include "social/boards/LeaderBoardElement.h"

class TribeInfoDisplay;

class TribeLeaderboardElement final : public LeaderBoardElement {
    UI_COMPONENT(TribeLeaderboardElement, LeaderBoardElement)
public:
    void Setup(int rank, const TribeBasicInfo& tribe, LeaderboardType type, bool isOwn, Action whenClicked = {});

private:
    Ref<TribeInfoDisplay> tribeInfoDisplay;
};

class TribeLeaderBoard final : public LeaderBoard {
    UI_COMPONENT(TribeLeaderBoard, LeaderBoard)
public:
    void ShowLeaderBoard(LeaderboardType type) override;
    int localTribePosition() const { return m_localTribePosition; }

private:
    bool IsInTribe() const;
    const TribeTO* OwnTribe() const;  // null: the player is in none, or it is not known yet
    void OnLeaderboardUpdated(const Shared<LeaderBoardTO>& list, int playerPosition, int tribePosition);
    void DisplayLocalPlayer();
    void AskAgain() override;
    void FillRow(Object& row, int index) override;

    Ref<Object> noTribe;  // in place of the row of the player's own

    LeaderboardType leaderboardType = LeaderboardType::Unknown;
    Shared<LeaderBoardTO> received;
    int m_localTribePosition = 0;
};
