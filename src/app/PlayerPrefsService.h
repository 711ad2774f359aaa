#pragma once

namespace PlayerPrefsService {
enum class PlayerPrefsKey { FirstOpen };  // stored by their names
bool HasKey(PlayerPrefsKey key);
bool IsFirstTimeOpen();  // on this device
void SetFirstTimeOpenDone();
}  // namespace PlayerPrefsService
