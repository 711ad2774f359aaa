#include "app/SecureStorage.h"

#include "engine/device/Preferences.h"

void SecureStorage::SetKeyValue(const std::string& key, const std::string& value) {
    if (!key.empty() && !value.empty()) Preferences::SetString(key, value);
}
std::string SecureStorage::GetValue(const std::string& key) const {
    return Preferences::GetString(key);
}
void SecureStorage::DeleteValue(const std::string& key) {
    Preferences::Delete(key);
}
