// What the player would like to ask for: a card that is missing in the sets that have been opened, or, in a tribe,
// items of the events that run.
//
//     TribeAskSelectionPopup::Show(context, {.inTribe = false, .onCardChosen = ...});
#pragma once

#include "game/cards/CardRequests.h"
#include "schema/chests.h"
#include "schema/currency.h"
#include "ui/UIPopup.h"
#include "ui/widgets/lists/ScrollItemManager.h"

class CountBadge;
class Dropdown;
class MergeItemDisplay;
class SendCardElement;
class ToggleButton;
class ToggleButtonGroup;
namespace EventRequests {
struct Offer;
}

struct CardRequestOptions {
    bool inTribe = false;                            // false: the player asks a friend
    Callback<const std::string&> onCardChosen = {};  // its id; the request is yet to be posted and counted
    Callback<const EventRequests::Offer&, const std::string&> onItemChosen = {};  // the same in a tribe, for each item
};

class TribeSendCurrencyElement final : public Component {
    UI_COMPONENT(TribeSendCurrencyElement, Component)
public:
    void Init(const GlobalContext& context, const CurrencyTemplate& item, int32_t amount, Action onPressed);
    void SetSelected(bool isSelected);

private:
    Ref<MergeItemDisplay> itemDisplay;
    Ref<Text> amountText;
    Ref<CustomButton> button;
    Ref<Object> selectedImage;
};

class TribeAskSelectionPopup final : public UIPopup {
    UI_COMPONENT(TribeAskSelectionPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Card/TribeAskSelectionPopup";

    // Opens the popup, or a message when there is nothing to ask for.
    static TribeAskSelectionPopup* Show(GlobalContext& context, const CardRequestOptions& options);
    void Init(const CardRequestOptions& newOptions, std::vector<CardRequests::Missing> sets,
              std::vector<EventRequests::Offer> items);

protected:
    void OnFrame(float seconds) override;

private:
    void InitKinds();
    CountBadge& BadgeOf(size_t kind) const;  // shows how many requests are left
    void ShowKind(int index);
    void ShowItems(const EventRequests::Offer& offer);
    void OnItemPressed(const std::string& id);
    void ShowSelection();
    void ShowDay(const CardRequests::Day& today);
    const EventRequests::Offer* OfferOf(int kind) const;  // null: cards
    void DropdownChanged(int index);
    void OnCardPressed(SendCardElement& element);
    void ConfirmAndClose();

    Ref<ToggleButtonGroup> buttonGroup;
    std::vector<Ref<ToggleButton>> kindButtons;  // cards, then events
    Ref<Dropdown> cardTemplateDropdown;
    Ref<Object> cardList, itemList;
    std::vector<Ref<SendCardElement>> cards;
    std::vector<Ref<TribeSendCurrencyElement>> items;
    Ref<Text> subtitleText, selectedText, requestTimeText, requestsTodayText;
    Ref<CustomButton> confirmButton;

    CardRequestOptions options;
    std::vector<CardRequests::Missing> offered;
    std::vector<EventRequests::Offer> offers;
    ScrollItemManager<SendCardElement> shown;
    int shownKind = 0;
    int64_t shownSecond = 0;
    std::vector<std::string> selectedIds;  // a card, or as many items as there are requests left
};
