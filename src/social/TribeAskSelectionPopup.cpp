#include "social/TribeAskSelectionPopup.h"

#include "app/EnvironmentSpritesheetService.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "app/TimeFormatHelper.h"
#include "config/GameConfig.h"
#include "engine/core/Contains.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Widgets.h"
#include "game/cards/CardCache.h"
#include "game/cards/SendCardsPopup.h"
#include "model/Days.h"
#include "schema/friends.h"
#include "tribes/EventRequests.h"
#include "ui/RootUI.h"
#include "ui/widgets/controls/ToggleButton.h"
#include "ui/widgets/displays/CountBadge.h"
#include "ui/widgets/displays/MergeItemDisplay.h"

UI_TEMPLATE(TribeSendCurrencyElement, itemDisplay, amountText, button, selectedImage)
UI_TEMPLATE(TribeAskSelectionPopup, buttonGroup, kindButtons, cardTemplateDropdown, cardList, itemList, cards, items,
            subtitleText, selectedText, requestTimeText, requestsTodayText, confirmButton)

// ---- An event's item

void TribeSendCurrencyElement::Init(const GlobalContext& context, const CurrencyTemplate& item, int32_t amount,
                                    Action onPressed) {
    itemDisplay->ShowMergeItem(item.bindToTemplateId, context);
    amountText->SetText(std::to_string(amount));
    button->SetAction(std::move(onPressed));
    SetSelected(false);
}
void TribeSendCurrencyElement::SetSelected(bool isSelected) {
    selectedImage->SetActive(isSelected);
}

// ---- The popup

TribeAskSelectionPopup* TribeAskSelectionPopup::Show(GlobalContext& context, const CardRequestOptions& options) {
    std::vector<CardRequests::Missing> sets = CardRequests::CardsToAskFor(context, options.inTribe);
    auto items = options.inTribe ? EventRequests::OnOffer(context) : std::vector<EventRequests::Offer>();
    if (sets.empty() && items.empty()) {
        context.rootUI->Say(context.localisation->GetTranslation("Tribe_Chat_NothingAvaliableToAskFor"));
        return nullptr;
    }
    return context.rootUI->OpenAbove<TribeAskSelectionPopup>(options, std::move(sets), std::move(items));
}

void TribeAskSelectionPopup::Init(const CardRequestOptions& newOptions, std::vector<CardRequests::Missing> sets,
                                  std::vector<EventRequests::Offer> newOffers) {
    options = newOptions;
    offered = std::move(sets);
    offers = std::move(newOffers);
    shown = ScrollItemManager<SendCardElement>(cards);
    std::vector<std::string> names;
    for (const CardRequests::Missing& missing : offered) {
        globalContext->landSpritesheetService->LoadCardSetSpritesheet(missing.set->spriteSheetName.str(),
                                                                      globalContext->Config());
        names.push_back(Translate(missing.set->cardSetId));
    }
    cardTemplateDropdown->SetOptions(std::move(names));
    cardTemplateDropdown->onChanged.Add<&TribeAskSelectionPopup::DropdownChanged>(this);
    confirmButton->SetAction<&TribeAskSelectionPopup::ConfirmAndClose>(this);
    InitKinds();
    ShowKind(0);
}

static int32_t RequestsLeft(const CardRequests::Day& today) {
    return std::max(0, today.most - today.done);
}

CountBadge& TribeAskSelectionPopup::BadgeOf(size_t kind) const {
    return *kindButtons[kind]->object->GetInChildren<CountBadge>(true);
}

void TribeAskSelectionPopup::InitKinds() {
    std::vector<std::string> titles;
    if (!offered.empty()) titles.push_back("Tribe_Chat_RequestCardTab");
    for (const EventRequests::Offer& offer : offers) titles.push_back(offer.titleKey);
    ScrollItemManager<ToggleButton>(kindButtons).GetScrollItems(static_cast<int>(titles.size()));
    for (size_t i = 0; i < titles.size(); ++i) {
        kindButtons[i]->SetAllLabels(Translate(titles[i]));
        kindButtons[i]->SetGroup(buttonGroup.get());
        const EventRequests::Offer* offer = OfferOf(static_cast<int>(i));
        const bool isNew = offer && EventRequests::IsNew(*globalContext, *offer);
        BadgeOf(i).SetCount(isNew ? RequestsLeft(offer->today) : 0);
    }
    buttonGroup->object->SetActive(titles.size() > 1);
    buttonGroup->onMemberChanged.Add<&TribeAskSelectionPopup::ShowKind>(this);
}

const EventRequests::Offer* TribeAskSelectionPopup::OfferOf(int kind) const {
    const size_t index = static_cast<size_t>(kind) + offered.empty();
    return index == 0 ? nullptr : &offers.at(index - 1);
}
void TribeAskSelectionPopup::ShowKind(int index) {
    if (index < 0) return;
    shownKind = index;
    const EventRequests::Offer* offer = OfferOf(shownKind);
    if (offer) EventRequests::MarkSeen(*globalContext, *offer);
    BadgeOf(static_cast<size_t>(index)).SetCount(0);
    cardTemplateDropdown->object->SetActive(!offer);
    cardList->SetActive(!offer);
    itemList->SetActive(offer != nullptr);
    subtitleText->SetText(Translate(offer ? offer->subtitleKey : "Tribe_Chat_RequestCard_Subtitle"));
    if (offer) {
        ShowItems(*offer);
    } else {
        DropdownChanged(cardTemplateDropdown->Value());
    }
    ShowDay(offer ? offer->today : CardRequests::Today(*globalContext, options.inTribe));
}

void TribeAskSelectionPopup::ShowDay(const CardRequests::Day& today) {
    const std::string left = std::to_string(RequestsLeft(today)) + "/" + std::to_string(today.most);
    const LocalisationRepository& texts = *globalContext->localisation;
    const std::string wait =
        TimeFormatHelper::FormatRemainingTime(today.resetTimeMs, *globalContext->serverTime, texts);
    requestsTodayText->SetText(
        today.IsOver() ? texts.GetFormattedTranslation("Tribe_Chat_RequestsLaterFormat", wait + " (" + left + ")")
                       : texts.GetFormattedTranslation("Tribe_Chat_RequestsLeftFormat", left));
    requestTimeText->SetText(texts.GetFormattedTranslation("Tribe_Chat_RequestCard_Duration", today.lifetimeHours));
}

// The time until midnight runs while the player looks, and then there are new requests.
void TribeAskSelectionPopup::OnFrame(float) {
    if (offered.empty() && offers.empty()) return;
    const int64_t nowMs = globalContext->serverTime->NowMs();
    if (std::exchange(shownSecond, nowMs / 1000) == nowMs / 1000) return;
    for (EventRequests::Offer& offer : offers) {
        if (offer.today.resetTimeMs < nowMs) offer.today.done = 0, offer.today.resetTimeMs = EndOfDay(nowMs);
    }
    const EventRequests::Offer* offer = OfferOf(shownKind);
    ShowDay(offer ? offer->today : CardRequests::Today(*globalContext, options.inTribe));
    ShowSelection();
}

// ---- What is chosen

void TribeAskSelectionPopup::ShowSelection() {
    const EventRequests::Offer* offer = OfferOf(shownKind);
    const int32_t left = RequestsLeft(offer ? offer->today : CardRequests::Today(*globalContext, options.inTribe));
    const int32_t most = offer ? std::min(left, static_cast<int32_t>(offer->items.size())) : 1;
    selectedText->SetText(std::to_string(selectedIds.size()) + "/" + std::to_string(most));
    confirmButton->SetInteractable(!selectedIds.empty() && left > 0);
}

void TribeAskSelectionPopup::ShowItems(const EventRequests::Offer& offer) {
    ShowEach(items, offer.items, [&](TribeSendCurrencyElement& element, const auto& item) {
        element.Init(*globalContext, *item, offer.amount, {this, [this, id = item->id.str()] { OnItemPressed(id); }});
    });
    selectedIds.clear();
    ShowSelection();
}
// Choosing more items than there are requests left drops the one that was chosen first.
void TribeAskSelectionPopup::OnItemPressed(const std::string& id) {
    const EventRequests::Offer& offer = *OfferOf(shownKind);
    const int32_t left = RequestsLeft(offer.today);
    if (left < 1) return;
    if (std::erase(selectedIds, id) == 0) {
        if (selectedIds.size() >= static_cast<size_t>(left)) selectedIds.erase(selectedIds.begin());
        selectedIds.push_back(id);
    }
    for (size_t i = 0; i < offer.items.size(); ++i) {
        items[i]->SetSelected(Contains(selectedIds, offer.items[i]->id));
    }
    ShowSelection();
}

void TribeAskSelectionPopup::DropdownChanged(int index) {
    const auto& choice = offered.at(static_cast<size_t>(index)).cards;
    shown.GetScrollItems(static_cast<int>(choice.size()));
    for (size_t i = 0; i < choice.size(); ++i) {
        cards[i]->Init(*globalContext, *choice[i], false,
                       SendCardElement::CanSelect::To<&TribeAskSelectionPopup::OnCardPressed>(this));
    }
    selectedIds.clear();
    ShowSelection();
}

void TribeAskSelectionPopup::OnCardPressed(SendCardElement& element) {
    const bool isChosen = !element.IsSelected();
    for (const auto& card : shown.activeItems()) card->SetSelected(false);
    element.SetSelected(isChosen);
    selectedIds.clear();
    if (isChosen) selectedIds.emplace_back(element.Card().id);
    ShowSelection();
}

void TribeAskSelectionPopup::ConfirmAndClose() {
    const std::vector<std::string> chosen = selectedIds;
    const CardRequestOptions told = options;
    const EventRequests::Offer* shownOffer = OfferOf(shownKind);
    const auto offer = shownOffer ? std::make_optional(*shownOffer) : std::nullopt;
    const Ref<GlobalContext> context = globalContext;  // closing may destroy this popup
    Close();
    if (offer && !EventRequests::IsOnOffer(*context, *offer)) {
        return context->rootUI->ShowTopNotification(context->localisation->GetTranslation("MetaGame_Invalid"));
    }
    for (const std::string& id : chosen) {
        if (offer) {
            told.onItemChosen(*offer, id);
        } else {
            told.onCardChosen(id);
        }
    }
}
