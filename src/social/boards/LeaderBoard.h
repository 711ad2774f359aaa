// A list of who stands where, with the player's own row marked. While that is out of view it stands below the list,
// where the template has a `localPlayerElement`. The first showing scrolls to it. A derived board says who is on it:
//
//     void FriendsBoard::ShowLeaderBoard(LeaderboardType) { ShowRows(static_cast<int>(friends.size())); }
//     void FriendsBoard::FillRow(Object& row, int index) { row.Get<LeaderBoardElement>()->Setup(index + 1, ...); }
#pragma once

#include <string>

#include "engine/template/Fields.h"
#include "schema/request_types.h"

class GlobalContext;
class LeaderBoardElement;
class ListStates;
class LongList;

class LeaderBoard : public Component {
    UI_COMPONENT(LeaderBoard, Component)
public:
    virtual void InitDependencies(GlobalContext& context);
    virtual void ShowLeaderBoard(LeaderboardType) {}  // again: only the player's own rows may look different
    virtual void RefreshLocalPlayer();

    int localPlayerPosition() const { return m_localPlayerPosition; }  // below 1: not on the board

    int maxScore = -1;  // which fills the bar of a row; set it before the board is shown

protected:
    virtual void FillRow(Object& /*row*/, int /*index*/) {}
    virtual void AskAgain() {}  // the player has pressed the button for it
    void ShowRows(int count, int ownIndex);
    void ShowWaiting();  // at most for some seconds, then the list says that nothing came
    void ShowFailed();
    void OnLeaderboardElementClicked(const std::string& playerId);
    void OnLateFrame(float seconds) override;

    Ref<ListStates> states;
    Ref<LongList> leaderboardElements;
    Optional<LeaderBoardElement> localPlayerElement;

    Ref<GlobalContext> globalContext;
    bool hasInitialised = false;
    int m_localPlayerPosition = -1;
    bool isPinned = false;  // the player's own row has something to show

private:
    RoutineHandle waiting;
    int ownRow = -1;    // below 0: the player is not on the list
    int rowToSee = -1;  // it is scrolled to once the list has its size
    bool hasRows = false;
};
