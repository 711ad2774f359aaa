// Holds the player's record and all services of the game. There is one, as long as the program runs; screens have it as
// `globalContext` (ui/ContextUser.h):
//
//     const int64_t now = globalContext->serverTime->NowMs();
//     const PlayerCoreTO& core = *globalContext->Player().coreInfo;
//
// Keep the context, not a service: a new login replaces some of them. src/start/Services.cpp creates them.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "app/CoroutineRepository.h"  // whoever has the context can start a routine
#include "app/Service.h"
#include "engine/core/Callback.h"
#include "engine/scene/GuardedEvent.h"
#include "engine/scene/Object.h"
#include "schema/forward/config.h"
#include "schema/player.h"

class Purchaser;

struct LogReach {  // which builds send a line of the remote log; by default those that players have
    bool logOnlyOnDev = false, logBothDevAndProd = false;
};

class GlobalContext : public Component {
    UI_COMPONENT(GlobalContext, Component)
public:
    GlobalContext();

    // In the order of their creation: each may rely on those above it.
    Service<struct OutsideServices> outsideServices;
    Service<struct EnvBuildConfig> buildConfig;
    Service<class ServerTime> serverTime;
    Service<struct GameRpcServiceConfig> gameRpcServiceConfig;
    Service<class NotificationRepository> notificationRepository;
    Service<class PullingRepository> pullingRepository;
    Ref<CoroutineRepository> coroutineRepository;
    Service<class AuthTicketService> ticketService;
    Ref<class BundleTimerService> bundleTimerService;
    Service<class GameConfigHandler> gameConfigHandler;
    Service<class MultiPageDialogQueue> dialogQueue;
    Service<class SpritesheetPool> spritesheetPool;
    Service<class PrefabPool> prefabPool;
    Service<class AudioClipPool> audioClipPool;
    Service<class EnvironmentSpritesheetService> landSpritesheetService;
    Service<class PetService> petService;
    Service<class UIService> uiService;
    Service<class FlagService> flagService;
    Service<class SecureStorage> secureStorage;
    Service<class PlayerService> playerService;
    Service<class PlayerProfileService> playerProfileService;
    Service<class PlayerCurrencyService> playerCurrencyService;
    Service<class MergeItemService> mergeItemService;
    class MoveBatch* moveBatch = nullptr;  // what the layers below the merge board see of it
    Service<class LocalisationRepository> localisation;
    Service<class GameLogicHandler> gameLogicHandler;
    Service<class VideoRewardsService> videoRewardsService;
    Service<class FacebookService> facebookService;
    Service<class LeaderboardService> leaderboardService;
    Service<class FriendsService> friendsService;
    Service<class PlayerCache> playerCache;
    Service<class DailyRewardService> dailyRewardService;
    Service<class MiniGameService> miniGameService;
    Service<class EventKeeper> eventKeeper;
    Service<class ChatCache> chatCache;
    Service<class LocalPlayerDataStore> localPlayerDataStore;
    Service<class TriggeredTutorialLauncher> triggeredTutorialLauncher;
    Ref<class LocalNotificationService> localNotificationService;
    Service<class PushNotificationService> pushNotificationService;
    Service<class CardCache> cardCache;
    Ref<class FacebookComponent> facebookComponent;

    // After login
    Service<class AdService> adService;
    Service<class AnalyticsHelper> analyticsHelper;
    Ref<class NetworkHelper> networkHelper;
    Service<class AttackRaidService> attackRaidService;

    // Bound by the start-up and the login
    Ref<class RootUI> rootUI;
    Ref<class MusicPlayer> musicPlayer;
    Ref<class ParticleCurrencyAnimator> particleCurrencyAnimator;
    Service<class GameReloader> gameReloader;
    Ref<class GameRpcService> gameRpcService;

    Shared<PlayerTO> player;                            // empty until the login has it; later logins replace it
    const PlayerTO& Player() const { return *player; }  // to look at: what it lacks reads as its defaults there
    int32_t LandNumber() const;                         // that the player has reached
    // Raised when the record was replaced: as a whole by a login, in parts by a copy that comes with an answer. Whoever
    // keeps something of the record listens, and takes it anew.
    GuardedEvent<bool /*isBoardNew*/> onRecordReplaced{"onRecordReplaced"};
    int64_t auditSeq = 1;         // number of the next audit
    int64_t syncFinishTime = 0;   // server milliseconds; 0: no login has finished yet
    std::string inviterPlayerId;  // whose invitation opened the game, or empty
    Service<struct AskedRequests> askedRequests;

    const GameConfig& Config() const;  // the current document; it may be another one tomorrow

    void BindRootUI(Ref<RootUI> ui) { rootUI = ui; }
    void BindMusicPlayer(Ref<MusicPlayer> scenePlayer);
    void BindCurrencyParticleAnimator(Ref<ParticleCurrencyAnimator> animator) { particleCurrencyAnimator = animator; }

    // Puts a new game service on the object "GameNet", in place of the old one and whatever it still owed.
    template <class S>
    S& StartGameService() {
        S* service = NewGameNet().template Add<S>();
        StartWith(service);
        return *service;
    }
    void BindGameRpcService(Ref<GameRpcService> service) { gameRpcService = service; }
    void UnbindGameRpcService(const GameRpcService& gone);  // a newer one stays bound
    void ShutdownGame();                                    // without a game service from here on

    // Implemented in start/Services.h, which knows every feature. The first action runs once the pictures are here that
    // the player's lands and cards need.
    virtual void StartMockGameNet() = 0;  // the offline service
    virtual void SetPlayerAndInitComponents(Shared<PlayerTO> record, Action onComplete) = 0;
    virtual void CacheAssets(Ref<class LoginDialogBase> loginDialog,
                             Action onCompleted) = 0;  // those every screen needs
    virtual Purchaser& purchaser() = 0;  // the shop's connection to the store, made when somebody first asks for it

    Routine WaitForLocalPlayerToBeSet(Action onSuccess);  // for those who may come before the login

    // The player's choice, or else that of the device when the game has its texts. It is stored from then on.
    Language GetUserLanguage() const;

    // Merges that the player has made: the server's count at the login and this device's since then.
    int64_t getLocalMergeAmount() const;
    void incLocalMergeAmount() { localMergeAmount = getLocalMergeAmount() + 1; }

    // From any thread, for the callbacks of other companies' services. Each frame runs one action, in their order.
    void AddNewMainThreadAction(std::function<void()> action);

    // Tells the makers what goes wrong on players' devices: a short word for the kind, and what happened. Debug builds
    // send only lines whose `reach` includes them; those for both only when the configuration asks for it. No secrets.
    void LogOnLoggly(const std::string& logType, const std::string& logString, LogReach reach = {}) const;
    void LogOnLogglyProdAndDev(const std::string& logType, const std::string& logString) const;

    static constexpr const char *envNameDev = "dev", *envNameStage = "stage", *envNameProd = "prod";

    bool IsProduction() const;  // three kinds of build: production, stage and debug
    bool IsStage() const;
    bool IsNonDebug() const { return IsProduction() || IsStage(); }
    bool IsDebug() const { return !IsNonDebug(); }
    bool IsEnableDebugLoginHostAndGuestInput() const;  // not when the server was named at the start
    bool IsEnableDebugConsole() const { return IsDebug(); }
    bool IsEnableAd() const { return IsNonDebug(); }
    bool IsEnableLoggly() const { return IsNonDebug(); }
    bool IsEnablePushNotification() const { return IsNonDebug(); }

protected:
    void OnFrame(float seconds) override;

    int64_t localMergeAmount = 0;

private:
    Object& NewGameNet();
    void StartWith(GameRpcService* service);

    void SendData(const std::string& logType, const std::string& logString) const;

    Ref<Object> gameNet;
    Service<struct ActionQueue> mainThreadActionQueue;
};
