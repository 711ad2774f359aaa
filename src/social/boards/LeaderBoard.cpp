#include "social/boards/LeaderBoard.h"

#include "app/GlobalContext.h"
#include "engine/core/After.h"
#include "social/base/FriendsService.h"
#include "social/boards/LeaderBoardElement.h"
#include "ui/widgets/lists/ListStates.h"
#include "ui/widgets/lists/LongList.h"

UI_TEMPLATE(LeaderBoard, states, leaderboardElements, localPlayerElement)

void LeaderBoard::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    if (LeaderBoardElement* own = localPlayerElement.get()) {
        own->InitDependencies(context);
        own->object->SetActive(false);
    }
}

void LeaderBoard::ShowWaiting() {
    states->ShowWaiting();
    constexpr double kPatienceSeconds = 40;  // the boards are asked for one after the other
    waiting = StartLastingRoutine(After(Wait{kPatienceSeconds}, Action::To<&LeaderBoard::ShowFailed>(this)));
}
void LeaderBoard::ShowFailed() {
    states->ShowFailed({this, [this] {
                            ShowWaiting();
                            AskAgain();
                        }});
}

void LeaderBoard::ShowRows(int count, int ownIndex) {
    waiting.Stop();
    states->ShowRows(count);
    leaderboardElements->Show(count, Callback<Object&, int>::To<&LeaderBoard::FillRow>(this));
    ownRow = ownIndex;
    if (!hasRows && count > 0) rowToSee = ownIndex;
    hasRows = hasRows || count > 0;
}
void LeaderBoard::OnLateFrame(float) {
    const int toSee = std::exchange(rowToSee, -1);
    if (toSee >= 0 && !leaderboardElements->IsInView(toSee)) leaderboardElements->ScrollToRow(toSee);
    LeaderBoardElement* own = localPlayerElement.get();
    if (own) own->object->SetActive(isPinned && !leaderboardElements->IsInView(ownRow));
}

void LeaderBoard::OnLeaderboardElementClicked(const std::string& playerId) {
    if (playerId.empty()) return;
    globalContext->friendsService->ViewPlayerProfile(playerId, Action::To<&LeaderBoard::RefreshLocalPlayer>(this));
}

void LeaderBoard::RefreshLocalPlayer() {
    if (Object* row = leaderboardElements->RowAt(ownRow)) {
        if (auto* element = row->GetInChildren<LeaderBoardElement>()) element->RefreshPlayerView();
    }
    if (LeaderBoardElement* own = localPlayerElement.get()) own->RefreshPlayerView();
}
