// Which card the player would like to ask for: those that are missing in the sets that have been opened.
//
//     TribeAskSelectionPopup::Show(context, GetPopupID(), {.inTribe = false, .onCardChosen = ...});
#pragma once

#include "schema/chests.h"
#include "schema/currency.h"
#include "ui/UIPopup.h"
#include "ui/widgets/lists/ScrollItemManager.h"

class CustomButton;
class Dropdown;
class SendCardElement;
class Text;

struct CardRequestOptions {
    bool inTribe = false;                            // or of a friend
    Callback<const std::string&> onCardChosen = {};  // its id; the request is yet to be posted and counted
};

namespace CardRequests {

struct Day {
    int32_t done = 0, most = 0;
    int64_t resetTimeMs = 0;
    int64_t lifetimeHours = 0;  // how long a request can be answered
    bool IsOver() const { return done >= most; }
};
Day Today(GlobalContext& context, bool inTribe);  // begins a new day when it has come
void Count(GlobalContext& context, bool inTribe);

struct Missing {
    const CardSetTemplate* set = nullptr;
    std::vector<const CurrencyTemplate*> cards;
};
std::vector<Missing> CardsToAskFor(const GlobalContext& context, bool inTribe);

}  // namespace CardRequests

class TribeAskSelectionPopup final : public UIPopup {
    UI_COMPONENT(TribeAskSelectionPopup, UIPopup)
public:
    static void Show(GlobalContext& context, const std::string& parentPopupId, const CardRequestOptions& options);

    float width() const override { return LargePopupWidth; }
    float height() const override { return LargePopupHeight; }
    float verticalPopupCenter() const override { return LargePopupCenter; }
    std::string GetPopupID() const override { return "TribeAskSelectionPopup"; }
    std::string GetTitleText() const override { return Translate("Tribe_Chat_RequestCard_Title"); }

private:
    void Init(const CardRequestOptions& newOptions, std::vector<CardRequests::Missing> sets);
    void DropdownChanged(int index);
    void OnCardPressed(SendCardElement& element);
    void ConfirmAndClose();

    Ref<Dropdown> cardTemplateDropdown;
    std::vector<Ref<SendCardElement>> cards;
    Ref<Text> requestTimeText, requestsTodayText;
    Ref<CustomButton> confirmButton;

    CardRequestOptions options;
    std::vector<CardRequests::Missing> offered;
    ScrollItemManager<SendCardElement> shown;
    std::string selectedCardId;
};
