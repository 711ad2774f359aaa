// The button of a tournament: besides the event's bar it shows the player's place, which rises at once with the points.
// The template starts from `TournamentMetaGameButtonUpdater+eventButtonBody`.
#pragma once

#include "events/base/MetaGameButtonUpdater.h"
#include "schema/forward/friends.h"

class TournamentMetaGameButtonUpdater : public MetaGameButtonUpdater {
    UI_COMPONENT(TournamentMetaGameButtonUpdater, MetaGameButtonUpdater)
public:
    void Init(GlobalContext& context, const MetaGameTemplate& event) override;
    void UpdateProgressBar() override;

protected:
    void Open() override;
    void OnDestroyed() override;
    virtual void OnLeaderboardUpdated(const Shared<LeaderBoardTO>& board, int position, int tribePosition);
    virtual void SetPositionText(int position);

private:
    int64_t PointsIn(const MetaGameTemplate& event) const;
    void RefreshLeaderboardPosition();

    Optional<Text> positionText;
    Optional<Object> positionObject;  // the text with what is behind it
    Optional<Image> tournamentTrophyImage;

    int playerPosition = 0;  // the last that was shown; 0: none
    int64_t playerCurrency = 0;
};

// With a second button for the board, and the number of tickets that can be played.
class TournamentMetaGameButtonUpdaterWithLeaderboardButton final : public TournamentMetaGameButtonUpdater {
    UI_COMPONENT(TournamentMetaGameButtonUpdaterWithLeaderboardButton, TournamentMetaGameButtonUpdater)
public:
    void Init(GlobalContext& context, const MetaGameTemplate& event) override;
    void UpdateProgressBar() override;
    bool HasNotifications() const override;

protected:
    void OnLeaderboardUpdated(const Shared<LeaderBoardTO>& board, int position, int tribePosition) override;
    void SetPositionText(int position) override;

private:
    void ShowBoard();
    void RefreshNumber();

    Ref<CustomButton> leaderboardButton;
    Ref<CountBadge> notification;
};
