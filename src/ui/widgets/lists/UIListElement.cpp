#include "ui/widgets/lists/UIListElement.h"

#include "engine/template/Fields.h"
#include "engine/ui/Button.h"

UI_TEMPLATE(UIListElementBase, button, labelText)

void UIListElementBase::ItemChanged() {
    if (button) button.get()->SetAction<&UIListElementBase::OnClicked>(this);
    OnInit();
    ShowLabel(GetLabelText());
}

void UIListElementBase::InitEmpty() {
    ClearCallbacks();
    ShowLabel(GetEmptyLabelText());
    if (button) button.get()->onClick.Clear();
    OnInitEmpty();
}

void UIListElementBase::ShowLabel(const std::string& text) {
    if (labelText) labelText.get()->SetText(text);
}

void UIListElementBase::OnClicked() {
    TellClicked();
    OnButtonClicked();
}

bool UIListElementBase::IsInteractable() const {
    return button && button.get()->IsInteractable();
}
void UIListElementBase::SetInteractable(bool on) {
    if (button) button.get()->SetInteractable(on);
    OnInteractableChanged(on);
}
