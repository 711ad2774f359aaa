// Players to choose a target from: friends, or those who have attacked the player.
#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Fresh.h"
#include "schema/profiles.h"
#include "ui/UIPopup.h"
#include "ui/widgets/lists/DelayedListElementAdder.h"

class FacebookPlayerDisplay;
class ListStates;

class AttackFriendView final : public Component {
    UI_COMPONENT(AttackFriendView, Component)
public:
    void Init(GlobalContext& context, const std::string& playerId, bool isNamed, Action onAttackPressed);

private:
    Ref<FacebookPlayerDisplay> playerDisplay;
    Ref<Object> coins;        // what they have, if that is known
    Ref<Object> namedMark;    // on the player whom the server has named
    Ref<Object> peaceShield;  // nobody can attack them
    Ref<CustomButton> attackButton;
};

class AttackFriendsPopup final : public UIPopup {
    UI_COMPONENT(AttackFriendsPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/AttackingPlayers/AttackFriendsPopup";
    static constexpr const char* kRevengeTemplate = "UI/AttackingPlayers/AttackRevengePopup";

    // Marks the player `namedPlayerId`.
    void Init(const std::string& popupTitle, const std::vector<std::string>& playerIds,
              const std::string& namedPlayerId, Callback<const std::string&> onPlayerChosen);

    std::string GetTitleText() const override { return title; }

private:
    Shared<PlayerInfoTO> Known(const std::string& playerId) const;  // empty: the profile is not here yet
    void ShowPlayers();
    void AddRows();
    void OnRowAdded(AttackFriendView& row);
    void OnAttackFriendPressed(const std::string& playerId);

    Template<AttackFriendView> attackFriendViewPrefab;
    Ref<Object> attackFriendViewParent;
    Ref<ListStates> players;

    std::string title, namedPlayerId;
    std::vector<std::string> playerIds;
    Fresh<std::unique_ptr<DelayedListElementAdder<AttackFriendView>>> rows;
    Callback<const std::string&> onFriendChosen;
};
