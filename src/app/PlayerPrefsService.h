#pragma once

#include "engine/device/Preferences.h"

namespace PlayerPrefsService {
inline constexpr const char* FirstOpen = "FirstOpen";
inline bool IsFirstTimeOpen() {  // on this device
    return !Preferences::Has(FirstOpen);
}
inline void SetFirstTimeOpenDone() {
    Preferences::SetInt(FirstOpen, 1);
}
}  // namespace PlayerPrefsService
