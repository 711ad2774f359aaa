#include "game/cards/CardDisplayDialog.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "engine/template/Fields.h"
#include "engine/ui/Button.h"
#include "game/cards/CardCache.h"
#include "game/cards/CardRequests.h"
#include "game/cards/CardSetPopup.h"
#include "game/cards/CardSlot.h"
#include "game/cards/SendCardsPopup.h"
#include "model/PlayerHelper.h"
#include "schema/config.h"
#include "schema/tribes.h"
#include "social/base/FacebookService.h"
#include "social/base/FriendsService.h"
#include "social/base/WebShareService.h"
#include "tribes/base/ChatCache.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/widgets/displays/TextBubble.h"

UI_TEMPLATE(CardDisplayDialog, cardSlot, sendButton, tribeAskButton, facebookAskButton, sendCardInfoBubble,
            tribeInfoBubble)

void CardDisplayDialog::Init(const CurrencyTemplate& card, Action whenSent) {
    currencyTemplate = &card;
    onSent = std::move(whenSent);
    cardSlot->Init(*globalContext);
    cardSlot->SetCard(card, {});
    cardSlot->ShowCard();
    globalContext->analyticsHelper->LogUIEvent("album_view_card", card.id.str());
    const int64_t copies = globalContext->cardCache->GetCopies(card.id);
    sendButton->object->SetActive(copies > 0);
    tribeAskButton->object->SetActive(copies < 1);
    facebookAskButton->object->SetActive(copies < 1);
    if (copies > 1) {
        OfferToSend();
    } else if (copies == 1) {
        ShowInfo(Translate("SocialGift_SendCardInfo"));
        sendButton->SetLabelText(Translate("Standard_OK"));
        sendButton->SetAction<&CardDisplayDialog::Close>(this);
    } else {
        facebookAskButton->SetAction<&CardDisplayDialog::AskOnFacebook>(this);
        tribeAskButton->SetInteractable(
            PlayerHelper::IsPlayerInTribe(*globalContext->player->coreInfo, globalContext->Config()));
        tribeAskButton->SetAction<&CardDisplayDialog::OnTribeRequestClicked>(this);
        tribeAskButton->onDisabledClick.Set(Action::To<&CardDisplayDialog::OnTribeRequestClicked>(this));
    }
}

void CardDisplayDialog::ShowInfo(const std::string& text) {
    TextBubble& bubble = tribeAskButton->object->IsActive() ? *tribeInfoBubble : *sendCardInfoBubble;
    bubble.SetText(text);
    bubble.SetUseTimer(false);
    bubble.SetTextBubbleActive(true);
}

void CardDisplayDialog::OfferToSend() {
    sendButton->SetLabelText(Translate("Standard_Send"));
    sendButton->SetAction<&CardDisplayDialog::OpenSendCardsPopup>(this);
    FriendsService& friends = *globalContext->friendsService;
    const bool hasFriends = !globalContext->Player().social->friends.empty(), mayGo = friends.CanSendCards();
    const int32_t friendsLand = globalContext->Config().root->newPlayerConfig->levelThatFriendsUnlocks;
    sendButton->SetInteractable(hasFriends && mayGo);
    if (!hasFriends) {
        ShowInfo(globalContext->LandNumber() < friendsLand ? Translate("MainMenu_FriendsLocked", friendsLand)
                                                           : Translate("Standard_NoFriends"));
    } else if (!mayGo) {
        ShowInfo(Translate("SocialGift_SendCardCooldownInfo",
                           ServerTimeExtensions::HoursLeftOfToday(*globalContext->serverTime)));
    }
}

void CardDisplayDialog::OnTribeRequestClicked() {
    const PlayerCoreTO& core = *globalContext->player->coreInfo;
    const GameConfig& config = globalContext->Config();
    const LocalisationRepository& texts = *globalContext->localisation;
    if (!PlayerHelper::IsTribesUnlocked(core, config)) {
        return ShowInfo(
            texts.GetFormattedTranslation("Tribe_UnlockLevel", config.root->tribeConfig->requiredLandLevel));
    }
    if (!PlayerHelper::IsPlayerInTribe(core, config)) return ShowInfo(texts.GetTranslation("Tribe_JoinToShareCards"));
    if (currencyTemplate->rarity > config.root->tribeConfig->tribeChatConfig->maxRarityCanRequest) {
        return ShowInfo(texts.GetTranslation("Tribe_Chat_TooRare"));
    }
    const CardRequests::Day today = CardRequests::Today(*globalContext, true);
    if (today.IsOver()) {
        return ShowInfo(texts.GetFormattedTranslation(
            "Tribe_Chat_MoreRequestsLater", ServerTimeExtensions::HoursLeftOfToday(*globalContext->serverTime)));
    }
    AskTribe();
}

// The album gives way to the tribe's chat.
void CardDisplayDialog::AskTribe() {
    const RootUI& rootUI = *globalContext->rootUI;
    MainDialog* main = rootUI.GetMainDialog();
    MainDialogPage* page = main ? main->GetPage(MainDialogPageType::Tribe) : nullptr;
    if (!page) return;
    if (auto* set = rootUI.GetPopup<CardSetPopup>()) set->Close();
    if (UIDialog* album = rootUI.GetDialog("CollectionDialog")) album->Close();
    Close();
    main->SetPage(MainDialogPageType::Tribe, {page, [chat = globalContext->chatCache.get(),
                                                     card = currencyTemplate->id.str()] { chat->onCardWanted(card); }});
}

void CardDisplayDialog::AskOnFacebook() {
    const LocalisationRepository& texts = *globalContext->localisation;
    const std::string card = texts.GetTranslation(currencyTemplate->id);
    const std::string setId = globalContext->cardCache->GetCardSetIdForCard(currencyTemplate->id);
    const std::string set = texts.GetTranslation(setId);
    const auto wish = WebShareService::BuildCardRequestQueryParams(
        texts.GetFormattedTranslation("Facebook_AskForCard", card),
        texts.GetFormattedTranslation("Facebook_AskForCard_Description", card, set), currencyTemplate->iconName.str(),
        setId, set, currencyTemplate->id.str(), card);
    globalContext->facebookService->ShareLink(WebShareService::BuildWebShareLink(globalContext->Config(), wish));
}

void CardDisplayDialog::OpenSendCardsPopup() {
    GlobalContext& context = *globalContext;
    const std::string card = currencyTemplate->id.str();
    const Action sent = onSent;
    Close();
    if (auto* popup = context.rootUI->OpenAbove<SendCardsPopup>(card)) popup->AddCloseAction(sent);
}
