// The registry of open dialogs, by id. Later dialogs are drawn above earlier ones.
#pragma once

#include <map>
#include <string>

#include "engine/scene/Object.h"
#include "ui/UIDialog.h"

class PrefabPool;

class AbstractRootUI : public Component {
    UI_COMPONENT(AbstractRootUI, Component)
public:
    // Opens the dialog of a template, or shows the open one of the same id again. The callback hears of a new one only.
    // Null: no such template, or the dialog is no T. The opener calls InitDependencies itself.
    template <class T>
    T* ShowDialog(const std::string& prefabName, Callback<T*> onShowedDialog = {}) {
        const auto [dialog, isNew] = OpenDialog(prefabName);
        if (isNew) onShowedDialog(dynamic_cast<T*>(dialog));
        return dynamic_cast<T*>(dialog);
    }
    void CloseDialog(const std::string& dialogId);  // gone at once: neither Closed nor OnClosed tell of it
    void CloseAll();                                // calls Close of every dialog, and stops this component's routines

    UIDialog* GetDialog(const std::string& dialogId) const;  // null once it is destroyed, however that came
    template <class T>
    T* GetDialog(const std::string& dialogId = T::kTypeName) const {
        return dynamic_cast<T*>(GetDialog(dialogId));
    }
    bool IsDialogOpen(const std::string& dialogId) const { return GetDialog(dialogId) != nullptr; }
    bool IsDialogOpenByPath(const std::string& prefabName) const;
    // Whether no other dialog covers it; what is looked through does not count.
    bool IsTopDialog(const std::string& dialogId, const std::function<bool(const UIDialog&)>& isLookedThrough) const;
    bool IsTopDialog(const std::string& dialogId, const UIDialog* lookedThrough = nullptr) const {
        return IsTopDialog(dialogId, [=](const UIDialog& other) { return &other == lookedThrough; });
    }

    float GetCanvasWidth() const { return object->Size().x; }
    float GetCanvasHeight() const { return object->Size().y; }
    Object& DialogLayer() const { return *dialogHuds; }

protected:
    virtual const PrefabPool& GetPrefabPool() const = 0;

    struct Opened {
        UIDialog* dialog = nullptr;
        bool isNew = false;
    };
    Opened OpenDialog(const std::string& prefabName);

    std::map<std::string, Ref<UIDialog>> dialogs;  // some may be destroyed

private:
    void Forget(const Ref<UIDialog>& dialog);

    Ref<Object> dialogHuds;  // every dialog is a child of it
};
