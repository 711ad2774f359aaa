#include "social/TribeAskSelectionPopup.h"

#include "app/EnvironmentSpritesheetService.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "app/TimeFormatHelper.h"
#include "config/CardSetTemplate.h"
#include "config/GameConfig.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Widgets.h"
#include "game/cards/CardCache.h"
#include "schema/config.h"
#include "schema/friends.h"
#include "schema/land_progress.h"
#include "schema/social.h"
#include "schema/tribe.h"
#include "schema/tribes.h"
#include "social/SendCardsPopup.h"
#include "tribes/EventRequests.h"
#include "ui/RootUI.h"
#include "ui/widgets/controls/ToggleButton.h"
#include "ui/widgets/displays/MergeItemDisplay.h"

UI_TEMPLATE(TribeSendCurrencyElement, itemDisplay, amountText, button, selectedImage)
UI_TEMPLATE(TribeAskSelectionPopup, buttonGroup, kindButtons, cardTemplateDropdown, cardList, itemList, cards, items,
            subtitleText, requestTimeText, requestsTodayText, confirmButton)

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

void TribeAskSelectionPopup::Show(GlobalContext& context, const CardRequestOptions& options) {
    constexpr int64_t kMsInHour = 3'600'000;
    const CardRequests::Day today = CardRequests::Today(context, options.inTribe);
    std::vector<CardRequests::Missing> sets = CardRequests::CardsToAskFor(context, options.inTribe);
    auto items = options.inTribe ? EventRequests::OnOffer(context) : std::vector<EventRequests::Offer>();
    if (sets.empty() && items.empty()) {
        const int64_t hours = (today.resetTimeMs - context.serverTime->NowMs() + kMsInHour - 1) / kMsInHour;
        return context.rootUI->Say(
            context.localisation->GetFormattedTranslation("Tribe_Chat_NothingAvaliableToAskFor", hours));
    }
    context.rootUI->OpenAbove<TribeAskSelectionPopup>(options, std::move(sets), std::move(items));
}

void TribeAskSelectionPopup::Init(const CardRequestOptions& newOptions, std::vector<CardRequests::Missing> sets,
                                  std::vector<EventRequests::Offer> newOffers) {
    options = newOptions;
    offered = std::move(sets);
    offers = std::move(newOffers);
    shown = ScrollItemManager<SendCardElement>(cards);
    shownItems = ScrollItemManager<TribeSendCurrencyElement>(items);
    std::vector<std::string> names;
    for (const CardRequests::Missing& missing : offered) {
        globalContext->landSpritesheetService->LoadCardSetSpritesheet(missing.set->spriteSheetName.str(),
                                                                      globalContext->Config());
        names.push_back(Translate(missing.set->cardSetId.str()));
    }
    cardTemplateDropdown->SetOptions(std::move(names));
    cardTemplateDropdown->onChanged.Add<&TribeAskSelectionPopup::DropdownChanged>(this);
    confirmButton->SetAction<&TribeAskSelectionPopup::ConfirmAndClose>(this);
    InitKinds();
    ShowKind(0);
}

void TribeAskSelectionPopup::InitKinds() {
    std::vector<std::string> titles;
    if (!offered.empty()) titles.push_back("Tribe_Chat_RequestCardTab");
    for (const EventRequests::Offer& offer : offers) titles.push_back(offer.titleKey);
    for (size_t i = 0; i < kindButtons.size(); ++i) {
        kindButtons[i]->object->SetActive(i < titles.size());
        if (i >= titles.size()) continue;
        kindButtons[i]->SetAllLabels(Translate(titles[i]));
        kindButtons[i]->SetGroup(buttonGroup.get());
    }
    buttonGroup->object->SetActive(titles.size() > 1);
    buttonGroup->onMemberChanged.Add<&TribeAskSelectionPopup::ShowKind>(this);
}

const EventRequests::Offer* TribeAskSelectionPopup::ShownOffer() const {
    const size_t index = static_cast<size_t>(shownKind) + offered.empty();
    return index == 0 ? nullptr : &offers.at(index - 1);
}

void TribeAskSelectionPopup::ShowKind(int index) {
    if (index < 0) return;
    shownKind = index;
    const EventRequests::Offer* offer = ShownOffer();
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
    const std::string left = std::to_string(std::max(0, today.most - today.done)) + "/" + std::to_string(today.most);
    const LocalisationRepository& texts = *globalContext->localisation;
    const std::string wait =
        TimeFormatHelper::FormatRemainingTime(today.resetTimeMs, *globalContext->serverTime, texts);
    requestsTodayText->SetText(texts.GetFormattedTranslation("Tribe_Chat_RequestsLeftFormat",
                                                             today.IsOver() ? wait + " (" + left + ")" : left));
    requestTimeText->SetText(texts.GetFormattedTranslation("Tribe_Chat_RequestCard_Duration", today.lifetimeHours));
}

void TribeAskSelectionPopup::ShowItems(const EventRequests::Offer& offer) {
    selectedId = {};
    confirmButton->SetInteractable(false);
    shownItems.GetScrollItems(static_cast<int>(offer.items.size()));
    for (size_t i = 0; i < shownItems.activeItems().size(); ++i) {
        const auto choose = [this, i, id = offer.items[i]->id.str(), isOver = offer.today.IsOver()] {
            selectedId = id == selectedId ? "" : id;
            for (const auto& item : shownItems.activeItems()) item->SetSelected(false);
            items[i]->SetSelected(!selectedId.empty());
            confirmButton->SetInteractable(!selectedId.empty() && !isOver);
        };
        items[i]->Init(*globalContext, *offer.items[i], offer.amount, {this, choose});
    }
}

void TribeAskSelectionPopup::DropdownChanged(int index) {
    const auto& choice = offered.at(static_cast<size_t>(index)).cards;
    selectedId = {};
    confirmButton->SetInteractable(false);
    shown.GetScrollItems(static_cast<int>(choice.size()));
    for (size_t i = 0; i < choice.size(); ++i) {
        cards[i]->Init(*globalContext, *choice[i], false,
                       SendCardElement::CanSelect::To<&TribeAskSelectionPopup::OnCardPressed>(this));
    }
}

void TribeAskSelectionPopup::OnCardPressed(SendCardElement& element) {
    const bool isChosen = !element.IsSelected();
    for (const auto& card : shown.activeItems()) card->SetSelected(false);
    element.SetSelected(isChosen);
    selectedId = isChosen ? element.Card().id.str() : "";
    confirmButton->SetInteractable(isChosen && !CardRequests::Today(*globalContext, options.inTribe).IsOver());
}

void TribeAskSelectionPopup::ConfirmAndClose() {
    const std::string chosen = selectedId;
    const CardRequestOptions told = options;
    const EventRequests::Offer* shownOffer = ShownOffer();
    const auto offer = shownOffer ? std::make_optional(*shownOffer) : std::nullopt;
    Close();
    offer ? told.onItemChosen(*offer, chosen) : told.onCardChosen(chosen);
}
