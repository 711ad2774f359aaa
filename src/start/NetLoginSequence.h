// Logs in to a game server: connects, exchanges an account for a ticket, fetches the player's record, brings the asset
// bundles up to date, installs the record and opens the main screen. One routine does it all; a new login or reload
// stops the one before, so that no old answer installs a record in the middle of the game.
//
// When it cannot go on, the login dialog has its buttons back. A lost connection is the game service's affair: the
// routine waits until that has brought it back, or until a reload takes its place.
#pragma once

#include <optional>

#include "app/Service.h"
#include "engine/core/Callback.h"
#include "net/Commands.h"
#include "start/LoginSequence.h"

class BackendRpcService;
class DeepLinks;
class LoginDialog;

class NetLoginSequence final : public LoginSequence {
    UI_COMPONENT(NetLoginSequence, LoginSequence)
public:
    static NetLoginSequence& GetInstance(GlobalContext& context) { return InstanceOf<NetLoginSequence>(context); }

    void Login(const LoginWay& way) override;  // nothing while one is under way
    void ReloadPlayer() override;              // with the ticket that is there, or in the way just chosen
    void ReloadPlayerAndFbLogin();             // with another account

private:
    Routine LoginTask(LoginWay way);
    Routine ReloadPlayerTask();

    Routine PrepareNetworkingTask();
    Routine SendGuestLoginCommand(std::string guestId);
    Routine SendFacebookLoginCommand();
    Routine SendAppleLoginCommand();
    Routine SendLoginCommand(std::shared_ptr<LoginCommand> command, std::string socialType);
    Routine SyncPlayer();
    Routine SyncPlayerAndShowUITask();
    Routine GiveUp(std::string textKey);  // the player reads why, when there is a text, and can choose again

    void NoteIdentity(const std::string& socialType, const std::string& id);
    void InstallPlayer(const Answer<bool>& isInstalled);
    void LoadLandPictures(int land) const;
    void AcceptInvitation();
    void ShowMainDialog() override;
    LoginDialog* Dialog() const;  // null when it is not open
    void ShowProgress(float progress, const std::string& labelId = {});

    Ref<BackendRpcService> backendRpc;
    Service<DeepLinks> links;  // from the first login on
    RoutineHandle running;
    std::optional<LoginWay> heardWay;  // in which the player logs in, once there is a server to hear of it
    bool isLoggingIn = false;          // false within the routine: it has given up
    bool firstLogin = false;           // a login began on a device without any account, and none has succeeded since
    bool firstTimeLogin = false;       // since the start of the program this device has got another account
    std::string loginSocial, loginId;  // the first account that this device has got since the start
};
