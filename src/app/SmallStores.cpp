#include "app/SmallStores.h"

#include "engine/device/Device.h"
#include "engine/template/Fields.h"

UI_TEMPLATE(CoroutineRepository)

namespace {
const char* KeyOf(FlagService::Flag flag) {
    constexpr const char* names[] = {"IsDebug", "FastMockReset", "SkipTutorial", "SkipIntro", "SkipAutomaticPopups"};
    return names[static_cast<size_t>(flag)];
}
const char* KeyOf(PlayerPrefsService::PlayerPrefsKey key) {
    constexpr const char* names[] = {"FirstOpen"};
    return names[static_cast<size_t>(key)];
}
}  // namespace

void FlagService::SetFlag(Flag flag, int value) {
    Preferences::SetInt(KeyOf(flag), value);
}
bool FlagService::GetFlag(Flag flag) const {
    return Preferences::GetInt(KeyOf(flag)) == 1;
}
bool FlagService::GetFlag(Flag flag, bool defaultValue) const {
    return Preferences::Has(KeyOf(flag)) ? GetFlag(flag) : defaultValue;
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

void SecureStorage::SetKeyValue(const std::string& key, const std::string& value) {
    if (!key.empty() && !value.empty()) Preferences::SetString(key, value);
}
std::string SecureStorage::GetValue(const std::string& key) const {
    return Preferences::GetString(key);
}
void SecureStorage::DeleteValue(const std::string& key) {
    Preferences::Delete(key);
}
