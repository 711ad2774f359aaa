// A choice between things that have an id: each is shown by the text of its id and, when there is a sheet, by the
// sprite of that name. The theme has it as `iconDropdown`.
//
//     genderDropdown->InitDependencies(context);
//     genderDropdown->Init({.onItemSelected = Callback<const std::string&>::To<&ProfilePopup::OnGender>(this),
//                           .iconSheetName = "PlayerProfile",
//                           .selectedItemName = profile.gender,
//                           .itemsToAdd = genders});
#pragma once

#include "engine/ui/Dropdown.h"

class GlobalContext;

class DropdownItem : public DropdownOption {
    UI_COMPONENT(DropdownItem, DropdownOption)
public:
    void Init(const std::string& text, bool chosen, const Sprite& picture);

private:
    Optional<Image> icon;
};

struct DropdownContent {
    Callback<const std::string&> onItemSelected = {};  // by a tap, also on the one that is shown already
    std::string iconSheetName = {}, selectedItemName = {};
    std::vector<std::string> itemsToAdd = {};
};

class CustomDropdown : public Dropdown {
    UI_COMPONENT(CustomDropdown, Dropdown)
public:
    Event<CustomDropdown&> onDropdownToggled;  // when the list opens or closes, except by CloseDropdown
    Event<int> onValueChanged;                 // the chosen one's place

    void InitDependencies(GlobalContext& context);
    void Init(DropdownContent content);
    void ToggleDropdownList();
    void CloseDropdown() { Dropdown::Close(); }
    void OnEntryClicked(const std::string& pressedDropdownItemName);
    void AddItem(const std::string& itemName);
    void RemoveItem(const std::string& itemName);
    const std::vector<std::string>& ItemNames() const { return dropdownItemNames.all; }

    void Open() override;
    void Close() override;

    static constexpr float MinVisibleNumberOfItems = 2;

protected:
    void ShowOption(DropdownOption& row, int index) override;
    void ChooseOption(int index) override;

private:
    void RefreshItems();
    void ShowSelected(const std::string& itemName);
    int IndexOf(const std::string& itemName) const;  // -1: it has none of that name
    Sprite PictureOf(const std::string& itemName) const;

    OptionTexts dropdownItemNames;
    std::string defaultItemName, iconSheetName;
    Vec2 minAndMaxVisibleItems{MinVisibleNumberOfItems, 5.5f};  // half a row shows that there are more
    float eachItemHeight = 84;
    Optional<Image> selectedItemIcon;

    Ref<GlobalContext> globalContext;
    Event<const std::string&> onItemSelected;
    std::string currentSelectedItemName;  // as given to Init; a tap does not change it
    std::string shownItemName;            // need not be one of the items: "Choose one"
};
