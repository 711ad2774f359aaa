// Ties the game account to an account of the social network, so that the game can be played on every device.
//
//     if (!FacebookService::IsFacebookLinked(*player.coreInfo)) facebookService->OpenFacebookLoginDialog({});
//
// Each wait has an end, and the player reads how it went.
#pragma once

#include <string>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/core/Routine.h"
#include "schema/login_requests.h"
#include "schema/player.h"
#include "schema/request_types.h"
#include "services/OutsideServices.h"

class GlobalContext;

class FacebookService : public Tracked {
public:
    explicit FacebookService(GlobalContext& context) : globalContext(context) {}

    static bool IsFacebookLinked(const PlayerCoreTO& playerCore) { return !playerCore.linkedFacebookId.empty(); }

    // What connecting brings; null: nothing. It is paid once: connecting another device brings nothing more.
    static const CurrencyAmount* LoginReward(const GameConfig& config);
    static const CurrencyAmount* LoginReward(const GlobalContext& context);
    static const CurrencyAmount* FirstLoginReward(const GlobalContext& context);  // before anybody has logged in

    // Whether the game may invite the player to connect. Offline there is no account to keep.
    bool MayInvite() const;
    // The invitation to connect. With the question, whoever closes it is asked whether they really mean to.
    void OpenFacebookLoginDialog(Action onLoginSuccess, bool showConfirmationPopupOnClose = false,
                                 Action onCloseWithoutLogin = {});

    // Posts for friends in the network. Who has not connected is invited to do so first.
    void Share(const std::string& title) { Post(title, {}); }
    void ShareLink(const std::string& link) { Post({}, link); }
    // The player chooses friends there; the server hears whom. Who has not connected does so first.
    void SendInvite(const std::string& message);

    Routine Login();  // at the social network only
    ServiceResult LoginResult() const { return loginResult; }
    // Logs in there when need be, and ties the accounts together. The action runs once that is done and its reward is
    // shown. When the other account has a game of its own, the player is asked which one to keep. Run it on `rootUI`:
    // it is for the player who began it.
    Routine LinkWithFacebookAndWaitForFriends(
        Action onSuccess, AttachConflictResolveMethod method = AttachConflictResolveMethod::DoNothing);

    Event<> onConnected;  // wherever the player did it: all screens that offer it stop doing so

    // Name and picture there, for those who have not chosen any here, and which friends play.
    void StoreFacebookData();
    bool IsWaitingForUpdate() const;  // for a few seconds at most

private:
    Routine AttachAccountAndGetFriends(Action onSuccess, AttachConflictResolveMethod method);
    void OnRefused(const RespAttachFacebookLogin* answer, Action onSuccess, AttachConflictResolveMethod method);
    Routine UpdateFacebookData();
    std::vector<std::string> TakePlayersData(const std::string& json);  // gives the friends' ids there
    void Post(const std::string& text, const std::string& link);
    void OnInvited(const SentInvites& answer);
    SocialNetwork& Network() const;

    GlobalContext& globalContext;
    ServiceResult loginResult = ServiceResult::Success;
    RoutineHandle updating;
    double updateStart = 0;  // seconds
};
