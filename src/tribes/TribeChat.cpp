#include "tribes/TribeChat.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/Names.h"
#include "app/PlayerCache.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Widgets.h"
#include "game/cards/CardElement.h"
#include "model/TribeHelp.h"
#include "net/AskServer.h"
#include "schema/config.h"
#include "schema/events.h"
#include "schema/request_types.h"
#include "schema/tribe_requests.h"
#include "schema/tribes.h"
#include "services/OutsideServices.h"
#include "social/TribeAskSelectionPopup.h"
#include "tribes/EventRequests.h"
#include "tribes/TribeMembers.h"
#include "tribes/base/ChatCache.h"
#include "tribes/base/TribeChatActions.h"
#include "tribes/base/WishTreeActions.h"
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
    if (member) {
        PlayerCache& cache = *globalContext->playerCache;
        const bool isOwn = chat.fromPlayerId == globalContext->player->playerId;
        const auto speaker =
            isOwn ? cache.GetOwnData(*globalContext->player) : cache.GetPlayerData(member->playerInfo->Clone(), false);
        playerDisplay->InitDependencies(*globalContext);
        playerDisplay->Init(*speaker->playerLandInfo);
    }
    if (Text* name = nameText.get(); name && member) {
        name->SetText(GetPlayerName(*globalContext->localisation, *member->playerInfo));
    }
    roleText->SetText(member ? TribeRoleOf(*globalContext->localisation, tribe, *member) : "");
    roleText->object->SetActive(!roleText->GetText().empty());
    if (Text* message = messageText.get()) message->SetText(chat.text);
    if (TribeChatActions::IsRequest(chat)) ShowRequest(chat);
}

static std::string TitleOf(const GlobalContext& context, const TribeChatTO& chat) {
    const LocalisationRepository& texts = *context.localisation;
    const CurrencyAmount& requested = *std::as_const(chat).requestedCurrency;
    const std::string wanted = requested.currencyTemplateId.str();
    switch (chat.tribeChatType) {
        case TribeChatType::LottoRequest:
            return texts.GetFormattedTranslation("Tribe_Chat_RequestLotto_Title",
                                                 texts.GetCurrencyName(wanted, requested.amount));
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
    const bool isFulfilled = TribeChatActions::IsFulfilled(*globalContext, chat);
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
            texts.GetFormattedTranslation("Tribe_CardDuplicates", TribeChatActions::SpareCopies(*globalContext, chat)));
    }
    if (SliderController* bar = progress.get()) {
        bar->Init(chat.helpProgress, std::max(1, TribeHelpFor(chat, globalContext->Config()).wanted));
    }
    if (Object* mark = fulfilledMark.get()) mark->SetActive(isFulfilled);
    if (CustomButton* button = answerButton.get()) {
        button->object->SetActive(!isOwn && !isFulfilled);
        button->SetInteractable(TribeChatActions::CanAnswer(*globalContext, chat));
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
    context.chatCache->onRefused.Add<&TribeChat::OnRefused>(this);
}

void TribeChat::Refresh() {
    checkInButton->object->SetActive(TribeChatActions::CanCheckIn(*globalContext));
    ShowAskNotification();
    const TribeTO* tribe = globalContext->chatCache->tribeTO();
    if (!tribe) return;
    const TribeMemberTO* own = tribe->tribeMembers.Find(globalContext->player->playerId);
    const int64_t joined = own ? own->joinTime : 0;  // who comes back to a tribe finds other talk
    if (tribeId == tribe->tribeId && joinTime == joined) return RefreshRows();  // cards have come or gone since
    tribeId = tribe->tribeId;
    joinTime = joined;
    chatElements.clear();
    std::vector<ChatLine> lines;
    for (const Shared<TribeChatTO>& chat : globalContext->chatCache->allChatNotifications()) {
        if (!IsShown(*tribe, *chat) || IsPast(*chat)) continue;
        lines.push_back({chat->time, globalContext->chatCache->KeyOf(*chat)});
        chatElements[lines.back().id];
    }
    std::ranges::stable_sort(lines, {}, &ChatLine::timeMs);
    emptyChat->SetActive(lines.empty());
    chatList->Show(std::move(lines));
}

bool TribeChat::IsShown(const TribeTO& tribe, const TribeChatTO& chat) {
    return TribeChatActions::IsShown(chat) && tribe.tribeMembers.Contains(chat.fromPlayerId);
}
bool TribeChat::IsPast(const TribeChatTO& chat) const {
    return TribeChatActions::IsRequest(chat) && chat.fromPlayerId == globalContext->player->playerId &&
           !TribeChatActions::IsFulfilled(*globalContext, chat) && TribeChatActions::IsOver(*globalContext, chat);
}
void TribeChat::OnFrame(float seconds) {
    constexpr float kInterval = 1;
    if (!globalContext) return;
    const RootUI& rootUI = *globalContext->rootUI;
    const bool isCovered = rootUI.IsPopupOpen() || !rootUI.IsMainDialogTop();
    const bool isSeenAgain = std::exchange(wasCovered, isCovered) && !isCovered;
    // The player may have other cards or another picture by now.
    if (isSeenAgain && globalContext->chatCache->tribeTO()) RefreshRows();
    if ((sinceCheck += seconds) < kInterval) return;
    sinceCheck = 0;
    for (const Shared<TribeChatTO>& chat : globalContext->chatCache->allChatNotifications()) {
        if (IsPast(*chat)) Remove(*chat);
    }
}
void TribeChat::Remove(const TribeChatTO& chat) {
    const auto row = chatElements.extract(globalContext->chatCache->KeyOf(chat));
    if (row && row.mapped()) chatList->Remove(*row.mapped()->object);
}

void TribeChat::RefreshRows() {
    for (const Shared<TribeChatTO>& chat : globalContext->chatCache->allChatNotifications()) {
        const auto row = chatElements.find(globalContext->chatCache->KeyOf(*chat));
        if (row != chatElements.end() && row->second) row->second->Refresh(*globalContext->chatCache->tribeTO(), *chat);
    }
}

void TribeChat::AddRow(const ChatLine& line, Object& parent) {
    const TribeTO* tribe = globalContext->chatCache->tribeTO();
    const Shared<TribeChatTO> chat = globalContext->chatCache->Find(line.id);
    if (!tribe || !chat) return;
    const bool isOwn = chat->fromPlayerId == globalContext->player->playerId;
    const bool isForCard = chat->tribeChatType == TribeChatType::CardRequest;
    const auto& row = !TribeChatActions::IsRequest(*chat) ? (isOwn ? ownWords : theirWords)
                      : isForCard                         ? (isOwn ? ownCardRequest : theirCardRequest)
                                                          : (isOwn ? ownItemRequest : theirItemRequest);
    TribeChatElement* element = row.Instantiate(&parent);
    element->Init(*globalContext, *tribe, *chat, Callback<const std::string&>::To<&TribeChat::AnswerRequest>(this),
                  Callback<const std::string&>::To<&TribeChat::TellWhyNot>(this));
    chatElements[line.id] = element;
}

void TribeChat::OnNewChatMessage(const TribeChatTO& chat) {
    const TribeTO* tribe = globalContext->chatCache->tribeTO();
    if (!tribe || tribeId != tribe->tribeId || !IsShown(*tribe, chat) || IsPast(chat)) return;
    const auto [row, isNew] = chatElements.try_emplace(globalContext->chatCache->KeyOf(chat));
    if (isNew) {
        emptyChat->SetActive(false);
        chatList->Append({chat.time, row->first}, chat.fromPlayerId == globalContext->player->playerId);
    } else if (row->second) {  // otherwise its row is yet to be made, with the history
        row->second->Refresh(*tribe, chat);
    }
}

// ---- What the player says

void TribeChat::OnRefused(const TribeChatTO& chat) {
    const bool isTyped = chat.tribeChatType == TribeChatType::Text;
    if (isTyped && chatInput->GetText().empty()) chatInput->SetText(chat.text.str());  // to try again
    Remove(chat);
    if (chat.tribeChatType == TribeChatType::CheckIn) return;  // its prize is there: there is nothing to try again
    globalContext->rootUI->ShowTopNotification(globalContext->localisation->GetTranslation("Disconnected_Message"));
}

void TribeChat::SendChatMessage() {
    const std::string typed = chatInput->GetTrimmedText();
    chatInput->SetText("");
    if (typed.empty()) return chatInput->Focus();
    Shared<TribeChatTO> chat = protobuf::Make<TribeChatTO>();
    chat->text = typed;
    globalContext->chatCache->Say(chat);
}

void TribeChat::CheckIn() {
    checkInButton->object->SetActive(false);
    if (!TribeChatActions::CanCheckIn(*globalContext)) return;
    const auto rewards = TribeChatActions::CheckIn(*globalContext);
    if (!rewards.empty()) ShowRewards(*globalContext, {.currencies = rewards});
    Shared<TribeChatTO> chat = protobuf::Make<TribeChatTO>();
    const LocalisationRepository& texts = *globalContext->localisation;
    const std::string name = GetPlayerName(texts, *globalContext->player);
    chat->tribeChatType = TribeChatType::CheckIn;
    chat->text = texts.GetFormattedTranslation("Tribe_Chat_CheckInAutomaticMessage",
                                               globalContext->outsideServices->profanityFilter->Clean(name));
    globalContext->chatCache->Say(chat);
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
    globalContext->chatCache->Say(chat);
}

void TribeChat::SendAskForItemRequest(const EventRequests::Offer& offer, const std::string& itemId) {
    if (itemId.empty()) return;
    Shared<TribeChatTO> chat = protobuf::Make<TribeChatTO>();
    chat->tribeChatType = offer.type;
    if (!offer.eventId.empty()) chat->helpMetaId = offer.eventId;
    chat->requestedCurrency = protobuf::Make<CurrencyAmount>(itemId, offer.amount);
    globalContext->chatCache->Say(chat);
}

// A card is gone for good: a wrong touch must not cost one.
void TribeChat::AnswerRequest(const std::string& id) {
    const Shared<const TribeChatTO> chat = globalContext->chatCache->Find(id);
    if (!chat) return;
    if (chat->tribeChatType != TribeChatType::CardRequest || !TribeChatActions::CanAnswer(*globalContext, *chat)) {
        return GiveAnswer(id);
    }
    const LocalisationRepository& texts = *globalContext->localisation;
    const std::string card = texts.GetTranslation(chat->requestedCurrency->currencyTemplateId);
    globalContext->rootUI->OpenAbove<ConfirmationPopup>(
        texts.GetFormattedTranslation("Tribe_Chat_SendCardMessageConfirmationFormat", card),
        Action(this, [this, id] { GiveAnswer(id); }), Action());
}

void TribeChat::TellWhyNot(const std::string& id) {
    const Shared<const TribeChatTO> chat = globalContext->chatCache->Find(id);
    if (!chat) return;
    const GlobalContext& context = *globalContext;
    const char* why = TribeChatActions::HasHelped(context, *chat)     ? "Tribe_Chat_HelpedByPlayer"
                      : TribeChatActions::IsFulfilled(context, *chat) ? "Tribe_Chat_HelpedAlready"
                      : TribeChatActions::IsOver(context, *chat)      ? "Tribe_Chat_RequestExpired"
                                                                      : "Tribe_Chat_NoSpareCard";
    globalContext->rootUI->ShowTopNotification(globalContext->localisation->GetTranslation(why));
}

void TribeChat::GiveAnswer(const std::string& id) {
    const Shared<const TribeChatTO> chat = globalContext->chatCache->Find(id);
    if (!chat) return;
    if (!TribeChatActions::CanAnswer(*globalContext, *chat)) TellWhyNot(id);  // it has changed since the row was drawn
    const auto rewards = TribeChatActions::Answer(*globalContext, *chat);
    RefreshRows();  // others may want the same card
    if (rewards.empty()) return;
    ShowRewards(*globalContext, {.currencies = rewards});
}
