#include "app/FlagService.h"

#include "engine/device/Preferences.h"

static const char* KeyOf(FlagService::Flag flag) {
    constexpr const char* names[] = {"IsDebug", "FastMockReset", "SkipTutorial", "SkipIntro", "SkipAutomaticPopups"};
    return names[static_cast<size_t>(flag)];
}

void FlagService::SetFlag(Flag flag, int value) {
    Preferences::SetInt(KeyOf(flag), value);
}
bool FlagService::GetFlag(Flag flag) const {
    return Preferences::GetInt(KeyOf(flag)) == 1;
}
bool FlagService::GetFlag(Flag flag, bool defaultValue) const {
    return Preferences::Has(KeyOf(flag)) ? GetFlag(flag) : defaultValue;
}
