// The button that empties an input, there only while something stands in it.
#pragma once

#include "engine/template/Fields.h"

class TextInput;

class RichTextInputFieldController : public Component {
    UI_COMPONENT(RichTextInputFieldController, Component)
public:
    virtual void OnTextChanged(const std::string& newText);
    TextInput& Input() const { return *inputField; }

protected:
    void OnCreated() override;
    void OnStart() override;

    Ref<CustomButton> clearButton;
    Ref<TextInput> inputField;

private:
    void OnClearClicked();
};

// One that also follows whether the field can be used at all.
class InputFieldController : public RichTextInputFieldController {
    UI_COMPONENT(InputFieldController, RichTextInputFieldController)
public:
    bool IsInteractable() const;
    void SetInteractable(bool on);
    void OnTextChanged(const std::string& newText) override;
};
