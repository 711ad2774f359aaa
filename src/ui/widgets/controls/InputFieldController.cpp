#include "ui/widgets/controls/InputFieldController.h"

#include "engine/ui/Button.h"
#include "engine/ui/TextInput.h"

UI_TEMPLATE(RichTextInputFieldController, clearButton, inputField)
UI_TEMPLATE(InputFieldController)

void RichTextInputFieldController::OnCreated() {
    inputField->onChanged.Add<&RichTextInputFieldController::OnTextChanged>(this);
    clearButton->SetAction<&RichTextInputFieldController::OnClearClicked>(this);
}
void RichTextInputFieldController::OnStart() {
    OnTextChanged(inputField->GetText());
}
void RichTextInputFieldController::OnTextChanged(const std::string& newText) {
    clearButton->object->SetActive(!newText.empty());
    clearButton->SetInteractable(!newText.empty());
}
void RichTextInputFieldController::OnClearClicked() {
    inputField->SetText("");
}

bool InputFieldController::IsInteractable() const {
    return inputField->IsInteractable();
}
void InputFieldController::SetInteractable(bool on) {
    inputField->SetInteractable(on);
    OnTextChanged(inputField->GetText());
}
void InputFieldController::OnTextChanged(const std::string& newText) {
    RichTextInputFieldController::OnTextChanged(newText);
    if (!inputField->IsInteractable()) clearButton->SetInteractable(false);
}
