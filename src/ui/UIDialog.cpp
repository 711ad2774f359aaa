#include "ui/UIDialog.h"

#include "engine/scene/Scene.h"
#include "engine/template/Fields.h"

UI_TEMPLATE(UIDialog)
UI_CALLS(UIDialog, CloseImmediate)
UI_TEMPLATE(GameUIDialog)

void UIDialog::CloseImmediate() {
    if (IsCloseByDestroy()) {
        object->Destroy();
    } else {
        Hide();
    }
    Closed(GetDialogID());
    RunGuarded("OnClosed", this, [this] { OnClosed(); });
}

void UIDialog::Show() {
    object->SetActive(true);
}
void UIDialog::Hide() {
    object->SetActive(false);
}
bool UIDialog::IsHidden() const {
    return !object->IsActive();
}
