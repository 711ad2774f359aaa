// For what others wait for, or what the player is owed: an action that runs exactly once. That is at its first call,
// or, when nobody is left who could make it, before the next frame. So a popup that is replaced or destroyed, an
// opening that fails and a routine that is stopped all keep the promise:
//
//     popup->AddCloseAction(Assured({this, [this] { CreditRewards(); }}));
#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Routine.h"

Action Assured(Action action);

// For a routine that waits:  Answer<bool> seen; Show(AssuredAnswer(seen)); co_await seen;
Action AssuredAnswer(const Answer<bool>& answer);

// An assured action that can be called off. A widget keeps one for the end of a movement. When it is switched off in
// the middle, it drops the promise, which runs the action:
//
//     void GUIFader::OnDisabled() { running.whenFaded = {}; }
class Promise {
public:
    Promise() = default;
    explicit Promise(Action action);
    Promise(const Promise& other) {
        if (!copyingElement) *this = other;
    }
    Promise(Promise&&) noexcept = default;
    Promise& operator=(const Promise&) = default;
    Promise& operator=(Promise&&) noexcept = default;

    void Keep() const;     // now, unless that has been done
    void CallOff() const;  // it never runs

private:
    struct Owed;
    std::shared_ptr<Owed> owed;
};
