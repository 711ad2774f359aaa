#include "ui/AbstractRootUI.h"

#include "app/Pools.h"
#include "engine/core/Contains.h"
#include "engine/device/Log.h"
#include "engine/motion/Calm.h"
#include "engine/template/Fields.h"

UI_TEMPLATE(AbstractRootUI, dialogHuds)

namespace {
// They explain the dialog below, or pass by, and cover none.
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

// By then another one may be open under its id.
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
    std::vector<UIDialog*> open;
    dialogHuds->CollectInChildren(open);
    const std::vector<Ref<UIDialog>> closing(open.begin(), open.end());  // closing one may destroy another
    for (const auto& dialog : closing) {
        const bool isLeaving = dialog && dialog->isClosing();  // it may wait for a wave, which is closed here, too
        if (dialog) dialog->Close();
        // A wheel lets nobody go while it turns.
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

bool AbstractRootUI::IsTopDialog(const std::string& dialogId, const UIDialog* lookedThrough) const {
    const UIDialog* dialog = GetDialog(dialogId);
    if (!dialog) return false;
    return std::none_of(dialogs.begin(), dialogs.end(), [&](const auto& entry) {
        const UIDialog* other = GetDialog(entry.first);
        return other && other != lookedThrough && other->object->Parent() == dialog->object->Parent() &&
               other->object->SiblingIndex() > dialog->object->SiblingIndex() &&
               !Contains(kTopDialogExceptions, entry.first);
    });
}
