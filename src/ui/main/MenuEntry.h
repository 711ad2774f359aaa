// An entry of the side menu stands beside its feature, in a .cpp, and registers itself:
//
//     MENU_ENTRY(regattaButton, {.label = "MainMenu_Regatta", .open = RegattaPopup::Show, .icon = "regatta"})
//
// It comes after the others, unless content/ui/UI/MainMenu.ui has an element of that name with a place and picture:
//
//     MENU_ENTRY(friendsButton, {.label = "MainMenu_Friends",
//                                .unlockLand = [](const RootConfig& root) { return root.friendsConfig->requiredLand; },
//                                .lockedMessage = "MainMenu_FriendsLocked",
//                                .count = [](GlobalContext& context) { return NumNewFriends(context); },
//                                .open = InviteFriendsPopup::Show})
#pragma once

#include <string_view>

#include "schema/forward/config.h"

class GlobalContext;

struct MenuEntry {
    const char* label;                                   // the key of a text, as `lockedMessage`
    int32_t (*unlockLand)(const RootConfig&) = nullptr;  // none: open from the start
    const char* lockedMessage = nullptr;                 // names the land; without one `open` tells it
    int (*count)(GlobalContext&) = nullptr;              // how much there is to look at; not asked while locked
    void (*open)(GlobalContext&) = nullptr;              // after the menu has closed
    bool (*isOffered)(const GlobalContext&) = nullptr;   // none: always
    const char* icon = nullptr;                          // a sprite; those of the template have theirs
    bool leavesGame = false;                             // whoever comes back finds the menu as it was

    static bool Register(std::string_view field, const MenuEntry& entry);  // at the start of the program
    static const MenuEntry* Of(std::string_view field);                    // null: nobody has registered it
};

#define MENU_ENTRY(Field, ...) \
    [[maybe_unused]] static const bool menuEntry_##Field = MenuEntry::Register(#Field, MenuEntry __VA_ARGS__);
