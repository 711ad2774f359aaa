// All that friends have sent and the player may answer, in one list. Several can be ticked, and then deleted or marked
// as read. The theme's part `friendMessages` is one:
//
//     tabs: UITab
//       messagesTab: friendMessages
//
//     messagesTab->Init(context);
#pragma once

#include <set>

#include "engine/core/Callback.h"
#include "engine/core/Routine.h"
#include "engine/template/Fields.h"
#include "social/base/FriendMessages.h"
#include "ui/ContextUser.h"

class FacebookPlayerDisplay;
class GlobalContext;
class ListStates;
class LongList;
class ToggleButton;

// A row: who it is from, what it is about, and the button that answers it.
class MessageView final : public Component, public ContextUser {
    UI_COMPONENT(MessageView, Component)
public:
    void Init(const FriendMessage& shown, bool isChecked);  // may be called again for another one
    void HideCheckbox();

    Event<const FriendMessage&, bool> OnToggleChanged;
    Event<const FriendMessage&> OnAccepted, OnViewClicked, OnViewProfilePicturePressed;

private:
    void Tell(const Event<const FriendMessage&>& event);
    void OnAcceptClicked() { Tell(OnAccepted); }
    void OnViewPressed() { Tell(OnViewClicked); }
    void OnProfilePressed() { Tell(OnViewProfilePicturePressed); }
    void OnChecked(bool isOn);
    void OnHugsOver();

    Ref<Text> dataText;
    Ref<ToggleButton> messageCheckBox;
    Optional<Object> messageReadImg, messageUnreadImg;
    Ref<FacebookPlayerDisplay> profilePictureDisplay;
    Ref<CustomButton> acceptInviteButton, viewButton, hugAcceptButton;

    FriendMessage message;
};

class FriendsMessagesTab final : public Component {
    UI_COMPONENT(FriendsMessagesTab, Component)
public:
    void Init(GlobalContext& context);
    void Refresh();

protected:
    void OnEnabled() override;

private:
    std::vector<std::string> Unknown() const;
    void LoadNames(const std::vector<std::string>& ids);
    void FillRow(Object& row, int index);
    void RefreshButtons();
    bool IsTicked(const FriendMessage& message) const;

    void OnRowTicked(const FriendMessage& message, bool isOn);
    void OnRowAccepted(const FriendMessage& message);
    void ViewMessageSenderProfile(const FriendMessage& message);
    void OpenChat(const FriendMessage& message);
    void AskToDelete();
    void DeleteTicked();
    void SetMessageAsRead();
    void SelectAll();

    Ref<ListStates> messageListSection;
    Ref<LongList> messageListContainer;
    Ref<CustomButton> deleteButton, markAsReadButton, selectAllButton;

    Ref<GlobalContext> globalContext;
    std::vector<FriendMessage> messages, ticked;
    std::set<std::string> withoutName;
    bool isLoadingNames = false;
};
