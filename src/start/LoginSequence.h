// The ways into the game: over the network (NetLoginSequence) and offline (MockLoginSequence). Each lives as long as
// the program, beside the service context. What both do once there is a player's record is here.
//
//     LoginSequence::OfPlayer(context).ReloadPlayer();
#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/Object.h"
#include "schema/forward/login_requests.h"
#include "schema/player.h"

class GlobalContext;

struct LoginWay {
    bool tryFacebook = false, tryApple = false;  // neither: as a guest
    std::string guestID{};                       // a certain guest; only a developer may say so
};

class LoginSequence : public Component {
    UI_COMPONENT(LoginSequence, Component)
public:
    static LoginSequence& OfPlayer(GlobalContext& context);  // the way in which the player came

    virtual void Login(const LoginWay& way) = 0;
    virtual void ReloadPlayer() = 0;  // back into the game, for one who was in it
    void CloseLoginDialog();
    static bool IsWhole(const Shared<PlayerTO>& player);  // has what every screen takes for granted

protected:
    // The steps that follow once there is a record. One that throws is told in the log and left out: the player gets
    // into the game, whatever else is wrong.
    using Step = std::pair<const char*, std::function<void()>>;
    void Run(const std::vector<Step>& steps);

    template <class T>
    static T& InstanceOf(GlobalContext& context) {
        T* sequence = ObjectOf(context).template Get<T>();
        if (!sequence) sequence = ObjectOf(context).template Add<T>();
        sequence->globalContext = &context;
        return *sequence;
    }
    static void PromiseStory(const std::string& playerId);  // for the first login of a new player
    void EnterGame();                                       // tells the promised story first
    virtual void ShowMainDialog() = 0;
    void OpenMainDialog(const std::vector<Step>& gifts);  // what only this kind of login brings, beside the usual gifts

    Ref<GlobalContext> globalContext;
    Shared<RespSync> syncResponse;  // what this login brings

private:
    void GreetPlayer();  // after the gifts of the login
    void ResumeGame();   // a fight that was left, or else what has queued up
    void RememberOthers() const;
    static Object& ObjectOf(GlobalContext& context);
};
