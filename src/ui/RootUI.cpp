#include "ui/RootUI.h"

#include "app/GlobalContext.h"
#include "app/Pools.h"
#include "engine/device/Device.h"
#include "engine/template/Fields.h"
#include "ui/MainDialog.h"
#include "ui/PopUpDialog.h"
#include "ui/UIPopup.h"

UI_TEMPLATE(RootUI, dialogHuds)

UIDialog* RootUI::OpenDialog(const std::string& prefabName, bool initDependencies) {
    const Object* prefab = globalContext->prefabPool->LoadPrefab(prefabName);
    const UIDialog* prototype = prefab ? prefab->Get<UIDialog>() : nullptr;
    if (!prototype) {
        Log::Write(Log::Error, "no dialog template " + prefabName);
        return nullptr;
    }
    if (UIDialog* open = GetDialog(prototype->GetDialogID())) {
        open->Show();
        return open;
    }
    UIDialog* dialog = Instantiate<UIDialog>(*prefab, dialogHuds.get());
    dialogs[dialog->GetDialogID()] = dialog;
    dialog->Closed.Add<&RootUI::CloseDialog>(this);
    auto* gameDialog = dynamic_cast<GameUIDialog*>(dialog);
    if (initDependencies && gameDialog) gameDialog->InitDependencies(*globalContext);
    return dialog;
}

void RootUI::BindDialog(UIDialog& dialog) {
    dialogs.try_emplace(dialog.GetDialogID(), &dialog);
    dialog.object->SetParent(*dialogHuds);
}

void RootUI::CloseDialog(const std::string& dialogId) {
    const auto found = dialogs.find(dialogId);
    if (found == dialogs.end()) return;
    const Ref<UIDialog> dialog = found->second;
    dialogs.erase(found);
    if (dialog) dialog->object->Destroy();
}

void RootUI::CloseAll() {
    std::vector<UIDialog*> open;
    dialogHuds->CollectInChildren(open);
    const std::vector<Ref<UIDialog>> closing(open.begin(), open.end());  // closing one may destroy another
    for (const auto& dialog : closing) {
        if (dialog) dialog->Close();
    }
    dialogs.clear();
}

UIDialog* RootUI::GetDialog(const std::string& dialogId) const {
    const auto found = dialogs.find(dialogId);
    if (found == dialogs.end() || !found->second || found->second->object->IsDestroyed()) return nullptr;
    return found->second.get();
}

MainDialog* RootUI::GetMainDialog() const {
    return GetDialog<MainDialog>("MainDialog");
}
MainDialog* RootUI::ShowMainDialog() {
    return ShowDialogByDefault<MainDialog>("UI/MainDialog");
}

bool RootUI::IsTopDialog(const std::string& dialogId) const {
    const UIDialog* dialog = GetDialog(dialogId);
    if (!dialog) return false;
    return std::none_of(dialogs.begin(), dialogs.end(), [&](const auto& entry) {
        const UIDialog* other = GetDialog(entry.first);
        return other && other->object->Parent() == dialog->object->Parent() &&
               other->object->SiblingIndex() > dialog->object->SiblingIndex() && entry.first != "TutorialUIDialog";
    });
}

UIPopup* RootUI::OpenPopup(const std::string& popupPrefabName) {
    const Object* prefab = globalContext->prefabPool->LoadPrefab(popupPrefabName);
    const UIPopup* prototype = prefab ? prefab->Get<UIPopup>() : nullptr;
    if (!prototype) {
        Log::Write(Log::Error, "no popup template " + popupPrefabName);
        return nullptr;
    }
    if (auto* open = GetDialog<PopUpDialog>(PopUpDialog::PopupDialogID)) open->CloseImmediate();
    auto* frame = ShowDialogByDefault<PopUpDialog>(prototype->popupDialogPrefabPath());
    return frame ? frame->OpenPopupImmediate(*prefab) : nullptr;
}

void RootUI::NotifyDialogsOfCurrencyChange(CurrencyType currencyType) {
    const auto open = dialogs;
    for (const auto& [id, dialog] : open) {
        if (!dialog) continue;
        auto* listener = dynamic_cast<ICurrencyChangeListener*>(dialog.get());
        if (auto* frame = dynamic_cast<PopUpDialog*>(dialog.get()); frame && !listener) {
            listener = dynamic_cast<ICurrencyChangeListener*>(frame->GetCurrentPopup());
        }
        if (listener) listener->PlayerCurrencyChanged(currencyType);
    }
}
