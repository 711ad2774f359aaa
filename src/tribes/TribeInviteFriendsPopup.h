// Friends to invite to the player's tribe.
#pragma once

#include "social/FriendLists.h"
#include "ui/UIPopup.h"

class TribeFriendList final : public SelectableFriendList {
    UI_COMPONENT(TribeFriendList, SelectableFriendList)
public:
    void MarkInvited(const std::vector<std::string>& playerIds);

protected:
    bool IsSelectable(const std::string& playerId) const override { return !invited.contains(playerId); }
    void OnFriendsLoaded() override;

private:
    std::set<std::string> invited;
};

class TribeInviteFriendsPopup final : public UIPopup {
    UI_COMPONENT(TribeInviteFriendsPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Tribe/TribeInviteFriendsPopup";

    void Init();

private:
    void OnSelectionChanged(int count);
    void Invite();

    Ref<TribeFriendList> friends;
    Ref<CustomButton> inviteButton;
};
