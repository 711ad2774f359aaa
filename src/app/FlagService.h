// Developer flags that the device keeps between starts.
#pragma once

#include "engine/device/Preferences.h"

class FlagService {
public:
    enum class Flag { IsDebug, FastMockReset, SkipTutorial, SkipIntro, SkipAutomaticPopups };
    void SetFlag(Flag flag, int value) { Preferences::SetInt(KeyOf(flag), value); }
    bool GetFlag(Flag flag) const { return Preferences::GetInt(KeyOf(flag)) == 1; }
    bool GetFlag(Flag flag, bool defaultValue) const {
        return Preferences::Has(KeyOf(flag)) ? GetFlag(flag) : defaultValue;
    }

private:
    static const char* KeyOf(Flag flag) {
        constexpr const char* names[] = {"IsDebug", "FastMockReset", "SkipTutorial", "SkipIntro",
                                         "SkipAutomaticPopups"};
        return names[static_cast<size_t>(flag)];
    }
};
