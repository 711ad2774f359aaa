// The side menu: who the player is, balances, and an entry for each place to go to. An entry shows how much there is to
// look at, and a lock before its feature's land. What the entries are stands beside their features: MenuEntry.h.
#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Routine.h"
#include "engine/template/Fields.h"
#include "ui/currency/CurrencyDisplayDictionary.h"

class FacebookLoginOfferBase;
class FacebookPlayerDisplay;
class GlobalContext;
class LockedGraphicChanger;
struct MenuEntry;

class MainMenuItem final : public Component {
    UI_COMPONENT(MainMenuItem, Component)
public:
    void Init(GlobalContext& context, Action closeMenu);
    void Refresh();  // its lock and its badge
    bool IsLocked() const;
    int GetNumNotifications();
    CustomButton& Button() const { return *button; }

private:
    void LeaveOut();
    void OnClicked();

    Optional<Object> notificationObject;
    Optional<Text> notificationNumber;
    Optional<Image> icon;
    Optional<LockedGraphicChanger> lockedGraphicChanger;
    Ref<CustomButton> button;

    Ref<GlobalContext> globalContext;
    const MenuEntry* entry = nullptr;
    Action closeMenu;
};

class MainMenu : public Component {
    UI_COMPONENT(MainMenu, Component)
public:
    void Init(GlobalContext& context);

    void OpenMenu();
    void CloseMenu();
    bool isOpen() const { return open; }
    void SetCanBeOpened(bool on);  // not while the current page is in the middle of something
    void SetMenuButtonVisible(bool visible);

    void RefreshNotifications();
    void PlayerCurrencyChanged(CurrencyType type) { currencyDisplays.Refresh(type); }
    void RefreshPlayerDisplay();

    CustomButton& OpenMenuButton() const { return *openMenuButton; }  // lessons point at these
    CustomButton& FriendsButton() const { return friendsButton->Button(); }
    CustomButton& GiftsButton() const { return socialGiftsButton->Button(); }

private:
    void AddOtherEntries();
    Routine KeepUpToDate();
    void ShowProfile();
    void EditPlayer();  // name and picture

    Ref<Animator> animator;
    Ref<CustomButton> openMenuButton;
    Ref<FacebookPlayerDisplay> playerDisplay;
    Ref<FacebookLoginOfferBase> facebookLogin;
    Ref<Text> landText;
    Ref<Object> notificationObject;  // on the menu's button
    std::vector<Ref<CurrencyDisplayType>> currencyDisplayList;
    Ref<MainMenuItem> mergePageButton, buildButton, shopButton, miniGamesButton, backpackButton, petButton, mapButton,
        leaderboardButton, newsButton, friendsButton, achievementButton, settingsButton, socialGiftsButton,
        dailyRewardButton, communityButton, albumButton;
    Ref<Object> entries;
    Template<MainMenuItem> otherEntryTemplate;  // for those that have no element of their own

    Ref<GlobalContext> globalContext;
    CurrencyDisplayDictionary currencyDisplays;
    std::vector<Ref<MainMenuItem>> allMenuItems;
    bool open = false;
};
