#include "ui/widgets/controls/CustomDropdown.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "ui/UIService.h"

UI_TEMPLATE(DropdownItem, icon)
UI_TEMPLATE(CustomDropdown, dropdownItemNames, defaultItemName, minAndMaxVisibleItems, eachItemHeight, selectedItemIcon)

void DropdownItem::Init(const std::string& text, bool chosen, const Sprite& picture) {
    Show(text, chosen);
    if (!icon) return;
    icon.get()->SetSprite(picture);
    icon.get()->object->SetActive(bool(picture));
}

void CustomDropdown::InitDependencies(GlobalContext& context) {
    globalContext = &context;
}

void CustomDropdown::Init(DropdownContent content) {
    onItemSelected.Set(std::move(content.onItemSelected));
    iconSheetName = std::move(content.iconSheetName);
    for (std::string& item : content.itemsToAdd) {
        if (IndexOf(item) < 0) dropdownItemNames.all.push_back(std::move(item));
    }
    const float fewest = std::max(MinVisibleNumberOfItems, minAndMaxVisibleItems.x);
    shortest = fewest * eachItemHeight + panelPad.top + panelPad.bottom;
    longest = std::max(fewest, minAndMaxVisibleItems.y) * eachItemHeight + panelPad.top + panelPad.bottom;
    currentSelectedItemName = content.selectedItemName.empty() ? defaultItemName : content.selectedItemName;
    RefreshItems();
    ShowSelected(currentSelectedItemName);
}

int CustomDropdown::IndexOf(const std::string& itemName) const {
    const auto& names = dropdownItemNames.all;
    const auto found = std::find(names.begin(), names.end(), itemName);
    return found == names.end() ? -1 : static_cast<int>(found - names.begin());
}
Sprite CustomDropdown::PictureOf(const std::string& itemName) const {
    return iconSheetName.empty() ? Sprite() : globalContext->uiService->LoadSpriteFromSheet(iconSheetName, itemName);
}

void CustomDropdown::RefreshItems() {
    std::vector<std::string> texts;
    for (const std::string& name : dropdownItemNames.all) {
        texts.push_back(globalContext->localisation->GetTranslation(name));
    }
    SetOptions(std::move(texts));
}

void CustomDropdown::ShowSelected(const std::string& itemName) {
    shownItemName = itemName;
    SetValueSilently(IndexOf(itemName));
    SetLabelText(globalContext->localisation->GetTranslation(itemName));
    if (Image* picture = selectedItemIcon.get()) {
        picture->SetSprite(PictureOf(itemName));
        picture->object->SetActive(bool(picture->GetSprite()));
    }
}

void CustomDropdown::AddItem(const std::string& itemName) {
    if (IndexOf(itemName) >= 0) return;
    dropdownItemNames.all.push_back(itemName);
    RefreshItems();
    ShowSelected(std::string(shownItemName));
}

void CustomDropdown::RemoveItem(const std::string& itemName) {
    const int index = IndexOf(itemName);
    if (index < 0) return;
    const std::string shown = itemName == shownItemName ? "" : shownItemName;
    dropdownItemNames.all.erase(dropdownItemNames.all.begin() + index);
    RefreshItems();
    if (dropdownItemNames.all.empty()) return;
    if (itemName == currentSelectedItemName) currentSelectedItemName = dropdownItemNames.all[0];
    ShowSelected(shown.empty() ? dropdownItemNames.all[0] : shown);
}

// ---- The list

void CustomDropdown::Open() {
    const bool wasOpen = IsOpen();
    Dropdown::Open();
    if (IsOpen() != wasOpen) onDropdownToggled(*this);
}
void CustomDropdown::Close() {
    const bool wasOpen = IsOpen();
    Dropdown::Close();
    if (IsOpen() != wasOpen) onDropdownToggled(*this);
}
void CustomDropdown::ToggleDropdownList() {
    if (IsOpen()) {
        Close();
    } else {
        Open();
    }
}

void CustomDropdown::ShowOption(DropdownOption& row, int index) {
    const std::string& name = dropdownItemNames.all[index];
    if (auto* item = dynamic_cast<DropdownItem*>(&row)) {
        item->Init(Options()[index], name == shownItemName, PictureOf(name));
    } else {
        Dropdown::ShowOption(row, index);
    }
}

void CustomDropdown::ChooseOption(int index) {
    OnEntryClicked(std::string(dropdownItemNames.all[index]));
}
void CustomDropdown::OnEntryClicked(const std::string& pressedDropdownItemName) {
    onItemSelected(pressedDropdownItemName);
    Close();
    ShowSelected(pressedDropdownItemName);
    onValueChanged(IndexOf(pressedDropdownItemName));
}
