#include "social/FriendChatPopup.h"

#include "app/LocalisationRepository.h"
#include "app/Names.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "engine/core/Assured.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Widgets.h"
#include "game/cards/SendCardsPopup.h"
#include "model/PlayerHelper.h"
#include "net/AuditChange.h"
#include "net/Enact.h"
#include "schema/config.h"
#include "schema/social.h"
#include "schema/social_audits.h"
#include "schema/tribes.h"
#include "social/TribeAskSelectionPopup.h"
#include "social/base/FriendMessages.h"
#include "social/base/FriendsService.h"
#include "ui/RootUI.h"
#include "ui/widgets/controls/InputFieldController.h"

UI_TEMPLATE(FriendChatPopup, chatList, friendTextPrefab, ownTextPrefab, friendCardPrefab, ownCardPrefab,
            inputFieldController, friendNameText, emptyChat, emptyChatText)
UI_CALLS(FriendChatPopup, SendChatMessage, AskForCard)

void FriendChatPopup::Init(const Shared<PlayerInfoTO>& friendInfo) {
    constexpr int kMinsBetweenMarkers = 1;
    targetPlayer = friendInfo;
    chatList->Init(*globalContext, kMinsBetweenMarkers, ChatList::MakeRow::To<&FriendChatPopup::ShowChatMessage>(this));
    ShowHistory();
    const std::string name = GetPlayerName(*globalContext->localisation, *targetPlayer);
    friendNameText->SetText(name);
    emptyChatText->SetText(Translate("FriendChat_Begin", name));
    inputFieldController->Input().SetCharacterLimit(
        globalContext->Config().root->tribeConfig->tribeChatConfig->maxMessageLength);
    inputFieldController->Input().onEntered.Add({this, [this](const std::string&) { SendChatMessage(); }});
    globalContext->friendsService->onNewChatNotification.Add<&FriendChatPopup::OnNewChatNotification>(this);
    StartRoutine(SendReadMessageAuditLoopRoutine());
    const Action markAsRead(globalContext.get(), [context = globalContext, id = targetPlayer->playerId.str()] {
        FriendMessages::MarkChatAsRead(*context, id);
    });
    AddCloseAction(Assured(markAsRead));
}

void FriendChatPopup::ShowHistory() {
    std::vector<ChatLine> lines;
    for (const SocialChatTO& line : Lines()) lines.push_back({.timeMs = line.time});
    std::ranges::sort(lines, {}, &ChatLine::timeMs);
    emptyChat->SetActive(lines.empty());
    chatList->Show(std::move(lines));
}

void FriendChatPopup::ShowChatMessage(const ChatLine& line, Object& parent) {
    const auto lines = Lines();
    const SocialChatTO* message = lines.Find(line.timeMs);
    if (!message) return;
    const bool isOwn = message->direction == SocialChatDirection::OUT, isCard = !message->cardId.empty();
    const Template<ChatElement>& text = isOwn ? ownTextPrefab : friendTextPrefab;
    const Template<ChatElement>& card = isOwn ? ownCardPrefab : friendCardPrefab;
    ChatElement* row = (isCard ? card : text).Instantiate(&parent);
    row->InitDependencies(*globalContext);
    row->Init(*message, targetPlayer);
    auto* request = row->ContentDisplay<CardRequestChatElementContentDisplay>();
    if (request) request->onSendCardPressedSocialChat.Add<&FriendChatPopup::SendCard>(this);
}

auto FriendChatPopup::Lines() const -> protobuf::Table<int64_t, SocialChatTO> {
    const SocialChatInfo* known = globalContext->player->social->socialChatInfo.Find(targetPlayer->playerId);
    return known ? known->socialChats : protobuf::Table<int64_t, SocialChatTO>();
}

void FriendChatPopup::SendChatMessage() {
    const std::string typed = inputFieldController->Input().GetTrimmedText();
    inputFieldController->Input().SetText("");
    if (typed.empty()) return inputFieldController->Input().Focus();
    Post(typed, {});
}

// ---- Cards

// The card that a friend sends comes as a gift.
void FriendChatPopup::AskForCard() {
    const GameConfig& config = globalContext->Config();
    if (!PlayerHelper::IsSocialGiftsUnlocked(*globalContext->player->coreInfo, config)) {
        return globalContext->rootUI->Say(
            Translate("MainMenu_SocialGiftLocked", config.root->socialGiftConfig->requiredLandLevel));
    }
    const auto chosen = Callback<const std::string&>::To<&FriendChatPopup::SendAskForCardRequest>(this);
    TribeAskSelectionPopup::Show(*globalContext, {.onCardChosen = chosen});
}
void FriendChatPopup::SendAskForCardRequest(const std::string& cardId) {
    if (cardId.empty()) return;
    Post({}, cardId);
}
void FriendChatPopup::SendCard(const std::string& cardId) {
    auto* popup = globalContext->rootUI->OpenAbove<SendCardsPopup>(cardId, targetPlayer->playerId.str());
    if (popup) popup->AddCloseAction(Action::To<&FriendChatPopup::CountSpareCards>(this));
}
void FriendChatPopup::CountSpareCards() {
    std::vector<CardRequestChatElementContentDisplay*> requests;
    chatList->object->CollectInChildren(requests);
    for (CardRequestChatElementContentDisplay* request : requests) request->CountSpareCards();
}

void FriendChatPopup::Post(const std::string& text, const std::string& cardId) {
    const bool isFirst = Lines().empty();
    const auto change = std::make_shared<SendMessageAuditChange>();
    change->audit.playerId = targetPlayer->playerId;
    change->audit.message = text;
    change->audit.cardId = cardId;
    Enact(*globalContext, change);
    if (isFirst) globalContext->friendsService->NotifyOnFirstChatMessage(targetPlayer->playerId.str());
    emptyChat->SetActive(false);
    int64_t latest = 0;
    for (const SocialChatTO& line : Lines()) {
        if (line.direction == SocialChatDirection::OUT) latest = std::max<int64_t>(latest, line.time);
    }
    chatList->Append({.timeMs = latest}, true);
}

void FriendChatPopup::OnNewChatNotification(const std::string& friendId, const SocialChatTO& chat) {
    if (targetPlayer->playerId != friendId) return;
    emptyChat->SetActive(false);
    chatList->Append({.timeMs = chat.time}, false);
}

Routine FriendChatPopup::SendReadMessageAuditLoopRoutine() {
    constexpr double kSecondsBetweenReports = 3;
    while (true) {
        co_await Wait{kSecondsBetweenReports};
        FriendMessages::MarkChatAsRead(*globalContext, targetPlayer->playerId.str());
    }
}
