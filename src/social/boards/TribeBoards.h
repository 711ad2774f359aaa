// The two boards of tribes, and how long the season still lasts: in the leaderboards and on the tribe's own page.
#pragma once

#include "ui/UIPopup.h"

class EndTimeDisplay;
class ToggleButtonGroup;
class TribeLeaderBoard;

class TribeBoards final : public Component {
    UI_COMPONENT(TribeBoards, Component)
public:
    void Init(GlobalContext& context);

private:
    void ShowBoard(int tab);
    void InitSeason();
    void OnSeasonTurned();
    void TellWhoTakesPart();

    Ref<ToggleButtonGroup> tabs;
    Ref<TribeLeaderBoard> leaderboard, xpLeaderboard;
    Ref<EndTimeDisplay> xpTournamentCountdown;

    Ref<GlobalContext> globalContext;
    bool xpTournamentActive = false;
};

class TribeLeaderboardPopup final : public UIPopup {
    UI_COMPONENT(TribeLeaderboardPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Tribe/TribeLeaderboardPopup";

    void Init();

private:
    void OpenUserContributionPopup();

    Ref<TribeBoards> boards;
};
