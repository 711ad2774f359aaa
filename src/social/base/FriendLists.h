// Lists of people, of any length: a row shows somebody's picture, name, stars and when they were last seen. A tap on it
// opens their profile, and its button asks them to be friends. The theme's part `friendRow` is one in the game's look.
//
//     friends: SelectableFriendList+filledList none=@Standard_NoFriends     in the template; a tab may lie around it
//       friendViewParent: LongList gap=8
//         rowTemplate: template
//           selectableFriendRow
//
//     friends->InitDependencies(context);
//     friends->ShowFriends();                       // the player's, once the server has told who they are
//
// Rows exist only while they are in view: what is chosen of them is kept by the list, not by the row.
#pragma once

#include <set>

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/player.h"
#include "schema/profiles.h"
#include "ui/ContextUser.h"

class FacebookPlayerDisplay;
class GlobalContext;
class ListStates;
class LongList;
class ToggleButton;
struct StyleRef;

class FriendListView : public Component, public ContextUser {
    UI_COMPONENT(FriendListView, Component)
public:
    void Init(const Shared<PlayerInfoTO>& player, bool showAddButton);  // may be called again for somebody else

    Event<const std::string&> OnInvitePressed, OnViewPressed;  // with the player's id
    const std::string& GetPlayerId() const { return playerId; }
    CustomButton* InviteButton() const { return inviteButton.get(); }

protected:
    virtual void PostInit(bool showAddButton);

private:
    void SetLastSeenTime(int64_t timeMs);
    void OnButtonClick();
    void OnViewClick() { OnViewPressed(playerId); }

    Ref<FacebookPlayerDisplay> facebookDisplay;
    Optional<CustomButton> listViewButton, inviteButton;
    Optional<Text> starCount, lastSeenTimeText;
    Optional<Object> facebookIndicator;  // a friend in the social network

    std::string playerId;
};

// A row with a check box, which a tap on the row changes; the picture opens the profile. Who cannot be chosen has a
// remark in its place, such as "Sent", and the row opens the profile, too.
class SelectableFriendView : public FriendListView {
    UI_COMPONENT(SelectableFriendView, FriendListView)
public:
    Event<SelectableFriendView*, bool> onCheckboxValueChange;  // by the player
    void ShowChecked(bool isChecked);
    void SetSelectable(bool isSelectable);

protected:
    void PostInit(bool showAddButton) override;

private:
    void OnChecked(bool isChecked) { onCheckboxValueChange(this, isChecked); }
    void OnRowClicked();

    Ref<CustomButton> viewButton;
    Ref<ToggleButton> MessageCheckBox;
    Optional<Group> ToggleCanvasGroup;
    Optional<Object> indicatorObject;
};

class FriendListBase : public Component, public ContextUser {
    UI_COMPONENT(FriendListBase, Component)
public:
    void ShowFriends();  // asks the server; when it does not answer, the list offers to ask again
    void ShowPlayers(std::vector<Shared<PlayerInfoTO>> players);
    const std::vector<Shared<PlayerInfoTO>>& Players() const { return all; }  // hidden ones too
    void ApplyFilter(const std::string& filterString);  // shows those whose name has it; empty: all
    void RefreshRows();                                 // those in view, after something about them has changed
    void DoFriendProfileView(const std::string& playerId);

    // "3/100", in the letters of the last argument when there is no room for more.
    static void ShowFriendCount(const GlobalContext& context, Text& text, const StyleRef& whenFull);

protected:
    // A row has come into view, or shows somebody else.
    virtual void PostFriendViewCreation(FriendListView&, const PlayerInfoTO&) {}
    virtual void OnFriendsLoaded() {}

private:
    void ShowFiltered();
    void FillRow(Object& row, int index);
    void OnFriendsFound(const std::vector<Shared<PlayerTO>>& friends);

    Ref<ListStates> friendStates;
    Ref<LongList> friendViewParent;
    Optional<Object> noMatch;  // says so; lists with a filter have it
    bool onlyInGame = false;   // without those of the social network alone

    std::vector<Shared<PlayerInfoTO>> all, shown;
    std::string filter;
};

// Some of them can be chosen; the list says how many at most.
class SelectableFriendList : public FriendListBase {
    UI_COMPONENT(SelectableFriendList, FriendListBase)
public:
    void InitDependencies(GlobalContext& context) override;

    Event<int> currentlySelectedChanged;  // how many are chosen

    std::vector<std::string> GetSelectedPlayerIds() const;  // in the order of the list
    int NumSelected() const { return static_cast<int>(selected.size()); }
    void SetMaxSelectable(int count) { maxSelectable = count; }
    void SelectPlayerId(const std::string& playerId);
    void SelectAllPossible();  // from the top
    void ClearSelection();

protected:
    virtual bool IsSelectable(const std::string& /*playerId*/) const { return true; }
    void PostFriendViewCreation(FriendListView& view, const PlayerInfoTO& player) override;
    void OnFriendsLoaded() override;

private:
    void OnCheckBoxChange(SelectableFriendView* view, bool isOn);

    std::set<std::string> selected;
    int maxSelectable = 1;
};
