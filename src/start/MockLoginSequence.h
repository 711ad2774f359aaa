// Logs in offline: starts the offline game service, takes the player's record from the device, or a new player's from
// the build, and opens the main screen.
#pragma once

#include "start/LoginSequence.h"

class MockLoginSequence final : public LoginSequence {
    UI_COMPONENT(MockLoginSequence, LoginSequence)
public:
    static constexpr const char* PlayerId = "Mock";
    static inline bool startsReady = false;  // who plays for the first time has come some way: land 8, all open
    static MockLoginSequence& GetInstance(GlobalContext& context) { return InstanceOf<MockLoginSequence>(context); }

    void Login(const LoginWay& way) override;
    void ReloadPlayer() override;

private:
    Routine LoginOnceLoaded();
    void ShowMainDialog() override;
};
