#include "app/PlayerPrefsService.h"

#include "engine/device/Preferences.h"

static const char* KeyOf(PlayerPrefsService::PlayerPrefsKey key) {
    constexpr const char* names[] = {"FirstOpen"};
    return names[static_cast<size_t>(key)];
}

bool PlayerPrefsService::HasKey(PlayerPrefsKey key) {
    return Preferences::Has(KeyOf(key));
}
bool PlayerPrefsService::IsFirstTimeOpen() {
    return !HasKey(PlayerPrefsKey::FirstOpen);
}
void PlayerPrefsService::SetFirstTimeOpenDone() {
    Preferences::SetInt(KeyOf(PlayerPrefsKey::FirstOpen), 1);
}
