// Account ids and language, in a file that only its owner may read.
#pragma once

#include "engine/device/Preferences.h"

class SecureStorage {
public:
    void SetKeyValue(const std::string& key, const std::string& value) {  // an empty value leaves the old one
        if (!key.empty() && !value.empty()) Preferences::SetString(key, value);
    }
    std::string GetValue(const std::string& key) const { return Preferences::GetString(key); }
    void DeleteValue(const std::string& key) { Preferences::Delete(key); }

    std::string GetUserLanguage() const { return GetValue(Language); }
    std::string GetGuestUserId() const { return GetValue(GuestKeychainId); }
    std::string GetFacebookId() const { return GetValue(FacebookKeychainId); }
    std::string GetAppleId() const { return GetValue(AppleKeychainId); }
    bool HasAccount() const { return !GetGuestUserId().empty() || !GetFacebookId().empty() || !GetAppleId().empty(); }
    void SetUserLanguage(const std::string& name) { SetKeyValue(Language, name); }
    void SetGuestUserId(const std::string& id) { SetKeyValue(GuestKeychainId, id); }
    void SetFacebookId(const std::string& id) { SetKeyValue(FacebookKeychainId, id); }
    void SetAppleId(const std::string& id) { SetKeyValue(AppleKeychainId, id); }

    static constexpr const char* GuestKeychainId = "@guestID";
    static constexpr const char* FacebookKeychainId = "@facebookID";
    static constexpr const char* AppleKeychainId = "@appleID";
    static constexpr const char* Language = "@userLanguage";
};
