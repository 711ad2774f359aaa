#include "start/NetLoginSequence.h"

#include "analytics/AnalyticsHelper.h"
#include "app/AssetBundles.h"
#include "app/EnvironmentSpritesheetService.h"
#include "app/ExitFiles.h"
#include "app/GameLogger.h"
#include "app/GameReloader.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/PlayerCache.h"
#include "app/Pools.h"
#include "app/SecureStorage.h"
#include "app/ServerTime.h"
#include "config/GameConfigHandler.h"
#include "engine/core/After.h"
#include "engine/resources/AssetBundle.h"
#include "engine/template/Fields.h"
#include "game/daily/DailyRewardService.h"
#include "game/lands/NextLandActions.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "net/AuditChange.h"
#include "net/AuthTicketService.h"
#include "net/BackendRpcService.h"
#include "net/Enact.h"
#include "net/Fetch.h"
#include "schema/config.h"
#include "schema/control.h"
#include "schema/friends.h"
#include "schema/land_progress.h"
#include "schema/lands.h"
#include "schema/login_requests.h"
#include "schema/player_audits.h"
#include "schema/social.h"
#include "schema/social_audits.h"
#include "schema/social_requests.h"
#include "services/OutsideServices.h"
#include "social/base/FacebookService.h"
#include "start/AssetBundleDownload.h"
#include "start/DeepLinks.h"
#include "start/LoginDialog.h"
#include "start/PlayerCountry.h"
#include "ui/ConfirmationPopup.h"
#include "ui/RootUI.h"

UI_TEMPLATE(NetLoginSequence)

namespace {

constexpr double kForever = std::numeric_limits<double>::infinity();  // the game service sees to lost answers
constexpr double kAppleSeconds = 180;

// The best players are known before somebody opens their lists.
Routine CacheFacebookLeaderboard(Ref<GlobalContext> context) {
    constexpr double kAnswerSeconds = 30;
    for (const LeaderboardType type : {LeaderboardType::Global, LeaderboardType::Country}) {
        const auto command = std::make_shared<GetLeaderboardCommand>();
        command->request.leaderboardType = type;
        command->request.amount = context->Config().root->leaderboardConfig->maxPlayersInSingleRequest;
        const Shared<RespGetLeaderboard> response = co_await Fetch(*context, command, kAnswerSeconds);
        if (!response) co_return;
        context->playerCache->CachePlayerData(std::as_const(response->leaderboard)->players);
        context->playerCache->UpdateProfileImages();
    }
}

}  // namespace

void NetLoginSequence::Login(const LoginWay& way) {
    firstLogin |= !globalContext->secureStorage->HasAccount();
    AnalyticsHelper::LogLoadingStart(*globalContext);
    if (running.Running()) return;
    running = StartRoutine(LoginTask(way));
}

// A ticket that the server no longer takes is dropped on the way: then the account is asked for again. A player whom
// the server sends to another one before there is a ticket has chosen an account already.
void NetLoginSequence::ReloadPlayer() {
    const bool isInterrupted = running.Running() && isLoggingIn && heardWay;
    running.Stop();
    if (globalContext->ticketService->Authorised()) {
        running = StartRoutine(ReloadPlayerTask());
        return;
    }
    if (isInterrupted) {
        running = StartRoutine(LoginTask(*heardWay));
        return;
    }
    if (auto* service = dynamic_cast<BackendRpcService*>(globalContext->gameRpcService.get())) service->Close();
    if (LoginDialog* dialog = Dialog()) dialog->ResetDialog();
}

void NetLoginSequence::ReloadPlayerAndFbLogin() {
    running.Stop();
    globalContext->ticketService->ticket.clear();
    LoginDialog::Reopen(*globalContext, LoginDialog::Purpose::Login).FacebookLogin();
}

Routine NetLoginSequence::LoginTask(LoginWay way) {
    isLoggingIn = true;
    heardWay.reset();
    co_await PrepareNetworkingTask();
    heardWay = way;
    if (way.tryFacebook) {
        co_await SendFacebookLoginCommand();
    } else if (way.tryApple) {
        co_await SendAppleLoginCommand();
    } else {
        co_await SendGuestLoginCommand(way.guestID);
    }
    if (isLoggingIn) co_await SyncPlayerAndShowUITask();
}

Routine NetLoginSequence::ReloadPlayerTask() {
    isLoggingIn = true;
    co_await PrepareNetworkingTask();
    co_await SyncPlayerAndShowUITask();
}

Routine NetLoginSequence::GiveUp(std::string textKey) {
    constexpr double kSeconds = 0.1;  // if the server wants a reload, the player hears of that instead
    isLoggingIn = false;
    co_await Wait{kSeconds};
    LoginDialog* dialog = Dialog();
    if (globalContext->gameReloader->IsAsking() || (dialog && dialog->IsLoadingContent())) co_return;
    if (!dialog) dialog = &LoginDialog::Reopen(*globalContext, LoginDialog::Purpose::Login);
    dialog->HandleCancelledLogin();
    if (textKey.empty()) co_return;
    const LocalisationRepository& texts = *globalContext->localisation;
    globalContext->rootUI->OpenLasting<ConfirmationPopup>(texts.GetTranslation(textKey),
                                                          texts.GetTranslation("Standard_OK"), Action());
}

LoginDialog* NetLoginSequence::Dialog() const {
    return globalContext->rootUI->GetDialog<LoginDialog>();
}

void NetLoginSequence::ShowProgress(float progress, const std::string& labelId) {
    LoginDialog* dialog = Dialog();
    if (!dialog) return;
    dialog->UpdateLoadingProgress(progress);
    if (!labelId.empty()) dialog->UpdateLoadingLabel(labelId);
}

// ---- The connection

Routine NetLoginSequence::PrepareNetworkingTask() {
    backendRpc = dynamic_cast<BackendRpcService*>(globalContext->gameRpcService.get());  // it may be the offline one
    if (!backendRpc) backendRpc = &globalContext->StartGameService<BackendRpcService>();
    Answer<bool> isConnected;
    backendRpc->StartService(Unowned([isConnected] { isConnected(true); }));
    co_await isConnected;
    ShowProgress(.25f, "Connecting");
}

// ---- From an account to a ticket

Routine NetLoginSequence::SendGuestLoginCommand(std::string guestId) {
    const bool isChosen = globalContext->IsEnableDebugLoginHostAndGuestInput() && !guestId.empty();
    if (!isChosen) guestId = globalContext->secureStorage->GetGuestUserId();
    const auto command = std::make_shared<LoginCommand>();
    const bool isBlank = guestId.find_first_not_of(" \t\r\n") == guestId.npos;
    if (!isBlank) command->request.guestUUID = guestId;
    co_await SendLoginCommand(command, "Guest");
    if (!isLoggingIn || isBlank) co_return;  // a new game does not replace the accounts that are known
    // Forgets accounts with another game, so that a player who chooses the guest's game also comes back to it.
    for (const char* other : {SecureStorage::FacebookKeychainId, SecureStorage::AppleKeychainId}) {
        globalContext->secureStorage->DeleteValue(other);
    }
}

Routine NetLoginSequence::SendFacebookLoginCommand() {
    SocialNetwork& network = *globalContext->outsideServices->socialNetwork;
    if (!network.Account()) co_await globalContext->facebookService->Login();
    const std::optional<SocialAccount> account = network.Account();
    if (!account) {
        const bool isPlayersChoice = globalContext->facebookService->LoginResult() == ServiceResult::Cancelled;
        const std::string reason = isPlayersChoice ? "" : "Facebook_FailedToLink";
        co_await GiveUp(reason);
        co_return;
    }
    const auto command = std::make_shared<LoginCommand>();
    command->request.facebookId = account->userId;
    command->request.facebookToken = account->token;
    SecureStorage& accounts = *globalContext->secureStorage;
    if (account->userId != accounts.GetFacebookId()) NoteIdentity("Facebook", account->userId);
    co_await SendLoginCommand(command, "Facebook");
    if (isLoggingIn) {
        accounts.SetFacebookId(account->userId);
    } else {  // what the server has refused it would refuse again
        network.LogOut();
    }
}

Routine NetLoginSequence::SendAppleLoginCommand() {
    AppleSignIn& apple = *globalContext->outsideServices->appleSignIn;
    std::string appleId = globalContext->secureStorage->GetAppleId();
    AppleCredentialState state = AppleCredentialState::NotFound;
    if (!appleId.empty()) {
        Answer<AppleCredentialState> answer;
        apple.GetCredentialState(appleId, answer);
        StartRoutine(After(Wait{kAppleSeconds}, answer, state));
        state = co_await answer;
    }
    if (state != AppleCredentialState::Authorized) {
        Answer<std::string> userId;
        apple.LogIn(userId);
        StartRoutine(After(Wait{kAppleSeconds}, userId, std::string()));
        appleId = co_await userId;
    }
    if (appleId.empty()) {
        co_await GiveUp("");
        co_return;
    }
    const auto command = std::make_shared<LoginCommand>();
    command->request.appleId = appleId;
    if (appleId != globalContext->secureStorage->GetAppleId()) {
        globalContext->secureStorage->SetAppleId(appleId);
        NoteIdentity("Apple", appleId);
    }
    co_await SendLoginCommand(command, "Apple");
}

void NetLoginSequence::NoteIdentity(const std::string& socialType, const std::string& id) {
    firstTimeLogin = true;
    if (!loginSocial.empty()) return;
    loginSocial = socialType;
    loginId = id;
}

Routine NetLoginSequence::SendLoginCommand(std::shared_ptr<LoginCommand> command, std::string socialType) {
    SecureStorage& accounts = *globalContext->secureStorage;
    const std::string storedGuest = accounts.GetGuestUserId();
    if (socialType != "Guest" && !storedGuest.empty()) command->request.guestUUID = storedGuest;
    backendRpc->ExecuteCmd(command);
    const Shared<RespLogin> response = co_await command->Reply(kForever);
    if (!response || response->ticket.empty()) {
        co_await GiveUp("Disconnected_Message");
        co_return;
    }
    globalContext->ticketService->ticket = response->ticket;
    if (std::exchange(firstLogin, false)) PromiseStory(response->playerId.str());
    const std::string guest = response->guestUUID.str();
    if (!guest.empty() && guest != storedGuest) {
        constexpr size_t kShown = 6;  // whoever has the whole id can log in with it
        accounts.SetGuestUserId(guest);
        if (socialType == "Guest") NoteIdentity(socialType, guest.substr(0, kShown));
    }
    if (firstTimeLogin) {
        AnalyticsHelper::LogSignUpEvent(*globalContext, loginId, loginSocial, response->playerId.str());
    }
    ShowProgress(.5f);
}

// ---- From a ticket to the player's record

Routine NetLoginSequence::SyncPlayer() {
    const GameConfig& config = globalContext->Config();
    const auto command = std::make_shared<SyncCommand>();
    if (const auto* wait = config.root->requestWaitTimes.Find("Sync")) command->waitTime = wait->waitTimeSecs;
    const bool isTracked = AnalyticsHelper::IsTaEventTrackingEnable(*globalContext);
    command->request.taDistinctId = isTracked ? globalContext->outsideServices->eventAnalytics->DistinctId() : "";
    syncResponse = {};
    backendRpc->ExecuteCmd(command);
    const Shared<RespSync> response = co_await command->Reply(kForever);
    while (globalContext->gameConfigHandler->isConfigVersionUpdating()) co_await Wait{0.1};
    if (response && IsWhole(response->player)) {
        syncResponse = response;
        globalContext->syncFinishTime = globalContext->serverTime->NowMs();
        ShowProgress(.75f);
        co_return;
    }
    const LoginDialog* dialog = Dialog();
    const bool hasOldConfig = dialog && dialog->IsLoadingContent();
    if (!hasOldConfig) globalContext->ticketService->ticket.clear();  // the ticket may be the reason
    globalContext->LogOnLoggly("NETLOGIN", response ? "Failed to login" : "Disconnect while sync player");
}

void NetLoginSequence::InstallPlayer(const Answer<bool>& isInstalled) {
    Shared<PlayerTO> player = syncResponse->player;
    if (!player->gameData->playerSettings) player->gameData->playerSettings = PlayerHelper::CreatePlayerSettingsTO();
    // The record of this answer does not have the gifts yet. Every later one does.
    PlayerCurrencyService().TopUpCurrency(*player->coreInfo, syncResponse->crmRewards);
    ExitFiles::RestoreLocalBundleInfos(*player);
    globalContext->SetPlayerAndInitComponents(player, Unowned([isInstalled] { isInstalled(true); }));
    backendRpc->SwitchOffSilentMode();
    globalContext->playerService->MarkDuplicateLogin(syncResponse->syncRespCode == SyncRespCode::DuplicateLogin);
    if (syncResponse->isNewDailyLogin) DailyRewardService::NoteGiven(*player);

    const Language language = globalContext->GetUserLanguage();
    if (player->coreInfo->language == language) return;
    const auto change = std::make_shared<SaveLanguageAuditChange>();
    change->audit.language = language;
    Enact(*globalContext, change);
}

Routine NetLoginSequence::SyncPlayerAndShowUITask() {
    co_await SyncPlayer();
    if (!syncResponse) {
        co_await GiveUp("Disconnected_Message");
        co_return;
    }
    const GameConfig& config = globalContext->Config();
    const int land = syncResponse->player->coreInfo->landProgress->landNumber;
    if (land >= AssetBundleConfigHelper::GetLevelThatDownloadBundles(config)) {
        AssetBundle::UnloadAll(true);
        co_await AssetBundleDownload::UpdateAssetBundles_Routine(globalContext);
    }
    Answer<bool> isInstalled;
    InstallPlayer(isInstalled);
    co_await isInstalled;
    ShowProgress(1);
    AcceptInvitation();
    LoadLandPictures(land);
    globalContext->coroutineRepository->StartRoutine(FindPlayerCountry(globalContext));
    globalContext->coroutineRepository->StartRoutine(CacheFacebookLeaderboard(globalContext));
    if (!links) links.Create(*globalContext);
    co_await links->FollowLaunchLink();

    EnterGame();
}

void NetLoginSequence::LoadLandPictures(int land) const {
    const GameConfig& config = globalContext->Config();
    globalContext->landSpritesheetService->LoadLandSpritesheets(land, config);
    const LandTemplate* here = config.GetLandById(land);
    if (here && globalContext->spritesheetPool->HasLoadedSheet(here->spritesheet.str())) return;
    const std::string missing = here ? "no spritesheet " + here->spritesheet.str() : "no such land";
    GameLogger::Error(GameLogger::GeneralError,
                      "Error when trying to load this players current land spritesheet! It may be missing from the "
                      "build or asset bundle. Num: " +
                          std::to_string(land) + ". Exception: " + missing + ".");
}

void NetLoginSequence::AcceptInvitation() {
    PlayerTO& player = *globalContext->player;
    if (FacebookService::IsFacebookLinked(*player.coreInfo)) {
        if (player.gameData->completedTutorialStage <= 0) {
            const auto change = std::make_shared<AcceptInviteAuditChange>();
            change->audit.facebookInvite = true;
            backendRpc->QueueAuditChange(change);
        }
        globalContext->facebookService->StoreFacebookData();
    } else if (!globalContext->inviterPlayerId.empty()) {
        const auto change = std::make_shared<AcceptInviteAuditChange>();
        change->audit.deviceId = globalContext->outsideServices->attribution->DeviceId();
        change->audit.inviterPlayerId = globalContext->inviterPlayerId;
        change->audit.linkInvite = true;
        backendRpc->QueueAuditChange(change);
    }
}

// ---- The main screen, and what waits there for the player

void NetLoginSequence::ShowMainDialog() {
    OpenMainDialog({{"coupon", [this] { links->ShowCouponRewards(); }}});
    isLoggingIn = false;
    const PlayerTO& player = *globalContext->player;
    if (FacebookService::IsFacebookLinked(*player.coreInfo) && !player.stats->fbClaimed) {
        NextLandActions::ClaimFacebookConnectionReward(*globalContext);
    }
}
