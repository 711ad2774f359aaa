// What the client remembers between starts, beside the player's record.
#pragma once

#include <cstdint>
#include <string>

#include "engine/scene/Component.h"

class FlagService {  // developer flags
public:
    enum class Flag { IsDebug, FastMockReset, SkipTutorial, SkipIntro, SkipAutomaticPopups };
    void SetFlag(Flag flag, int value);
    bool GetFlag(Flag flag) const;  // true when exactly 1 is stored
    bool GetFlag(Flag flag, bool defaultValue) const;
};

namespace PlayerPrefsService {
enum class PlayerPrefsKey { FirstOpen };  // stored by their names
bool HasKey(PlayerPrefsKey key);
bool IsFirstTimeOpen();  // on this device
void SetFirstTimeOpenDone();
}  // namespace PlayerPrefsService

class SecureStorage {  // account ids and language, in a file that only its owner may read
public:
    void SetKeyValue(const std::string& key, const std::string& value);  // an empty value leaves the old one
    std::string GetValue(const std::string& key) const;
    void DeleteValue(const std::string& key);

    std::string GetUserLanguage() const { return GetValue(Language); }
    std::string GetGuestUserId() const { return GetValue(GuestKeychainId); }
    std::string GetFacebookId() const { return GetValue(FacebookKeychainId); }
    std::string GetAppleId() const { return GetValue(AppleKeychainId); }
    void SetUserLanguage(const std::string& name) { SetKeyValue(Language, name); }
    void SetGuestUserId(const std::string& id) { SetKeyValue(GuestKeychainId, id); }
    void SetFacebookId(const std::string& id) { SetKeyValue(FacebookKeychainId, id); }
    void SetAppleId(const std::string& id) { SetKeyValue(AppleKeychainId, id); }

    static constexpr const char* GuestKeychainId = "@guestID";
    static constexpr const char* FacebookKeychainId = "@facebookID";
    static constexpr const char* AppleKeychainId = "@appleID";
    static constexpr const char* Language = "@userLanguage";
};

// Runs the routines of services that are no components, and those that outlive a screen.
class CoroutineRepository : public Component {
    UI_COMPONENT(CoroutineRepository, Component)
};
