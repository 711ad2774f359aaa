// Friends to invite to the player's tribe.
#pragma once

#include <set>

#include "social/base/FriendLists.h"
#include "ui/UIPopup.h"

class TribeFriendList final : public FriendListBase {
    UI_COMPONENT(TribeFriendList, FriendListBase)
protected:
    void PostFriendViewCreation(FriendListView& view, const PlayerInfoTO& player) override;
    void OnFriendsLoaded() override;

private:
    void OnInviteFriendPressed(const std::string& playerId);

    std::set<std::string> invited;
};

class TribeInviteFriendsPopup final : public UIPopup {
    UI_COMPONENT(TribeInviteFriendsPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Tribe/TribeInviteFriendsPopup";

    void Init();

private:
    Ref<TribeFriendList> friends;
};
