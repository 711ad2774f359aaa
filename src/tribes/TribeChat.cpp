#include "tribes/TribeChat.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Widgets.h"
#include "game/cards/CardElement.h"
#include "model/PlayerCache.h"
#include "model/PlayerService.h"
#include "net/AskServer.h"
#include "schema/config.h"
#include "schema/events.h"
#include "schema/request_types.h"
#include "schema/tribe_requests.h"
#include "schema/tribes.h"
#include "services/OutsideServices.h"
#include "social/TribeAskSelectionPopup.h"
#include "tribes/ChatCache.h"
#include "tribes/EventRequests.h"
#include "tribes/TribeChatRules.h"
#include "tribes/TribeMembers.h"
#include "tribes/WishTreeRules.h"
#include "ui/ConfirmationPopup.h"
#include "ui/RootUI.h"
#include "ui/rewards/ShowRewards.h"
#include "ui/widgets/displays/CountBadge.h"
#include "ui/widgets/displays/FacebookPlayerDisplay.h"
#include "ui/widgets/displays/MergeItemDisplay.h"
#include "ui/widgets/displays/SliderController.h"

UI_TEMPLATE(TribeChatElement, playerDisplay, nameText, roleText, messageText, requestTitle, spareText, card, item,
            progress, answerButton, fulfilledMark)
UI_TEMPLATE(TribeChat, chatList, theirWords, ownWords, theirCardRequest, ownCardRequest, theirItemRequest,
            ownItemRequest, checkInButton, askNotificationObject, chatInput, emptyChat)
UI_CALLS(TribeChat, AskForCard, SendChatMessage)

// ---- A row

void TribeChatElement::Init(GlobalContext& context, const TribeTO& tribe, const TribeChatTO& chat,
                            Callback<const std::string&> onAnswer, Callback<const std::string&> onRefused) {
    globalContext = &context;
    const std::string id = chat.tribeChatId.str();
    if (CustomButton* button = answerButton.get()) {
        button->SetAction({this, [onAnswer, id] { onAnswer(id); }});
        button->onDisabledClick.Set({this, [onRefused, id] { onRefused(id); }});
    }
    Refresh(tribe, chat);
}

void TribeChatElement::Refresh(const TribeTO& tribe, const TribeChatTO& chat) {
    const TribeMemberTO* member = tribe.tribeMembers.Find(chat.fromPlayerId);
    FacebookPlayerDisplay* speaker = playerDisplay.get();
    if (speaker && member) {
        speaker->InitDependencies(*globalContext);
        speaker->Init(*globalContext->playerCache->GetPlayerData(member->playerInfo->Clone(), false)->playerLandInfo);
    }
    if (Text* name = nameText.get(); name && member) {
        name->SetText(PlayerService::GetPlayerName(*globalContext->localisation, *member->playerInfo));
    }
    if (Text* role = roleText.get()) {
        role->SetText(member ? TribeRoleOf(*globalContext->localisation, tribe, *member) : "");
    }
    if (Text* message = messageText.get()) message->SetText(chat.text);
    if (TribeChatRules::IsRequest(chat)) ShowRequest(chat);
}

static std::string TitleOf(const GlobalContext& context, const TribeChatTO& chat) {
    const LocalisationRepository& texts = *context.localisation;
    const std::string wanted = std::as_const(chat).requestedCurrency->currencyTemplateId.str();
    switch (chat.tribeChatType) {
        case TribeChatType::LottoRequest:
            return texts.GetFormattedTranslation("Tribe_Chat_RequestLotto_Title", texts.GetCurrencyName(wanted));
        case TribeChatType::JigsawRequest:
            return texts.GetTranslation("Tribe_Chat_RequestJigsaw_Title");
        case TribeChatType::ChristmasRequest:
            return texts.GetTranslation("Tribe_Chat_RequestChristmas_Title");
        case TribeChatType::MetaRequest: {
            const MetaGameTemplate* event = context.Config().GetMetaGameById(chat.helpMetaId);
            const TribeHelpForMetaGameConfig* help = event ? event->tribeHelpForMetaGameConfig.get() : nullptr;
            return help ? texts.GetTranslation(help->helpMessageId) : std::string();
        }
        default:
            return texts.GetFormattedTranslation("Tribe_Chat_TitleFormat", texts.GetTranslation(wanted));
    }
}
void TribeChatElement::ShowRequest(const TribeChatTO& chat) {
    const LocalisationRepository& texts = *globalContext->localisation;
    const std::string wanted = chat.requestedCurrency->currencyTemplateId.str();
    const CurrencyTemplate* currency = globalContext->Config().GetCurrencyById(wanted);
    const bool isFulfilled = TribeChatRules::IsFulfilled(*globalContext, chat);
    const bool isOwn = chat.fromPlayerId == globalContext->player->playerId;
    if (CardElement* shown = card.get()) {
        shown->InitDependencies(*globalContext);
        shown->object->SetActive(currency != nullptr);
        if (currency) shown->SetCard(*currency);
    }
    if (MergeItemDisplay* shown = item.get(); shown && currency) {
        shown->ShowMergeItem(currency->bindToTemplateId, *globalContext);
    }
    if (Text* title = requestTitle.get()) title->SetText(TitleOf(*globalContext, chat));
    if (Text* spare = spareText.get()) {
        spare->object->SetActive(!isOwn && !isFulfilled);
        spare->SetText(
            texts.GetFormattedTranslation("Tribe_CardDuplicates", TribeChatRules::SpareCopies(*globalContext, chat)));
    }
    if (SliderController* bar = progress.get()) {
        bar->Init(chat.helpProgress, std::max(1, TribeChatRules::HelpNeeded(*globalContext, chat)));
    }
    if (Object* mark = fulfilledMark.get()) mark->SetActive(isFulfilled);
    if (CustomButton* button = answerButton.get()) {
        button->object->SetActive(!isOwn && !isFulfilled);
        button->SetInteractable(TribeChatRules::CanAnswer(*globalContext, chat));
    }
}

// ---- The conversation

void TribeChat::Init(GlobalContext& context) {
    globalContext = &context;
    const TribeChatConfig& rules = *context.Config().root->tribeConfig->tribeChatConfig;
    chatList->Init(context, rules.minsBetweenChatTimeMarkers, ChatList::MakeRow::To<&TribeChat::AddRow>(this));
    chatInput->SetCharacterLimit(rules.maxMessageLength);
    chatInput->onEntered.Add({this, [this](const std::string&) { SendChatMessage(); }});
    checkInButton->SetAction<&TribeChat::CheckIn>(this);
    context.chatCache->onNewChatMessage.Add<&TribeChat::OnNewChatMessage>(this);
}

void TribeChat::Refresh() {
    checkInButton->object->SetActive(TribeChatRules::CanCheckIn(*globalContext));
    ShowAskNotification();
    const TribeTO* tribe = globalContext->chatCache->tribeTO();
    if (!tribe) return;
    const TribeMemberTO* own = tribe->tribeMembers.Find(globalContext->player->playerId);
    const int64_t joined = own ? own->joinTime : 0;  // who comes back to a tribe finds other talk
    if (tribeId == tribe->tribeId && joinTime == joined) return RefreshRows();  // cards have come or gone since
    tribeId = tribe->tribeId;
    joinTime = joined;
    chatElements.clear();
    posted.clear();
    std::vector<ChatLine> lines;
    for (const Shared<TribeChatTO>& chat : globalContext->chatCache->allChatNotifications()) {
        const bool isShown =
            TribeChatRules::IsShown(*chat) && !IsPast(*chat) && tribe->tribeMembers.Contains(chat->fromPlayerId);
        if (isShown) lines.push_back({chat->time, chat->tribeChatId.str()});
    }
    std::ranges::stable_sort(lines, {}, &ChatLine::timeMs);
    emptyChat->SetActive(lines.empty());
    chatList->Show(std::move(lines));
    for (const Shared<TribeChatTO>& words : globalContext->chatCache->TakeUnheardWords()) Post(words);
}

bool TribeChat::IsPast(const TribeChatTO& chat) const {
    return TribeChatRules::IsRequest(chat) && chat.fromPlayerId == globalContext->player->playerId &&
           !TribeChatRules::IsFulfilled(*globalContext, chat) && TribeChatRules::IsOver(*globalContext, chat);
}
void TribeChat::OnFrame(float seconds) {
    constexpr float kInterval = 1;
    if (!globalContext || (sinceCheck += seconds) < kInterval) return;
    sinceCheck = 0;
    std::erase_if(chatElements, [this](const auto& row) {
        const TribeChatTO* chat = Find(row.first);
        if (!row.second || !chat || !IsPast(*chat)) return false;
        chatList->Remove(*row.second->object);
        return true;
    });
}

void TribeChat::RefreshRows() {
    const TribeTO* tribe = globalContext->chatCache->tribeTO();
    for (const auto& [id, row] : chatElements) {
        const TribeChatTO* shown = Find(id);
        if (row && shown) row->Refresh(*tribe, *shown);
    }
}

TribeChatTO* TribeChat::Find(const std::string& id) {
    if (const auto own = posted.find(id); own != posted.end()) return own->second.get();
    TribeTO* tribe = globalContext->chatCache->tribeTO();
    return tribe ? tribe->tribeChatList.Find(id) : nullptr;
}

void TribeChat::AddRow(const ChatLine& line, Object& parent) {
    const TribeTO* tribe = globalContext->chatCache->tribeTO();
    const TribeChatTO* chat = Find(line.id);
    if (!tribe || !chat) return;
    const bool isOwn = chat->fromPlayerId == globalContext->player->playerId;
    const bool isForCard = chat->tribeChatType == TribeChatType::CardRequest;
    const auto& row = !TribeChatRules::IsRequest(*chat) ? (isOwn ? ownWords : theirWords)
                      : isForCard                       ? (isOwn ? ownCardRequest : theirCardRequest)
                                                        : (isOwn ? ownItemRequest : theirItemRequest);
    TribeChatElement* element = row.Instantiate(&parent);
    element->Init(*globalContext, *tribe, *chat, Callback<const std::string&>::To<&TribeChat::AnswerRequest>(this),
                  Callback<const std::string&>::To<&TribeChat::TellWhyNot>(this));
    chatElements[line.id] = element;
}

void TribeChat::OnNewChatMessage(const TribeChatTO& chat) {
    const TribeTO* tribe = globalContext->chatCache->tribeTO();
    const std::string id = chat.tribeChatId.str();
    if (!tribe || tribeId != tribe->tribeId || !tribe->tribeMembers.Contains(chat.fromPlayerId)) return;
    if (!TribeChatRules::IsShown(chat)) return;
    if (const auto known = chatElements.find(id); known != chatElements.end()) {
        if (known->second) known->second->Refresh(*tribe, chat);
        return;
    }
    emptyChat->SetActive(false);
    chatList->Append({chat.time, id}, false);
}

// ---- What the player says. It stands there at once, and goes again when the server does not take it.

void TribeChat::Post(const Shared<TribeChatTO>& written, const std::string& reportedAs) {
    if (!globalContext->chatCache->tribeTO()) return;  // it was chosen while the tribe removed the player
    Shared<TribeChatTO> chat = written;
    const std::string localId = "own" + std::to_string(++posts);
    chat->fromPlayerId = globalContext->player->playerId;
    chat->time = globalContext->serverTime->NowMs();
    posted[localId] = chat;
    emptyChat->SetActive(false);
    chatList->Append({chat->time, localId}, true);
    const auto command = std::make_shared<TribeSendChatMessageCommand>();
    command->request.tribeId = tribeId;
    command->request.tribeChatInfo = chat->Clone();
    command->request.tribeChatInfo->tribeChatId = "";  // the server gives it one
    const Ref<TribeChat> screen = this;
    // A request counts from the beginning: on a slow line more could be asked for than the day allows. The record that
    // a login brings meanwhile knows whether it was made.
    const auto count = [context = globalContext, chat, isCounted = std::make_shared<bool>(false),
                        player = globalContext->player](bool isAsked) {
        if (std::exchange(*isCounted, isAsked) != isAsked && context->player == player) {
            TribeChatRules::CountRequest(*context, *chat, isAsked ? 1 : -1);
        }
    };
    const bool areWords = !TribeChatRules::IsRequest(*chat);
    if (areWords) globalContext->chatCache->KeepWords(*chat);
    const auto failed = [context = globalContext, screen, localId, count, chat] {
        count(false);
        context->chatCache->ForgetWords(*chat);
        if (screen) screen->OnPostFailed(localId);
    };
    const auto answered = [context = globalContext, screen, localId, reportedAs, count, failed, chat,
                           to = tribeId](const RespTribeSendChatMessage& answer) {
        if (answer.status != TribeSendChatMessageStatus::NoError || !answer.tribeChatInfo) return failed();
        count(true);  // also when it had been given up
        context->chatCache->ForgetWords(*chat);
        if (!reportedAs.empty()) context->analyticsHelper->LogTribeAction(reportedAs, to);
        const TribeTO* tribe = context->chatCache->tribeTO();
        if (!tribe || tribe->tribeId != to) return;  // the player has left those to whom it was said
        // Those who help may be faster than the answer: it does not know of them.
        const TribeChatTO* known = tribe->tribeChatList.Find(answer.tribeChatInfo->tribeChatId);
        if (!known) context->chatCache->InsertNewMessageNotification(*answer.tribeChatInfo);
        if (screen) screen->OnPosted(localId, known ? *known : *answer.tribeChatInfo);
    };
    count(true);
    AskServer(*globalContext, command, {globalContext.get(), answered}, {globalContext.get(), failed});
}
void TribeChat::OnPosted(const std::string& localId, const TribeChatTO& stored) {
    const auto element = chatElements.find(localId);
    if (element == chatElements.end()) return OnNewChatMessage(stored);  // given up too early: it is there after all
    const Ref<TribeChatElement> row = element->second;
    const bool isNew = chatElements.try_emplace(stored.tribeChatId.str(), row).second;
    if (!isNew && row) chatList->Remove(*row->object);  // the server has told everybody of it, the player too
    chatElements.erase(localId);
    posted.erase(localId);
}
void TribeChat::OnPostFailed(const std::string& localId) {
    const auto message = posted.find(localId);
    if (message == posted.end()) return;
    const bool isTyped = message->second->tribeChatType == TribeChatType::Text;
    if (isTyped && chatInput->GetText().empty()) chatInput->SetText(message->second->text.str());  // to try again
    posted.erase(message);
    if (const auto element = chatElements.find(localId); element != chatElements.end()) {
        if (element->second) chatList->Remove(*element->second->object);
        chatElements.erase(element);
    }
    globalContext->rootUI->ShowTopNotification(globalContext->localisation->GetTranslation("Disconnected_Message"));
}

void TribeChat::SendChatMessage() {
    constexpr const char* kBlanks = " \t\r\n";
    const std::string typed = chatInput->GetText();
    chatInput->SetText("");
    const size_t first = typed.find_first_not_of(kBlanks);
    if (first == typed.npos) return chatInput->Focus();
    Shared<TribeChatTO> chat = protobuf::Make<TribeChatTO>();
    chat->text = typed.substr(first, typed.find_last_not_of(kBlanks) + 1 - first);
    Post(chat);
}

void TribeChat::CheckIn() {
    checkInButton->object->SetActive(false);
    const auto rewards = TribeChatRules::CheckIn(*globalContext);
    if (rewards.empty()) return;
    ShowRewards(*globalContext, {.currencies = rewards});
    Shared<TribeChatTO> chat = protobuf::Make<TribeChatTO>();
    const LocalisationRepository& texts = *globalContext->localisation;
    const std::string name = PlayerService::GetPlayerName(texts, *globalContext->player);
    chat->tribeChatType = TribeChatType::CheckIn;
    chat->text = texts.GetFormattedTranslation("Tribe_Chat_CheckInAutomaticMessage",
                                               globalContext->outsideServices->profanityFilter->Clean(name));
    Post(chat);
}

// ---- Requests

void TribeChat::ShowAskNotification() {
    askNotificationObject->SetCount(EventRequests::HasNew(*globalContext));
}
void TribeChat::AskForCard() {
    const auto chosen = Callback<const std::string&>::To<&TribeChat::SendAskForCardRequest>(this);
    const auto itemChosen =
        Callback<const EventRequests::Offer&, const std::string&>::To<&TribeChat::SendAskForItemRequest>(this);
    auto* popup = TribeAskSelectionPopup::Show(*globalContext,
                                               {.inTribe = true, .onCardChosen = chosen, .onItemChosen = itemChosen});
    if (popup) popup->AddCloseAction(Action::To<&TribeChat::ShowAskNotification>(this));
}
void TribeChat::SendAskForCardRequest(const std::string& cardId) {
    if (cardId.empty()) return;
    Shared<TribeChatTO> chat = protobuf::Make<TribeChatTO>();
    chat->tribeChatType = TribeChatType::CardRequest;
    chat->requestedCurrency = protobuf::Make<CurrencyAmount>(cardId, 1);
    Post(chat, "AskCard");
}

void TribeChat::SendAskForItemRequest(const EventRequests::Offer& offer, const std::string& itemId) {
    if (itemId.empty()) return;
    Shared<TribeChatTO> chat = protobuf::Make<TribeChatTO>();
    chat->tribeChatType = offer.type;
    if (!offer.eventId.empty()) chat->helpMetaId = offer.eventId;
    chat->requestedCurrency = protobuf::Make<CurrencyAmount>(itemId, offer.amount);
    const char* action = offer.type == TribeChatType::LottoRequest       ? "AskLotto"
                         : offer.type == TribeChatType::ChristmasRequest ? "AskChristmas"
                         : offer.type == TribeChatType::JigsawRequest    ? "AskJigsaw"
                                                                         : "AskMetaGame";
    Post(chat, action);
}

// A card is gone for good: a wrong touch must not cost one.
void TribeChat::AnswerRequest(const std::string& id) {
    const TribeChatTO* chat = Find(id);
    if (!chat) return;
    if (chat->tribeChatType != TribeChatType::CardRequest || !TribeChatRules::CanAnswer(*globalContext, *chat)) {
        return GiveAnswer(id);
    }
    const LocalisationRepository& texts = *globalContext->localisation;
    const std::string card = texts.GetTranslation(chat->requestedCurrency->currencyTemplateId);
    globalContext->rootUI->OpenAbove<ConfirmationPopup>(
        texts.GetFormattedTranslation("Tribe_Chat_SendCardMessageConfirmationFormat", card),
        Action(this, [this, id] { GiveAnswer(id); }), Action());
}

void TribeChat::TellWhyNot(const std::string& id) {
    const TribeChatTO* chat = Find(id);
    if (!chat) return;
    const GlobalContext& context = *globalContext;
    const bool isHelped = TribeChatRules::HasHelped(context, *chat) || TribeChatRules::IsFulfilled(context, *chat);
    const char* why = isHelped                                 ? "Tribe_Chat_HelpedAlready"
                      : TribeChatRules::IsOver(context, *chat) ? "Tribe_Chat_RequestExpired"
                                                               : "Tribe_Chat_NoSpareCard";
    globalContext->rootUI->ShowTopNotification(globalContext->localisation->GetTranslation(why));
}

void TribeChat::GiveAnswer(const std::string& id) {
    TribeChatTO* chat = Find(id);
    if (!chat) return;
    if (!TribeChatRules::CanAnswer(*globalContext, *chat)) TellWhyNot(id);  // it has changed since the row was drawn
    const auto rewards = TribeChatRules::Answer(*globalContext, *chat);
    RefreshRows();  // others may want the same card
    if (rewards.empty()) return;
    ShowRewards(*globalContext, {.currencies = rewards});
}
