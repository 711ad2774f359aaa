// Shows the chosen one of several texts; a tap opens the list of all, above everything else. A tap beside it closes it.
//
//     language->SetOptions(names);
//     language->SetValueSilently(current);
//     language->onChanged.Add<&SettingsPopup::OnLanguageChosen>(this);
#pragma once

#include "engine/template/Fields.h"
#include "engine/ui/Button.h"

// A row of the list.
class DropdownOption : public CustomButton {
    UI_COMPONENT(DropdownOption, CustomButton)
public:
    void Show(const std::string& text, bool chosen);

private:
    Optional<Object> mark;  // seen on the chosen one
};

struct OptionTexts {
    std::vector<std::string> all;
    static constexpr const char* kWants = "texts with commas between them";
};
bool ParseValue(OptionTexts& value, std::string_view text);

class Dropdown : public CustomButton {
    UI_COMPONENT(Dropdown, CustomButton)
public:
    Event<int> onChanged;

    void SetOptions(std::vector<std::string> texts);
    const std::vector<std::string>& Options() const { return options.all; }
    int Value() const { return value; }
    void SetValue(int index);
    void SetValueSilently(int index);
    virtual void Open();
    virtual void Close();
    bool IsOpen() const { return list->IsActive(); }

    void OnPointerClick(PointerEvent& event) override;

protected:
    void OnCreated() override;
    void OnDisabled() override;
    virtual void ShowOption(DropdownOption& row, int index);  // when the list opens
    virtual void ChooseOption(int index);

    float shortest = 0, longest = 584;  // the panel's height; half a row shows that there are more
    Insets panelPad{0, 0, 0, 0};

private:
    void PlacePanel();

    Ref<Object> list;  // everything that opens
    Ref<CustomButton> outside;
    Ref<Object> panel, rows;  // the panel is as high as its rows, up to `longest`
    Template<DropdownOption> option;
    OptionTexts options;
    int value = 0;
};
