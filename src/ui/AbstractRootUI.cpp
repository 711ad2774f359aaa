#include "ui/AbstractRootUI.h"

#include "app/Pools.h"
#include "engine/core/Contains.h"
#include "engine/device/Log.h"
#include "engine/motion/Calm.h"
#include "engine/template/Fields.h"

UI_TEMPLATE(AbstractRootUI, dialogHuds)

namespace {
// Dialogs that do not count as covering those below: one explains them, the other passes by.
constexpr const char* kTopDialogExceptions[] = {"TutorialUIDialog", "NewsPromptDialog"};
}  // namespace

AbstractRootUI::Opened AbstractRootUI::OpenDialog(const std::string& prefabName) {
    const Object* prefab = GetPrefabPool().LoadPrefab(prefabName);
    const UIDialog* prototype = prefab ? prefab->Get<UIDialog>() : nullptr;
    if (!prototype) {
        Log::Write(Log::Error, "no dialog template " + prefabName);
        return {};
    }
    if (UIDialog* open = GetDialog(prototype->GetDialogID()); open && !open->isClosing()) {
        open->Show();
        return {open, false};
    }
    Calm::Disturb();
    UIDialog* dialog = Instantiate<UIDialog>(*prefab, dialogHuds.get());
    dialogs[dialog->GetDialogID()] = dialog;
    dialog->Closed.Add({this, [this, closed = Ref(dialog)](const std::string&) { Forget(closed); }});
    return {dialog, true};
}

// Goes by the dialog, not by its id: another one may be open under that by now.
void AbstractRootUI::Forget(const Ref<UIDialog>& dialog) {
    Calm::Disturb();
    std::erase_if(dialogs, [&](const auto& entry) { return entry.second == dialog; });
    dialog->object->Destroy();
}

void AbstractRootUI::CloseDialog(const std::string& dialogId) {
    if (UIDialog* dialog = GetDialog(dialogId)) dialog->object->Destroy();
    dialogs.erase(dialogId);
}

void AbstractRootUI::CloseAll() {
    StopAllRoutines();
    CloseDialog("ScreenTransitionDialog");  // first, or the others would wait for it as they close
    std::vector<UIDialog*> open;
    dialogHuds->CollectInChildren(open);
    const std::vector<Ref<UIDialog>> closing(open.begin(), open.end());  // closing one may destroy another
    for (const auto& dialog : closing) {
        // One that is closing already may wait for a transition, which is closed here, too.
        const bool isLeaving = dialog && dialog->isClosing();
        if (dialog) dialog->Close();
        // Some refuse to close, such as a wheel while it turns.
        if (dialog && (isLeaving || !dialog->isClosing())) dialog->CloseImmediate();
    }
    dialogs.clear();
}

UIDialog* AbstractRootUI::GetDialog(const std::string& dialogId) const {
    const auto found = dialogs.find(dialogId);
    if (found == dialogs.end() || !found->second || found->second->object->IsDestroyed()) return nullptr;
    return found->second.get();
}

bool AbstractRootUI::IsDialogOpenByPath(const std::string& prefabName) const {
    const Object* prefab = GetPrefabPool().LoadPrefab(prefabName);
    const UIDialog* prototype = prefab ? prefab->Get<UIDialog>() : nullptr;
    return prototype && IsDialogOpen(prototype->GetDialogID());
}

bool AbstractRootUI::IsTopDialog(const std::string& dialogId,
                                 const std::function<bool(const UIDialog&)>& isLookedThrough) const {
    const UIDialog* dialog = GetDialog(dialogId);
    if (!dialog) return false;
    return std::none_of(dialogs.begin(), dialogs.end(), [&](const auto& entry) {
        const UIDialog* other = GetDialog(entry.first);
        return other && other->object->Parent() == dialog->object->Parent() &&
               other->object->SiblingIndex() > dialog->object->SiblingIndex() &&
               !Contains(kTopDialogExceptions, entry.first) && !isLookedThrough(*other);
    });
}
