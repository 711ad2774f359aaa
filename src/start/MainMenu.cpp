#include "ui/main/MainMenu.h"

#include "app/AudioService.h"
#include "app/EnvBuildConfig.h"
#include "app/LocalPlayerDataStore.h"
#include "app/LocalisationRepository.h"
#include "engine/device/System.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/minigames/MiniGameList.h"
#include "game/board/BackpackInventoryPopup.h"
#include "game/cards/CollectionsDialogOpener.h"
#include "game/daily/AchievementPopup.h"
#include "game/daily/AchievementRules.h"
#include "game/daily/DailyRewardService.h"
#include "game/maps/WorldMapDialog.h"
#include "game/pets/PetSelectionDialog.h"
#include "game/pets/PetSelectionDialogOpener.h"
#include "model/GameLogicHandler.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/daily.h"
#include "schema/friends.h"
#include "schema/land_progress.h"
#include "schema/profiles.h"
#include "schema/social.h"
#include "social/FacebookLoginOffer.h"
#include "social/FacebookPlayerDisplay.h"
#include "social/FriendsService.h"
#include "social/InvitePopups.h"
#include "social/SocialGiftsPopup.h"
#include "social/boards/LeaderBoardPopup.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/settings/ChangePlayerNameIconPopup.h"
#include "ui/settings/LocalPlayerProfilePopup.h"
#include "ui/settings/SettingsPopup.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(MainMenuItem, notificationObject, notificationNumber, button)
UI_TEMPLATE(LockableMenuItem, lockedGraphicChanger)
UI_TRIGGERS(MainMenu, animator, {"Open", {}}, {"!Open", {}})
UI_TEMPLATE(MainMenu, animator, closeMenuButton, openMenuButton, localPlayerButton, editNameButton, playerDisplay,
            facebookLogin, landText, notificationObject, currencyDisplayList, mergePageButton, buildButton, shopButton,
            miniGamesButton, backpackButton, petButton, mapButton, leaderboardButton, newsButton, friendsButton,
            achievementButton, settingsButton, socialGiftsButton, dailyRewardButton, communityButton, albumButton)

// ---- An entry

void MainMenuItem::Init(const std::string& labelText, Action onClick) {
    button->SetLabelText(labelText);
    button->SetAction(std::move(onClick));
}
void MainMenuItem::RefreshNotifications() {
    const int count = GetNumNotifications();
    if (notificationObject) notificationObject.get()->SetActive(count > 0);
    if (notificationNumber) notificationNumber.get()->SetText(std::to_string(count));
}
void LockableMenuItem::OnMenuOpened() {
    MainMenuItem::OnMenuOpened();
    lockedGraphicChanger->SetLocked(IsLocked());
}

namespace {

// What opens with a land, by the test that its feature makes.
using Unlocked = bool (*)(const PlayerCoreTO&, const GameConfig&);
template <Unlocked IsUnlocked>
bool IsStillLocked(const GlobalContext& context) {
    return !IsUnlocked(*context.player->coreInfo, context.Config());
}

}  // namespace

class MiniGameListMenuItem final : public LockableMenuItem {
    UI_COMPONENT(MiniGameListMenuItem, LockableMenuItem)
    bool IsLocked() const override { return IsStillLocked<PlayerHelper::IsWheelUnlocked>(*globalContext); }
    int GetNumNotifications() const override {
        if (IsLocked()) return 0;
        return static_cast<int>(globalContext->playerCurrencyService->GetTotalAvailableCurrencyAmount(
            *globalContext->player->coreInfo, CurrencyType::LuckySpinFreeTicket));
    }
};
UI_TEMPLATE(MiniGameListMenuItem)

class BuildMenuItem final : public MainMenuItem {
    UI_COMPONENT(BuildMenuItem, MainMenuItem)
    int GetNumNotifications() const override {
        return globalContext->gameLogicHandler->NumLandUpgradesPlayerCanAfford();
    }
};
UI_TEMPLATE(BuildMenuItem)

class AchievementMenuItem final : public MainMenuItem {
    UI_COMPONENT(AchievementMenuItem, MainMenuItem)
    int GetNumNotifications() const override { return AchievementRules::CountCompletedAchievements(*globalContext); }
};
UI_TEMPLATE(AchievementMenuItem)

class NewsMenuItem final : public MainMenuItem {
    UI_COMPONENT(NewsMenuItem, MainMenuItem)
    int GetNumNotifications() const override {
        return PlayerService::GetUnreadUnclaimedMailCount(std::as_const(*globalContext->player->social).mailboxMails);
    }
};
UI_TEMPLATE(NewsMenuItem)

class AlbumMenuItem final : public LockableMenuItem {
    UI_COMPONENT(AlbumMenuItem, LockableMenuItem)
    bool IsLocked() const override { return IsStillLocked<PlayerHelper::IsCollectionsUnlocked>(*globalContext); }
    int GetNumNotifications() const override {
        return globalContext->localPlayerDataStore->GetNewCardCount(globalContext->Config().cardSets);
    }
};
UI_TEMPLATE(AlbumMenuItem)

class PetMenuItem final : public LockableMenuItem {
    UI_COMPONENT(PetMenuItem, LockableMenuItem)
    bool IsLocked() const override { return IsStillLocked<PlayerHelper::IsPetsUnlocked>(*globalContext); }
    int GetNumNotifications() const override { return PetSelectionDialogOpener::GetNumNotifications(*globalContext); }
};
UI_TEMPLATE(PetMenuItem)

class SocialGiftMenuItem final : public LockableMenuItem {
    UI_COMPONENT(SocialGiftMenuItem, LockableMenuItem)
    bool IsLocked() const override { return IsStillLocked<PlayerHelper::IsSocialGiftsUnlocked>(*globalContext); }
    int GetNumNotifications() const override {
        return IsLocked() ? 0 : SocialGiftsPopup::GetNumNotifications(*globalContext);
    }
};
UI_TEMPLATE(SocialGiftMenuItem)

class LeaderboardMenuItem final : public LockableMenuItem {
    UI_COMPONENT(LeaderboardMenuItem, LockableMenuItem)
    bool IsLocked() const override { return IsStillLocked<PlayerHelper::IsLeaderboardUnlocked>(*globalContext); }
    int GetNumNotifications() const override {
        return IsLocked() ? 0 : globalContext->friendsService->GetUnreadNotifications();
    }
};
UI_TEMPLATE(LeaderboardMenuItem)

#define LOCKABLE_MENU_ITEM(Class, IsUnlocked)                                                              \
    class Class final : public LockableMenuItem {                                                          \
        UI_COMPONENT(Class, LockableMenuItem)                                                              \
        bool IsLocked() const override { return IsStillLocked<PlayerHelper::IsUnlocked>(*globalContext); } \
    };                                                                                                     \
    UI_TEMPLATE(Class)
LOCKABLE_MENU_ITEM(FriendsMenuItem, IsFriendsUnlocked)
LOCKABLE_MENU_ITEM(MapMenuItem, IsWorldMapUnlocked)
LOCKABLE_MENU_ITEM(DailyRewardMenuItem, HasPlayerUnlockedDailyRewards)

// ---- The menu

void MainMenu::Init(GlobalContext& context, MainDialog& dialog) {
    globalContext = &context;
    mainDialog = &dialog;
    std::vector<MainMenuItem*> items;
    object->CollectInChildren(items, true);
    allMenuItems.assign(items.begin(), items.end());
    for (const auto& item : allMenuItems) item->InitDependencies(context);
    currencyDisplays.Init(context, currencyDisplayList);
    playerDisplay->InitDependencies(context);
    openMenuButton->SetAction<&MainMenu::OpenMenu>(this);
    closeMenuButton->SetAction<&MainMenu::CloseMenu>(this);
    localPlayerButton->SetAction<&MainMenu::ShowProfile>(this);
    editNameButton->SetAction<&MainMenu::EditPlayer>(this);
    facebookLogin->Init(context, Action::To<&MainMenu::RefreshPlayerDisplay>(this));
    facebookLogin->Button().onClick.Add<&MainMenu::CloseMenu>(this);
    InitItems();
    RefreshPlayerDisplay();
    RefreshNotifications();
}

void MainMenu::Add(MainMenuItem& item, const char* labelKey, Action onClick) {
    item.Init(globalContext->localisation->GetTranslation(labelKey), std::move(onClick));
}
Action MainMenu::Later() const {
    return {mainDialog.get(), [main = mainDialog, text = globalContext->localisation->GetTranslation(
                                                      "ComingSoon_Title")] { main->ShowMessage(text); }};
}
Action MainMenu::GoTo(Action where) {
    return {this, [this, where = std::move(where)] {
                CloseMenu();
                where();
            }};
}
Action MainMenu::GoToUnlocked(bool unlocked, const char* lockedKey, int unlockLevel, Action where) {
    if (unlocked) return GoTo(std::move(where));
    const std::string text = globalContext->localisation->GetFormattedTranslation(lockedKey, unlockLevel);
    return {mainDialog.get(), [main = mainDialog, text] { main->ShowMessage(text); }};
}

void MainMenu::InitItems() {
    const PlayerCoreTO& core = *globalContext->player->coreInfo;
    const GameConfig& config = globalContext->Config();
    const RootConfig& root = *config.root;
    const InitPlayerConfig& levels = *root.newPlayerConfig;
    const auto page = [this](MainDialogPageType type) {
        return GoTo({mainDialog.get(), [main = mainDialog, type] { main->SetPage(type); }});
    };
    Add(*mergePageButton, "MainMenu_Play", page(MainDialogPageType::Merge));
    Add(*buildButton, "MainMenu_Build", page(MainDialogPageType::Land));
    Add(*shopButton, "MainMenu_Shop", page(MainDialogPageType::Shop));
    Add(*miniGamesButton, "MainMenu_MiniGames",
        GoToUnlocked(PlayerHelper::IsWheelUnlocked(core, config), "MainMenu_MiniGamesLocked",
                     levels.levelThatWheelUnlocks,
                     {mainDialog.get(), [context = globalContext] { context->rootUI->Open<MiniGameListDialog>(); }}));
    Add(*backpackButton, "MainMenu_Backpack",
        GoTo({mainDialog.get(), [context = globalContext] { context->rootUI->Open<BackpackInventoryPopup>(); }}));
    Add(*petButton, "MainMenu_Pets", Action::To<&MainMenu::ShowPets>(this));
    const Action showMap(mainDialog.get(), [context = globalContext] { WorldMapDialog::ShowMap(*context); });
    Add(*mapButton, "MainMenu_Map",
        GoToUnlocked(
            PlayerHelper::IsWorldMapUnlocked(core, config), "MainMenu_MapLocked", root.levelThatWorldMapUnlocks,
            {mainDialog.get(), [main = mainDialog, showMap] { main->SetPage(MainDialogPageType::Land, showMap); }}));
    Add(*leaderboardButton, "MainMenu_Leaderboard",
        GoToUnlocked(PlayerHelper::IsLeaderboardUnlocked(core, config), "MainMenu_LeaderboardLocked",
                     levels.levelThatLeaderboardUnlocks,
                     {mainDialog.get(), [context = globalContext] { context->rootUI->Open<LeaderBoardPopup>(); }}));
    Add(*albumButton, "MainMenu_Collections",
        GoToUnlocked(PlayerHelper::IsCollectionsUnlocked(core, config), "MainMenu_AlbumLocked",
                     levels.levelThatChestsAndCardsUnlock, Action::To<&MainMenu::ShowAlbum>(this)));
    Add(*settingsButton, "MainMenu_Settings", Action::To<&MainMenu::ShowSettings>(this));
    Add(*newsButton, "MainMenu_News", GoTo({mainDialog.get(), [main = mainDialog] { main->ShowNews(); }}));
    Add(*friendsButton, "MainMenu_Friends",
        GoToUnlocked(PlayerHelper::IsFriendsUnlocked(core, config), "MainMenu_FriendsLocked",
                     levels.levelThatFriendsUnlocks,
                     {mainDialog.get(), [context = globalContext] { context->rootUI->Open<InviteFriendsPopup>(); }}));
    Add(*achievementButton, "AchievementPopup_Title", Action::To<&MainMenu::ShowAchievements>(this));
    Add(*socialGiftsButton, "MainMenu_SocialGift",
        GoToUnlocked(PlayerHelper::IsSocialGiftsUnlocked(core, config), "MainMenu_SocialGiftLocked",
                     root.socialGiftConfig->requiredLandLevel,
                     {mainDialog.get(), [context = globalContext] { context->rootUI->Open<SocialGiftsPopup>(); }}));
    Add(*dailyRewardButton, "DailyLogin_Title",
        GoToUnlocked(PlayerHelper::HasPlayerUnlockedDailyRewards(core, config), "MainMenu_DailyRewardLocked",
                     root.dailyLoginConfig->levelThatDailyLoginUnlock,
                     {mainDialog.get(), [context = globalContext] {
                          context->dailyRewardService->ShowDailyRewardDialog(*context, false);
                      }}));
    const std::string& community = globalContext->buildConfig->services.communityPage;
    Add(*communityButton, "Standard_Community", {this, [community] { System::OpenAddress(community); }});
    communityButton->object->SetActive(!community.empty());
}

void MainMenu::ShowPets() {
    if (PetSelectionDialog::Open(*globalContext)) CloseMenu();
}

void MainMenu::ShowAlbum() {
    auto* opener = mainDialog->GetDialogOpenerByType<CollectionsDialogOpener>();
    if (opener) opener->OnButtonClicked();
}
void MainMenu::ShowAchievements() {
    CloseMenu();
    auto* popup = globalContext->rootUI->Open<AchievementPopup>();
    if (popup) popup->AddCloseAction(Action::To<&MainMenu::RefreshNotifications>(this));
}
void MainMenu::ShowSettings() {
    CloseMenu();
    globalContext->rootUI->Open<SettingsPopup>();
}
void MainMenu::ShowProfile() {
    globalContext->rootUI->Open<LocalPlayerProfilePopup>(Action::To<&MainMenu::RefreshPlayerDisplay>(this));
}
void MainMenu::EditPlayer() {
    auto* popup = globalContext->rootUI->Open<ChangePlayerNameIconPopup>(false);
    if (popup) popup->AddCloseAction(Action::To<&MainMenu::RefreshPlayerDisplay>(this));
}

void MainMenu::OpenMenu() {
    if (!canBeOpened) return;
    open = true;
    InitItems();  // a feature may have been unlocked
    animator->SetBool("Open", true);
    for (const auto& item : allMenuItems) item->OnMenuOpened();
    RefreshPlayerDisplay();
    facebookLogin->Refresh();
    AudioService::Instance().PlaySoundEffect("popup_open");
}
void MainMenu::CloseMenu() {
    open = false;
    RefreshNotifications();
    animator->SetBool("Open", false);
    AudioService::Instance().PlaySoundEffect("popup_close");
}
void MainMenu::SetCanBeOpened(bool on) {
    if (on == canBeOpened) return;
    canBeOpened = on;
    openMenuButton->SetInteractable(on);
    if (!on && open) CloseMenu();
}
void MainMenu::SetMenuButtonVisible(bool visible) {
    openMenuButton->object->SetActive(visible);
}

void MainMenu::OnPageChanged(MainDialogPageType newPage) {
    for (const auto& item : allMenuItems) item->PageChanged(newPage);
    RefreshNotifications();
}
void MainMenu::RefreshNotifications() {
    notificationObject->SetActive(std::any_of(allMenuItems.begin(), allMenuItems.end(),
                                              [](const auto& item) { return item->GetNumNotifications() > 0; }));
}

void MainMenu::RefreshPlayerDisplay() {
    auto shown = protobuf::Make<PlayerLandInfoTO>();
    shown->playerInfo = PlayerService::CreatePlayerInfo(*globalContext->player);
    playerDisplay->Init(*shown);
    landText->SetText(globalContext->localisation->GetLandName(
        std::to_string(globalContext->player->coreInfo->landProgress->landNumber)));
}
