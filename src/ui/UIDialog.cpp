#include "ui/UIDialog.h"

#include "engine/scene/Scene.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Keyboard.h"
#include "engine/ui/Pointer.h"

UI_TEMPLATE(UIDialog)
UI_CALLS(UIDialog, Close, CloseImmediate)
UI_TEMPLATE(GameUIDialog)
UI_TEMPLATE(AnimatedDialog, animator)
UI_TRIGGERS(AnimatedDialog, animator, {"Close", {"CloseImmediate"}})

void UIDialog::CloseImmediate() {
    if (object->IsDestroyed()) return;
    if (IsCloseByDestroy()) {
        object->Destroy();
    } else {
        Hide();
    }
    Closed(GetDialogID());
    RunGuarded("OnClosed", this, [this] { OnClosed(); });
}

bool UIDialog::LeavesBalances() const {
    return closing || !object->IsActive();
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

void UIDialog::CheckForEscKey() {
    if (Keyboard::WentUp(Key::Escape)) Close();
}

void AnimatedDialog::Close() {
    if (std::exchange(closing, true)) return;
    object->AddChild("closing")->Add<TouchBlocker>();  // above all of it: what it still shows takes no taps
    animator->SetTrigger("Close");
}
