#include "social/FriendsMessagesTab.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/PlayerCache.h"
#include "app/TimeFormatHelper.h"
#include "engine/core/After.h"
#include "engine/core/Contains.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/PlayerService.h"
#include "schema/tribe.h"
#include "social/FriendChatPopup.h"
#include "social/base/FriendsService.h"
#include "tribes/TribeDialog.h"
#include "tribes/base/TribeActions.h"
#include "tribes/base/WishTreeActions.h"
#include "ui/ConfirmationPopup.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/widgets/controls/ToggleButton.h"
#include "ui/widgets/displays/FacebookPlayerDisplay.h"
#include "ui/widgets/lists/ListStates.h"
#include "ui/widgets/lists/LongList.h"

UI_TEMPLATE(MessageView, dataText, messageCheckBox, messageReadImg, messageUnreadImg, profilePictureDisplay,
            acceptInviteButton, viewButton, hugAcceptButton)
UI_TEMPLATE(FriendsMessagesTab, messageListSection, messageListContainer, deleteButton, markAsReadButton,
            selectAllButton)

// ---- A row

void MessageView::Init(const FriendMessage& shown, bool isChecked) {
    constexpr const char* kLines[] = {"FriendsDialog_Messages_FriendInviteFrom", "FriendsDialog_Messages_HugFrom",
                                      "FriendsDialog_Messages_TribeJoinRequestReceived",
                                      "FriendsDialog_Messages_MessageType"};
    message = shown;
    const LocalisationRepository& texts = *globalContext->localisation;
    const std::string ago = TimeFormatHelper::TimeAgo(message.timeMs, *globalContext->serverTime, texts, 2);
    const char* line = message.isAnswered ? "FriendsDialog_Messages_Answered" : kLines[message.kind];
    dataText->SetText(texts.GetFormattedTranslation(line, ago));

    const Callback<const std::string&> view = Callback<const std::string&>::To<&MessageView::OnProfilePressed>(this);
    profilePictureDisplay->InitDependencies(*globalContext);
    profilePictureDisplay->Init(*globalContext->playerCache->GetPlayerData(message.from, false)->playerLandInfo,
                                {.onClicked = view});

    const bool isChat = message.kind == FriendMessage::Chat, isHug = message.kind == FriendMessage::Hug;
    messageCheckBox->Set(isChecked, false);
    messageCheckBox->onValueChanged.Set(Callback<bool>::To<&MessageView::OnChecked>(this));
    if (Object* read = messageReadImg.get()) read->SetActive(isChat && !message.isUnread);
    if (Object* unread = messageUnreadImg.get()) unread->SetActive(isChat && message.isUnread);
    viewButton->object->SetActive(isChat);
    viewButton->SetAction<&MessageView::OnViewPressed>(this);
    acceptInviteButton->object->SetActive(!isChat && !isHug);
    acceptInviteButton->SetAction<&MessageView::OnAcceptClicked>(this);
    hugAcceptButton->object->SetActive(isHug);
    hugAcceptButton->SetInteractable(isHug && FriendMessages::CanAcceptHugs(*globalContext));
    hugAcceptButton->SetAction<&MessageView::OnAcceptClicked>(this);
    hugAcceptButton->onDisabledClick.Set(Action::To<&MessageView::OnHugsOver>(this));
}

void MessageView::HideCheckbox() {
    messageCheckBox->object->SetActive(false);
}
// Copies the message: while it is being handled the row may get another one.
void MessageView::Tell(const Event<const FriendMessage&>& event) {
    const FriendMessage told = message;
    event(told);
}
void MessageView::OnChecked(bool isOn) {
    const FriendMessage told = message;
    OnToggleChanged(told, isOn);
}
void MessageView::OnHugsOver() {
    globalContext->rootUI->ShowTopNotification(Translate("Hugs_Over"));
}

// ---- The list

void FriendsMessagesTab::Init(GlobalContext& context) {
    globalContext = &context;
    FriendsService& service = *context.friendsService;
    service.onNewNotification.Add<&FriendsMessagesTab::Refresh>(this);
    service.onNewChatNotification.Add<&FriendsMessagesTab::Refresh>(this);
    service.onFirstChatMessage.Add<&FriendsMessagesTab::Refresh>(this);
    service.onNewFriend.Add<&FriendsMessagesTab::Refresh>(this);
    deleteButton->SetAction<&FriendsMessagesTab::AskToDelete>(this);
    markAsReadButton->SetAction<&FriendsMessagesTab::SetMessageAsRead>(this);
    selectAllButton->SetAction<&FriendsMessagesTab::SelectAll>(this);
    // Waits a frame: a tab that is not the first is hidden only after this, and what nobody has seen must not count as
    // read.
    StartRoutine(After(NextFrame{}, Action::To<&FriendsMessagesTab::OnEnabled>(this)));
}

void FriendsMessagesTab::OnEnabled() {
    if (globalContext) Refresh();
}

// Friends who have written and whose names are not known yet. Those who turned out to have chosen none are not asked
// for again.
std::vector<std::string> FriendsMessagesTab::Unknown() const {
    std::vector<std::string> ids;
    for (const FriendMessage& chat : FriendMessages::Chats(*globalContext)) {
        if (chat.from->playerName.empty() && !withoutName.contains(chat.id)) ids.push_back(chat.id);
    }
    return ids;
}
void FriendsMessagesTab::LoadNames(const std::vector<std::string>& ids) {
    messageListSection->ShowWaiting();
    RefreshButtons();
    if (std::exchange(isLoadingNames, true)) return;
    const auto known = [this, ids](const std::vector<Shared<PlayerTO>>& found) {
        isLoadingNames = false;
        withoutName.insert(ids.begin(), ids.end());
        for (const Shared<PlayerTO>& player : found) {
            globalContext->playerCache->GetPlayerData(PlayerService::CreatePlayerInfo(*player), true);
        }
        Refresh();
    };
    const auto failed = [this] {
        isLoadingNames = false;
        messageListSection->ShowFailed(Action::To<&FriendsMessagesTab::Refresh>(this));
    };
    globalContext->friendsService->SearchForPlayerProfiles(ids, {this, known}, {this, failed});
}

void FriendsMessagesTab::Refresh() {
    if (!object->IsActiveInTree()) return;  // it is done when it is shown
    if (const auto unknown = Unknown(); !unknown.empty()) return LoadNames(unknown);
    messages = FriendMessages::All(*globalContext);
    std::erase_if(ticked, [&](const FriendMessage& old) { return !Contains(messages, old); });
    messageListContainer->Show(static_cast<int>(messages.size()),
                               Callback<Object&, int>::To<&FriendsMessagesTab::FillRow>(this));
    messageListSection->ShowRows(static_cast<int>(messages.size()));
    FriendMessages::MarkRequestsAsSeen(*globalContext);
    RefreshButtons();
}

void FriendsMessagesTab::FillRow(Object& row, int index) {
    using Told = Callback<const FriendMessage&>;
    auto* view = row.Get<MessageView>();
    const FriendMessage& message = messages[index];
    view->InitDependencies(*globalContext);
    view->OnToggleChanged.Set(Callback<const FriendMessage&, bool>::To<&FriendsMessagesTab::OnRowTicked>(this));
    view->OnAccepted.Set(Told::To<&FriendsMessagesTab::OnRowAccepted>(this));
    view->OnViewClicked.Set(Told::To<&FriendsMessagesTab::OpenChat>(this));
    view->OnViewProfilePicturePressed.Set(Told::To<&FriendsMessagesTab::ViewMessageSenderProfile>(this));
    view->Init(message, IsTicked(message));
}

// ---- Several at once

bool FriendsMessagesTab::IsTicked(const FriendMessage& message) const {
    return Contains(ticked, message);
}

void FriendsMessagesTab::OnRowTicked(const FriendMessage& message, bool isOn) {
    std::erase(ticked, message);
    if (isOn) ticked.push_back(message);
    RefreshButtons();
}

void FriendsMessagesTab::RefreshButtons() {
    const bool areAllTicked = !messages.empty() && ticked.size() >= messages.size();
    deleteButton->SetInteractable(std::ranges::any_of(ticked, &FriendMessage::IsRequest));
    markAsReadButton->SetInteractable(std::ranges::any_of(
        messages, [&](const FriendMessage& message) { return message.isUnread && IsTicked(message); }));
    selectAllButton->SetInteractable(!messages.empty());
    selectAllButton->SetLabelText(globalContext->localisation->GetTranslation(
        areAllTicked ? "FriendsDialog_Messages_SelectNone" : "FriendsDialog_Messages_SelectAll"));
}

void FriendsMessagesTab::SelectAll() {
    const bool areAllTicked = ticked.size() >= messages.size();
    ticked = areAllTicked ? std::vector<FriendMessage>() : messages;
    messageListContainer->Refresh();
    RefreshButtons();
}

void FriendsMessagesTab::AskToDelete() {
    const auto chosen = std::ranges::count_if(ticked, &FriendMessage::IsRequest);
    const LocalisationRepository& texts = *globalContext->localisation;
    globalContext->rootUI->OpenAbove<ConfirmationPopup>(
        FormatText(texts.GetQuantityDependentTranslation("FriendsDialog_Messages_BinConfirmation", chosen), {chosen}),
        Action::To<&FriendsMessagesTab::DeleteTicked>(this), Action());
}
// The sender of a deleted invitation to a tribe is not told: the server knows no refusal.
void FriendsMessagesTab::DeleteTicked() {
    std::vector<std::string> ids;
    for (const FriendMessage& message : ticked) {
        if (message.kind == FriendMessage::TribeInvitation) {
            globalContext->friendsService->RemoveTribeNotification(message.id);
        } else if (message.IsRequest()) {
            ids.push_back(message.id);
            globalContext->friendsService->RemoveFriendNotification(message.id);
        }
    }
    if (!ids.empty()) globalContext->friendsService->DeleteMessages(ids);
    ticked.clear();
    Refresh();
}

void FriendsMessagesTab::SetMessageAsRead() {
    for (const FriendMessage& message : ticked) {
        if (message.kind == FriendMessage::Chat) FriendMessages::MarkChatAsRead(*globalContext, message.id);
    }
    ticked.clear();
    Refresh();
}

// ---- Answers

void FriendsMessagesTab::OnRowAccepted(const FriendMessage& message) {
    FriendsService& service = *globalContext->friendsService;
    if (message.kind == FriendMessage::Hug) {
        std::ignore = FriendMessages::AcceptHug(*globalContext, message.id);
    } else if (message.kind == FriendMessage::FriendRequest) {
        service.AcceptFriendInvite(message.id, message.from->playerId.str());
        service.RemoveFriendNotification(message.id);
    } else {
        const auto joined = [this, id = message.id](bool hasWorked) {
            const Shared<const TribeTO> tribe = WishTreeActions::OwnTribe(*globalContext);
            if (hasWorked && tribe) {
                globalContext->friendsService->RemoveTribeNotification(id);
                globalContext->rootUI->ShowTopSuccess(globalContext->localisation->GetFormattedTranslation(
                    "Tribe_Welcome", tribe->tribeBasicInfo->tribeName));
                const MainDialog* main = globalContext->rootUI->GetMainDialog();  // which may show the tribes below
                if (auto* page = main ? main->GetPage<TribeDialog>() : nullptr) page->RefreshPages();
            }
            Refresh();
        };
        TribeActions::JoinTribeAfterInvite(*globalContext, message.id, message.tribeId, {this, joined});
        return;
    }
    Refresh();
}

void FriendsMessagesTab::ViewMessageSenderProfile(const FriendMessage& message) {
    globalContext->friendsService->ViewPlayerProfile(message.from->playerId.str());
}
void FriendsMessagesTab::OpenChat(const FriendMessage& message) {
    auto* popup = globalContext->rootUI->OpenAbove<FriendChatPopup>(message.from);
    if (popup) popup->AddCloseAction(Action::To<&FriendsMessagesTab::Refresh>(this));
}
