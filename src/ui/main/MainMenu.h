// The side menu: who the player is, balances, and an entry for each place to go to. An entry shows how much there is to
// look at, and a lock before its feature's land.
//
// What each entry opens stands in src/start/MainMenu.cpp, which knows every feature.
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/config_types.h"
#include "ui/currency/CurrencyDisplayDictionary.h"

class Animator;
class CustomButton;
class FacebookLoginOffer;
class FacebookPlayerDisplay;
class GlobalContext;
class LockedGraphicChanger;
class MainDialog;
class Text;

class MainMenuItem : public Component {
    UI_COMPONENT(MainMenuItem, Component)
public:
    void InitDependencies(GlobalContext& context) { globalContext = &context; }
    void Init(const std::string& labelText, Action onClick);
    virtual void OnMenuOpened() { RefreshNotifications(); }
    virtual void PageChanged(MainDialogPageType newPage) { currentMainDialogPage = newPage; }
    virtual int GetNumNotifications() const { return 0; }
    void RefreshNotifications();
    CustomButton& Button() const { return *button; }

protected:
    Ref<GlobalContext> globalContext;
    MainDialogPageType currentMainDialogPage = MainDialogPageType::None;

private:
    Optional<Object> notificationObject;
    Optional<Text> notificationNumber;
    Ref<CustomButton> button;
};

class LockableMenuItem : public MainMenuItem {
    UI_COMPONENT(LockableMenuItem, MainMenuItem)
public:
    void OnMenuOpened() override;
    virtual bool IsLocked() const { return false; }

private:
    Ref<LockedGraphicChanger> lockedGraphicChanger;
};

class MainMenu : public Component {
    UI_COMPONENT(MainMenu, Component)
public:
    void Init(GlobalContext& context, MainDialog& dialog);

    void OpenMenu();  // not while the current page is in the middle of something
    void CloseMenu();
    bool isOpen() const { return open; }
    void ShowSettings();
    void SetCanBeOpened(bool on);
    void SetMenuButtonVisible(bool visible);

    void OnPageChanged(MainDialogPageType newPage);
    void RefreshNotifications();
    void PlayerCurrencyChanged(CurrencyType type) { currencyDisplays.Refresh(type); }
    void RefreshPlayerDisplay();

    // Lessons point at these.
    CustomButton& OpenMenuButton() const { return *openMenuButton; }
    CustomButton& GetPetButton() const { return petButton->Button(); }
    CustomButton& GetSocialGiftButton() const { return socialGiftsButton->Button(); }
    CustomButton& GetFriendsButton() const { return friendsButton->Button(); }

private:
    void InitItems();
    void ShowAlbum();
    void ShowAchievements();
    void ShowPets();
    void ShowProfile();
    void EditPlayer();  // name and picture
    void Add(MainMenuItem& item, const char* labelKey, Action onClick);
    Action Later() const;  // of features that are still to come
    // Closes the menu and goes there; before the feature's land the player is told when it opens.
    Action GoTo(Action where);
    Action GoToUnlocked(bool unlocked, const char* lockedKey, int unlockLevel, Action where);

    Ref<Animator> animator;
    Ref<CustomButton> closeMenuButton, openMenuButton, localPlayerButton, editNameButton;
    Ref<FacebookPlayerDisplay> playerDisplay;
    Ref<FacebookLoginOffer> facebookLogin;
    Ref<Text> landText;
    Ref<Object> notificationObject;  // on the menu's button
    std::vector<Ref<CurrencyDisplayType>> currencyDisplayList;
    Ref<MainMenuItem> mergePageButton, buildButton, shopButton, miniGamesButton, backpackButton, petButton, mapButton,
        leaderboardButton, newsButton, friendsButton, achievementButton, settingsButton, socialGiftsButton,
        dailyRewardButton, communityButton, albumButton;

    Ref<GlobalContext> globalContext;
    Ref<MainDialog> mainDialog;
    CurrencyDisplayDictionary currencyDisplays;
    std::vector<Ref<MainMenuItem>> allMenuItems;
    bool open = false, canBeOpened = true;
};
