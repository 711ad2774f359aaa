// Founds a tribe, or changes what its leader and first mates may change.
#pragma once

#include "schema/tribe.h"
#include "schema/tribe_requests.h"
#include "ui/RootUI.h"
#include "ui/UIPopup.h"

class CurrencyDisplay;
class TextInput;
class TextSpinner;

class CreateTribePopup final : public UIPopup, public ICurrencyChangeListener {
    UI_COMPONENT(CreateTribePopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Tribe/CreateTribePopup";

    void Init(Action whenTribeCreated);
    void Init(Shared<TribeTO> tribe, Action whenTribeModified);  // to change it

    std::string GetTitleText() const override {
        return Translate(editingTribeTO ? "CreateTribe_EditTitle" : "CreateTribe_Title");
    }
    void PlayerCurrencyChanged(CurrencyType) override { ShowPlayerCurrency(); }

private:
    void ShowPlayerCurrency();
    void OfferGems();
    void SetTribeIcon(const std::string& iconId);
    void OpenTribeIconSelectionPopup();
    void OnNameChanged();
    bool ReadForm();  // false: something is missing, and the player knows what
    void SendCreateTribeRequest();
    void OnCreateTribeResponded(const RespCreateTribe& response);
    void OnCreateTribeFailed();
    void SendEditTribeAudit();

    Ref<TextInput> nameInput, sloganInput;
    Ref<CustomButton> createTribeButton, editTribeButton;
    Ref<Image> tribeIconImage;
    Ref<TextSpinner> visibilitySpinner, requiredPointsSpinner;
    Ref<CurrencyDisplay> createCostCurrencyDisplay, playerCurrencyDisplay;
    Ref<Object> playerCurrency;  // with its label

    std::string chosenTribeName;
    Shared<TribeBasicInfo> chosen;
    Shared<TribeTO> editingTribeTO;  // empty: a new one
    Action onTribeCreated, onTribeModified;
};

// The name is taken: another one.
class TribeNameSuggestionPopup final : public UIPopup {
    UI_COMPONENT(TribeNameSuggestionPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Tribe/TribeNameSuggestionPopup";

    void Init(const std::string& suggestion, Action whenChosen);

private:
    Ref<Text> suggestedNameText;
    Ref<CustomButton> confirmButton;
};
