#include "ui/main/MainMenu.h"

#include <map>

#include "app/AudioService.h"
#include "app/LocalisationRepository.h"
#include "app/Names.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/profiles.h"
#include "ui/FacebookLoginOfferBase.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/MenuEntry.h"
#include "ui/settings/ChangePlayerNameIconPopup.h"
#include "ui/settings/LocalPlayerProfilePopup.h"
#include "ui/widgets/displays/FacebookPlayerDisplay.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(MainMenuItem, notificationObject, notificationNumber, icon, lockedGraphicChanger, button)
UI_TRIGGERS(MainMenu, animator, {"Open", {}}, {"!Open", {}})
UI_TEMPLATE(MainMenu, animator, openMenuButton, playerDisplay, facebookLogin, landText, notificationObject,
            currencyDisplayList, mergePageButton, buildButton, shopButton, miniGamesButton, backpackButton, petButton,
            mapButton, leaderboardButton, newsButton, friendsButton, achievementButton, settingsButton,
            socialGiftsButton, dailyRewardButton, communityButton, albumButton, entries, otherEntryTemplate)
UI_CALLS(MainMenu, CloseMenu, ShowProfile, EditPlayer)

// ---- An entry

static auto& Entries() {
    static std::map<std::string_view, MenuEntry> all;
    return all;
}
bool MenuEntry::Register(std::string_view field, const MenuEntry& entry) {
    return Entries().emplace(field, entry).second;
}
const MenuEntry* MenuEntry::Of(std::string_view field) {
    const auto found = Entries().find(field);
    return found == Entries().end() ? nullptr : &found->second;
}

void MainMenuItem::Init(GlobalContext& context, Action close) {
    globalContext = &context;
    closeMenu = std::move(close);
    entry = MenuEntry::Of(object->name);
    bool isOffered = false;
    if (entry) RunGuarded(entry->label, this, [&] { isOffered = !entry->isOffered || entry->isOffered(context); });
    if (!isOffered) return LeaveOut();
    if (entry->icon && icon) icon.get()->SetSprite(Sprites::Need(entry->icon));
    button->SetLabelText(context.localisation->GetTranslation(entry->label));
    button->SetAction<&MainMenuItem::OnClicked>(this);
}
void MainMenuItem::LeaveOut() {
    entry = nullptr;
    object->SetActive(false);
}

bool MainMenuItem::IsLocked() const {
    return entry && entry->unlockLand &&
           !PlayerHelper::HasPlayerReachedLevel(*globalContext->player->coreInfo,
                                                entry->unlockLand(*globalContext->Config().root));
}
// An entry that fails is left out from then on, so that the others can be used.
int MainMenuItem::GetNumNotifications() {
    if (!entry || !entry->count || IsLocked()) return 0;
    std::optional<int> count;
    RunGuarded(entry->label, this, [&] { count = entry->count(*globalContext); });
    if (!count) LeaveOut();
    return count.value_or(0);
}
void MainMenuItem::Refresh() {
    const int count = GetNumNotifications();
    if (notificationObject) notificationObject.get()->SetActive(count > 0);
    if (notificationNumber) notificationNumber.get()->SetText(std::to_string(count));
    if (lockedGraphicChanger) lockedGraphicChanger.get()->SetLocked(IsLocked());
}

void MainMenuItem::OnClicked() {
    if (!IsLocked()) {
        if (!entry->leavesGame) closeMenu();
    } else if (entry->lockedMessage) {
        const int32_t land = entry->unlockLand(*globalContext->Config().root);
        return globalContext->rootUI->GetMainDialog()->ShowMessage(
            globalContext->localisation->GetFormattedTranslation(entry->lockedMessage, land));
    }
    entry->open(*globalContext);
}

// ---- The menu

void MainMenu::Init(GlobalContext& context) {
    globalContext = &context;
    AddOtherEntries();
    std::vector<MainMenuItem*> items;
    object->CollectInChildren(items, true);
    allMenuItems.assign(items.begin(), items.end());
    for (const auto& item : allMenuItems) item->Init(context, Action::To<&MainMenu::CloseMenu>(this));
    currencyDisplays.Init(context, currencyDisplayList);
    playerDisplay->InitDependencies(context);
    openMenuButton->SetAction<&MainMenu::OpenMenu>(this);
    facebookLogin->Init(context, Action::To<&MainMenu::RefreshPlayerDisplay>(this));
    facebookLogin->Button().onClick.Add<&MainMenu::CloseMenu>(this);
    RefreshPlayerDisplay();
    RefreshNotifications();
    StartLastingRoutine(KeepUpToDate());
}

// Looks again by itself, since news arrive and waits end at any time.
Routine MainMenu::KeepUpToDate() {
    for (;;) {
        co_await Wait{1};
        const RootUI& rootUI = *globalContext->rootUI;
        if (rootUI.IsMainDialogTop()) rootUI.GetMainDialog()->RefreshNotifications();
    }
}

void MainMenu::AddOtherEntries() {
    for (const auto& [field, entry] : Entries()) {
        const auto hasThatName = [name = field](const auto& child) { return child->name == name; };
        if (std::ranges::any_of(entries->Children(), hasThatName)) continue;
        otherEntryTemplate.Instantiate(entries.get())->object->name = field;
    }
}

void MainMenu::ShowProfile() {
    globalContext->rootUI->Open<LocalPlayerProfilePopup>(Action::To<&MainMenu::RefreshPlayerDisplay>(this));
}
void MainMenu::EditPlayer() {
    auto* popup = globalContext->rootUI->Open<ChangePlayerNameIconPopup>(false);
    if (popup) popup->AddCloseAction(Action::To<&MainMenu::RefreshPlayerDisplay>(this));
}

void MainMenu::OpenMenu() {
    open = true;
    animator->SetBool("Open", true);
    RefreshNotifications();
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
    openMenuButton->SetInteractable(on);
    if (!on && open) CloseMenu();
}
void MainMenu::SetMenuButtonVisible(bool visible) {
    openMenuButton->object->SetActive(visible);
}

void MainMenu::RefreshNotifications() {
    if (open) {
        for (const auto& item : allMenuItems) item->Refresh();
    }
    notificationObject->SetActive(std::any_of(allMenuItems.begin(), allMenuItems.end(),
                                              [](const auto& item) { return item->GetNumNotifications() > 0; }));
}

void MainMenu::RefreshPlayerDisplay() {
    auto shown = protobuf::Make<PlayerLandInfoTO>();
    shown->playerInfo = PlayerService::CreatePlayerInfo(*globalContext->player);
    playerDisplay->Init(*shown);
    landText->SetText(NameOfLand(globalContext->LandNumber(), *globalContext));
}
