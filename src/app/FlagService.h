// Developer flags that the device keeps between starts.
#pragma once

class FlagService {
public:
    enum class Flag { IsDebug, FastMockReset, SkipTutorial, SkipIntro, SkipAutomaticPopups };
    void SetFlag(Flag flag, int value);
    bool GetFlag(Flag flag) const;  // true when exactly 1 is stored
    bool GetFlag(Flag flag, bool defaultValue) const;
};
