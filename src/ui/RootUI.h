// Opens dialogs and popups by the path of their template and knows which are open.
//
//     auto* popup = globalContext->rootUI->ShowPopupImmediate<WarrantPopup>("UI/AttackingPlayers/WarrantPopup");
//     popup->Init(eventInfo);
#pragma once

#include <map>
#include <string>

#include "engine/scene/Object.h"
#include "schema/currency.h"
#include "ui/UIDialog.h"

class MainDialog;
class PopUpDialog;
class UIPopup;

class ICurrencyChangeListener {  // dialogs, pages and popups that show a balance
public:
    virtual ~ICurrencyChangeListener() = default;
    virtual void PlayerCurrencyChanged(CurrencyType currencyType) = 0;
};

class RootUI : public Component {
    UI_COMPONENT(RootUI, Component)
public:
    void InitDependencies(GlobalContext& context) { globalContext = &context; }

    // A dialog that is open already is shown again, without another InitDependencies. Null: no such template, or its
    // dialog is no T.
    template <class T>
    T* ShowDialogByDefault(const std::string& prefabName) {
        return dynamic_cast<T*>(OpenDialog(prefabName, true));
    }
    template <class T>
    T* ShowDialog(const std::string& prefabName) {  // the opener calls InitDependencies itself
        return dynamic_cast<T*>(OpenDialog(prefabName, false));
    }
    void BindDialog(UIDialog& dialog);  // one that was created elsewhere
    void CloseDialog(const std::string& dialogId);
    void CloseAll();

    UIDialog* GetDialog(const std::string& dialogId) const;
    template <class T>
    T* GetDialog(const std::string& dialogId) const {
        return dynamic_cast<T*>(GetDialog(dialogId));
    }
    MainDialog* GetMainDialog() const;
    MainDialog* ShowMainDialog();
    bool IsDialogOpen(const std::string& dialogId) const { return dialogs.contains(dialogId); }
    bool IsTopDialog(const std::string& dialogId) const;
    bool IsMainDialogTop() const { return IsTopDialog("MainDialog"); }

    template <class T>
    T* ShowPopupImmediate(const std::string& popupPrefabName) {
        return dynamic_cast<T*>(OpenPopup(popupPrefabName));
    }
    void NotifyDialogsOfCurrencyChange(CurrencyType currencyType);

    Object& DialogLayer() const { return *dialogHuds; }

private:
    UIDialog* OpenDialog(const std::string& prefabName, bool initDependencies);
    UIPopup* OpenPopup(const std::string& popupPrefabName);

    Ref<Object> dialogHuds;  // every dialog is a child of it; later ones are drawn above

    Ref<GlobalContext> globalContext;
    std::map<std::string, Ref<UIDialog>> dialogs;
};
