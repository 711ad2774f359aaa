// Opens dialogs and popups and knows which are open. It knows no feature. A screen's class names its template; what the
// opener hands over goes to its Init:
//
//     static constexpr const char* kTemplate = "UI/AttackingPlayers/WarrantPopup";
//     void Init(const EventInfo& newsEntry, Action whenUsed);
//
//     rootUI->Open<WarrantPopup>(eventInfo, whenUsed);       // in place of all open popups
//     rootUI->OpenAbove<WarrantPopup>(eventInfo, whenUsed);  // above whatever is open, which stays as it was
//     rootUI->OpenAbove<ConfirmationPopup>(Translate("Shop_ReallyBuy"), Action::To<&ShopPage::Buy>(this), Action());
//     rootUI->Say(Translate("Tribe_JoinError"));             // a message with an OK button, above
//     co_await UntilClosed(popup);                           // at once when it did not open
//
// Above is right wherever the player comes back to what is below, has typed something there, or somebody waits for its
// close action: those of popups that are replaced do not run.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "schema/currency.h"
#include "ui/AbstractRootUI.h"
#include "ui/PopUpDialog.h"

class LoadingDialog;
class MainDialog;
class MessageDisplayer;
class PassingBalances;
class ScreenTransitionDialog;

class ICurrencyChangeListener {  // dialogs, pages and popups that show a balance
public:
    virtual ~ICurrencyChangeListener() = default;
    virtual void PlayerCurrencyChanged(CurrencyType currencyType) = 0;
};

class LoadingScreen {
public:
    explicit LoadingScreen(LoadingDialog* dialog);
    LoadingScreen(const LoadingScreen&) = delete;  // each is counted once
    ~LoadingScreen() { Close(); }
    bool Close();  // false: it was closed before

private:
    Ref<LoadingDialog> dialog;
};

class RootUI : public AbstractRootUI {
    UI_COMPONENT(RootUI, AbstractRootUI)
public:
    void InitDependencies(GlobalContext& context);
    GlobalContext* Context() const { return globalContext.get(); }

    // ---- Screens. Null: there is no such template, or its screen is no T; then nothing is opened or closed. A dialog
    // that is open already is shown again, and its Init runs once more.
    template <class T, class... Args>
    T* Open(Args&&... args) {
        return OpenAt<T>(Place::Instead, T::kTemplate, std::forward<Args>(args)...);
    }
    template <class T, class... Args>
    T* OpenAbove(Args&&... args) {
        return OpenAt<T>(Place::Above, T::kTemplate, std::forward<Args>(args)...);
    }
    // For classes with several templates: the configuration or the kind of event chooses.
    template <class T, class... Args>
    T* OpenFrom(const std::string& path, Args&&... args) {
        return OpenAt<T>(Place::Instead, path, std::forward<Args>(args)...);
    }
    template <class T, class... Args>
    T* OpenAboveFrom(const std::string& path, Args&&... args) {
        return OpenAt<T>(Place::Above, path, std::forward<Args>(args)...);
    }
    // For what the player must see whatever else opens or closes, a new login included: maintenance, a broken
    // connection. It lies above all dialogs, and only its own buttons or its opener close it.
    template <class T, class... Args>
    T* OpenLasting(Args&&... args) {
        return OpenAt<T>(Place::Lasting, T::kTemplate, std::forward<Args>(args)...);
    }
    void Say(const std::string& message, Action whenRead = {});

    // ---- Dialogs
    void BindDialog(UIDialog& dialog);  // one that was created elsewhere
    MainDialog* GetMainDialog() const;
    MainDialog* ShowMainDialog();
    bool IsMainDialogTop() const { return IsTopDialog("MainDialog"); }
    bool IsLessonShown() const;      // it leaves the player one thing to do
    bool IsPlayerListening() const;  // to a lesson, or to a bubble on any screen
    // What begins by itself waits for that, wherever it comes: no popup and no menu is open, nobody speaks or teaches,
    // and no prize is on its way.
    bool IsPlayerFree() const;

    // ---- Popups. Those that last do not count.
    bool IsPopupOpen() const;  // or still closing
    template <class T = UIPopup>
    T* GetPopup() const {  // the first of that class; null: none is open
        for (const PopUpDialog* frame : PopupFrames()) {
            T* popup = frame->isClosing() ? nullptr : dynamic_cast<T*>(frame->currentPopup());
            if (popup) return popup;
        }
        return nullptr;
    }
    PopUpDialog* GetOrOpenPopupDialog(const std::string& popupDialogPrefabName);  // always a new one, in place of all
    void ShowTopNotification(const std::string& message);  // why something does not go, above everything, for a moment
    void ShowTopSuccess(const std::string& message);       // that something has worked

    PassingBalances& passingBalances() const { return *balances; }
    void NotifyDialogsOfCurrencyChange(CurrencyType currencyType);
    void DarkenOnce();  // below the topmost popup only, however many there are

    // ---- What covers the screen for a while
    [[nodiscard]] std::shared_ptr<LoadingScreen> ShowLoadingScreen();  // until all who have one close it or let it go
    // The caller then calls its Init. With a parent it is drawn just above the parent, and goes with it.
    ScreenTransitionDialog* ShowScreenTransition(UIDialog* parent = nullptr);

protected:
    const PrefabPool& GetPrefabPool() const override;

private:
    enum class Place { Instead, Above, Lasting };
    template <class T, class... Args>
    T* OpenAt(Place place, const std::string& path, Args&&... args) {
        T* screen = nullptr;
        if constexpr (std::is_base_of_v<UIPopup, T>) {
            screen = dynamic_cast<T*>(ShowPopupImmediate(place, path, T::kTypeName));
        } else {
            screen = dynamic_cast<T*>(ShowDialogByDefault(path));
        }
        if (screen) screen->Init(std::forward<Args>(args)...);
        if constexpr (std::is_base_of_v<UIPopup, T>) {
            if (screen) screen->UpdateTitle();  // Init may have changed it
        }
        return screen;
    }
    UIDialog* ShowDialogByDefault(const std::string& prefabName);
    UIPopup* ShowPopupImmediate(Place place, const std::string& path, std::string_view className);
    PopUpDialog* OpenFrame(Place place, const std::string& popupDialogPrefabName);
    PopUpDialog* OpenPopupDialogIn(Object& layer, const std::string& popupDialogPrefabName);
    std::vector<PopUpDialog*> PopupFrames() const;       // in the order in which they are drawn, closing ones too
    std::vector<PopUpDialog*> OpenPopupDialogs() const;  // also those of OpenLasting

    Ref<Object> lastingPopups;
    Ref<MessageDisplayer> topMessageDisplayer;
    Ref<PassingBalances> balances;

    Ref<GlobalContext> globalContext;
};

// In a routine, until a screen has gone, however that came; at once when it is null.
Routine UntilClosed(UIPopup* popup);
Routine UntilClosed(UIDialog* dialog);
