// A tribe in detail: what it is, who is in it, and what the player can do about it: join, apply, or as a member leave,
// invite, edit and answer requests.
#pragma once

#include "schema/forward/friends.h"
#include "schema/tribe.h"
#include "ui/UIPopup.h"

class CountBadge;
class FacebookPlayerDisplay;
class ListStates;
class LongList;
class ToggleButtonGroup;
class TribeInfoDisplay;

class TribeInfoPopup final : public UIPopup {
    UI_COMPONENT(TribeInfoPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Tribe/TribeInfoPopup";

    // The action runs when the player has joined or left, and when members have come or gone.
    void Init(Shared<TribeTO> tribe, Action whenMembershipChanged);
    void Refresh();  // there is news of the tribe

private:
    void UpdateTribeMembership();
    void ShowTribe();
    void RefreshButtons();
    void ShowTribeMembers(int sorting);
    void FillRow(Object& row, int index);
    int64_t PointsOf(const TribeMemberTO& member) const;
    void ShowRank(const Shared<LeaderBoardTO>& board, int playerPosition, int tribePosition);

    void OnJoinTribeClicked();
    void OnApproveMembersClicked();
    void OnRecruitClicked();
    void OpenTribeMemberLeaderboard();
    void OnEditTribeClicked();
    void OnLeaveTribeClicked();
    void Leave();

    Ref<TribeInfoDisplay> tribeInfoDisplay;
    Ref<Text> leaderboardPositionText, tribeSloganText, tribeVisibilityText, tribeStarRequirementText, appliedText;
    Ref<CustomButton> recruitButton, joinButton, leaveButton, editTribeButton, memberApplicationButton;
    Ref<CountBadge> applicationCount;
    Ref<ToggleButtonGroup> sortingMethods;
    Ref<LongList> tribeMembers;

    Shared<TribeTO> tribeTO;
    std::vector<Shared<TribeMemberTO>> tribeMemberList;
    int memberSortingMethod = 0;
    Action onTribeMembershipChanged;
};

// A player who would like to join.
class TribeJoinRequestElement final : public Component {
    UI_COMPONENT(TribeJoinRequestElement, Component)
public:
    using Answered = std::function<bool(bool isAccepted)>;  // false: it cannot be, and the request stays
    void Init(GlobalContext& context, const TribeMemberTO& applicant, Answered whenAnswered);

private:
    void Answer(bool isAccepted);

    Ref<FacebookPlayerDisplay> playerDisplay;
    Ref<CustomButton> acceptButton, rejectButton;

    Answered onAnswered;
};

class TribeMemberApprovalPopup final : public UIPopup {
    UI_COMPONENT(TribeMemberApprovalPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Tribe/TribeMemberApprovalPopup";

    void Init(Shared<TribeTO> tribe, Action whenChanged);  // runs once, after it has closed

private:
    bool Answer(const std::string& playerId, bool isAccepted);

    Template<TribeJoinRequestElement> requestTemplate;
    Ref<Object> tribeJoinRequestParent;
    Ref<ListStates> requests;

    Shared<TribeTO> tribeTO;
    int waiting = 0;
};
