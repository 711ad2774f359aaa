#include "social/ChatElement.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/PlayerCache.h"
#include "app/ServerTime.h"
#include "app/TimeFormatHelper.h"
#include "config/GameConfig.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "game/cards/CardCache.h"
#include "game/cards/CardElement.h"
#include "schema/profiles.h"
#include "ui/RootUI.h"
#include "ui/widgets/displays/FacebookPlayerDisplay.h"

UI_TEMPLATE(ChatElementContentDisplay)
UI_TEMPLATE(TextChatElementContentDisplay, text)
UI_TEMPLATE(CardRequestChatElementContentDisplay, requestTitle, userCardAmountText, card, sendCardButton)
UI_TEMPLATE(ChatElement, playerDisplay, m_contentDisplay)
UI_TEMPLATE(TribeChatTimeSeperator, timeText)

void TextChatElementContentDisplay::Refresh(const TribeChatTO& chat) {
    text->SetText(chat.text);
}
void TextChatElementContentDisplay::Refresh(const SocialChatTO& chat) {
    text->SetText(chat.text);
}

void CardRequestChatElementContentDisplay::ShowCard(std::string_view requestedId) {
    cardId = requestedId;
    const CurrencyTemplate* requested = globalContext->Config().GetCurrencyById(cardId);
    card->object->SetActive(requested != nullptr);
    card->InitDependencies(*globalContext);
    if (requested) card->SetCard(*requested);
    const LocalisationRepository& texts = *globalContext->localisation;
    requestTitle->SetText(texts.GetFormattedTranslation("Tribe_Chat_TitleFormat", texts.GetTranslation(cardId)));
}

void CardRequestChatElementContentDisplay::Refresh(const SocialChatTO& chat) {
    ShowCard(chat.cardId);
    const bool isOwn = chat.direction == SocialChatDirection::OUT;
    userCardAmountText->object->SetActive(!isOwn);
    sendCardButton->object->SetActive(!isOwn);
    sendCardButton->SetAction<&CardRequestChatElementContentDisplay::TrySendCard>(this);
    const std::string why = globalContext->localisation->GetTranslation("Tribe_Chat_NoSpareCard");
    sendCardButton->onDisabledClick.Set({this, [this, why] { globalContext->rootUI->ShowTopNotification(why); }});
    CountSpareCards();
}
void CardRequestChatElementContentDisplay::CountSpareCards() {
    const int64_t spare = std::max<int64_t>(0, globalContext->cardCache->GetCopies(cardId) - 1);
    userCardAmountText->SetText(globalContext->localisation->GetFormattedTranslation("Tribe_CardDuplicates", spare));
    sendCardButton->SetInteractable(spare > 0);
}
void CardRequestChatElementContentDisplay::TrySendCard() {
    onSendCardPressedSocialChat(cardId);
}

void ChatElement::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    m_contentDisplay->InitDependencies(context);
}
void ChatElement::Init(const SocialChatTO& message, const Shared<PlayerInfoTO>& from) {
    PlayerCache& cache = *globalContext->playerCache;
    const bool isOwn = message.direction == SocialChatDirection::OUT;
    const auto speaker = isOwn ? cache.GetOwnData(*globalContext->player) : cache.GetPlayerData(from, false);
    playerDisplay->InitDependencies(*globalContext);
    playerDisplay->Init(*speaker->playerLandInfo);
    m_contentDisplay->Refresh(message);
}

void TribeChatTimeSeperator::SetTime(const GlobalContext& context, int64_t timeMs) {
    const LocalisationRepository& texts = *context.localisation;
    const bool isToday =
        TimeFormatHelper::ShowDate(timeMs, texts) == TimeFormatHelper::ShowDate(context.serverTime->NowMs(), texts);
    const char* format = isToday ? "Tribe_Chat_MessageTimeOnlyFormat" : "Tribe_Chat_MessageDateTimeFormat";
    timeText->SetText(TimeFormatHelper::FormatDate(timeMs, format, texts));
}
