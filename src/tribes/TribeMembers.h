// Who is in a tribe: a row of its lists, all of them by what they have done for the wish tree, and what a leader or a
// first mate can do with one of them.
#pragma once

#include "schema/tribe.h"
#include "social/boards/LeaderBoardElement.h"
#include "ui/UIPopup.h"

class LongList;

class TribeMemberElement final : public LeaderBoardElement {
    UI_COMPONENT(TribeMemberElement, LeaderBoardElement)
public:
    void Setup(int rank, const TribeTO& tribe, const TribeMemberTO& member, int64_t points, Action whenClicked);

private:
    Ref<Text> noteText;  // the role, and when they were last seen
};

// Empty for plain members.
std::string TribeRoleOf(const LocalisationRepository& texts, const TribeTO& tribe, const TribeMemberTO& member);

class TribeMemberLeaderBoardPopup final : public UIPopup {
    UI_COMPONENT(TribeMemberLeaderBoardPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Tribe/TribeMemberLeaderboardPopup";

    void Init(Shared<TribeTO> tribe);

private:
    void ShowMembers();
    void FillRow(Object& row, int index);

    Ref<LongList> members;

    Shared<TribeTO> tribeTO;
    std::vector<Shared<TribeMemberTO>> membersToShow;
};

class TribeUserContributionPopup final : public UIPopup {
    UI_COMPONENT(TribeUserContributionPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Tribe/TribeUserContributionPopup";

    // The action runs after somebody was promoted, demoted or removed.
    void Init(const TribeTO& tribe, const TribeMemberTO& member, Action whenTribeChanged = {});

private:
    void InitButtons(const TribeMemberTO& member);
    Shared<TribeTO> OwnTribe() const;       // empty: the player is in none
    TribeMemberTO* Member(TribeTO& tribe);  // null: no longer in it
    void ViewProfile();
    void OnPromoteClicked() { SetManager(true); }
    void OnDemoteClicked() { SetManager(false); }
    void SetManager(bool isManager);
    void OnRemoveMemberClicked();
    void Remove();
    void TellAndClose();

    Ref<CustomButton> promoteButton, demoteButton, removeMemberButton;
    Ref<FacebookPlayerDisplay> playerDisplay;
    Ref<Text> tribeRoleText, infoText;

    std::string memberId;
    Action onTribeChanged;
};
