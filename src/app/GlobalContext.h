// The service context: one component that lives as long as the program, makes every long-lived service in a fixed order
// and holds the player's record. Whoever needs services gets the context through InitDependencies and reads them here
// each time: after a new login some of them are others. A service has its class and its place in src/start/Services.cpp
// from the first day, also before it can do anything.
#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <string>

#include "app/Service.h"
#include "engine/core/Callback.h"
#include "engine/core/Fresh.h"
#include "engine/scene/GuardedEvent.h"
#include "engine/scene/Object.h"
#include "schema/player.h"

class AdService;
class AnalyticsHelper;
class AttackRaidService;
class AudioClipPool;
class AuthTicketService;
class BundleTimerService;
class CardCache;
class ChatCache;
class CoroutineRepository;
class DailyRewardService;
class EnvironmentSpritesheetService;
class FacebookComponent;
class FacebookService;
class FlagService;
class FriendsService;
class GameConfigHandler;
class GameLogicHandler;
class GameReloader;
class GameRpcService;
class LeaderboardService;
class LocalisationRepository;
class LocalNotificationService;
class LocalPlayerDataStore;
class LoginDialogBase;
class MergeItemService;
class MiniGameService;
class MultiPageDialogQueue;
class MusicPlayer;
class NetworkHelper;
class NotificationRepository;
class ParticleCurrencyAnimator;
class PetService;
class PlayerCache;
class PlayerCurrencyService;
class PlayerProfileService;
class PlayerService;
class PrefabPool;
class PullingRepository;
class Purchaser;
class PushNotificationService;
class RootUI;
class SecureStorage;
class ServerTime;
class SpritesheetPool;
class TriggeredTutorialLauncher;
class UIService;
class VideoRewardsService;
struct EnvBuildConfig;
struct GameRpcServiceConfig;
struct OutsideServices;

struct LogReach {  // who else reports a line of the remote log, or reports it in place of players
    bool logOnlyOnDev = false, logBothDevAndProd = false;
};

class GlobalContext : public Component {
    UI_COMPONENT(GlobalContext, Component)
public:
    // In the order of their creation: each may rely on those above it.
    Service<OutsideServices> outsideServices;
    Service<EnvBuildConfig> buildConfig;
    Service<ServerTime> serverTime;
    Service<GameRpcServiceConfig> gameRpcServiceConfig;
    Service<NotificationRepository> notificationRepository;
    Service<PullingRepository> pullingRepository;
    Ref<CoroutineRepository> coroutineRepository;
    Service<AuthTicketService> ticketService;
    Ref<BundleTimerService> bundleTimerService;
    Service<GameConfigHandler> gameConfigHandler;
    Service<MultiPageDialogQueue> dialogQueue;
    Service<SpritesheetPool> spritesheetPool;
    Service<PrefabPool> prefabPool;
    Service<AudioClipPool> audioClipPool;
    Service<EnvironmentSpritesheetService> landSpritesheetService;
    Service<PetService> petService;
    Service<UIService> uiService;
    Service<FlagService> flagService;
    Service<SecureStorage> secureStorage;
    Service<PlayerService> playerService;
    Service<PlayerProfileService> playerProfileService;
    Service<PlayerCurrencyService> playerCurrencyService;
    Service<MergeItemService> mergeItemService;
    Service<LocalisationRepository> localisation;
    Service<GameLogicHandler> gameLogicHandler;
    Service<VideoRewardsService> videoRewardsService;
    Service<FacebookService> facebookService;
    Service<LeaderboardService> leaderboardService;
    Service<FriendsService> friendsService;
    Service<PlayerCache> playerCache;
    Service<DailyRewardService> dailyRewardService;
    Service<MiniGameService> miniGameService;
    Service<ChatCache> chatCache;
    Service<LocalPlayerDataStore> localPlayerDataStore;
    Service<TriggeredTutorialLauncher> triggeredTutorialLauncher;
    Ref<LocalNotificationService> localNotificationService;
    Service<PushNotificationService> pushNotificationService;
    Service<CardCache> cardCache;
    Ref<FacebookComponent> facebookComponent;

    // After login
    Service<AdService> adService;
    Service<AnalyticsHelper> analyticsHelper;
    Ref<NetworkHelper> networkHelper;
    Service<AttackRaidService> attackRaidService;

    // Bound by the start-up and the login
    Ref<RootUI> rootUI;
    Ref<MusicPlayer> musicPlayer;
    Ref<ParticleCurrencyAnimator> particleCurrencyAnimator;
    Service<GameReloader> gameReloader;
    Ref<GameRpcService> gameRpcService;

    Shared<PlayerTO> player;  // empty until the login has it; later logins replace it
    // By a login as a whole, by a copy that comes with one of the server's answers in parts. Who keeps something of the
    // record joins, and begins anew.
    GuardedEvent<bool /*isBoardNew*/> onRecordReplaced{"onRecordReplaced"};
    int64_t auditSeq = 1;         // number of the next audit
    int64_t syncFinishTime = 0;   // server milliseconds; 0: no login has finished yet
    std::string inviterPlayerId;  // whose invitation opened the game, or empty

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
    void UnbindGameRpcService(const GameRpcService& gone);  // one that has taken its place stays
    void ShutdownGame();                                    // without a game service from here on

    // The program's own context, start/Services.h, has these: they know every feature. The first action runs once the
    // pictures are here that the player's lands and cards need.
    virtual void StartMockGameNet() = 0;  // the offline service
    virtual void SetPlayerAndInitComponents(Shared<PlayerTO> record, Action onComplete) = 0;
    virtual void CacheAssets(Ref<LoginDialogBase> loginDialog, Action onCompleted) = 0;  // those every screen needs
    virtual Purchaser& purchaser() = 0;  // the shop's connection to the store, made when somebody first asks for it

    Routine WaitForLocalPlayerToBeSet(Action onSuccess);  // for those who may come before the login

    // The player's choice, or else that of the device when the game has its texts. It is stored from then on.
    Language GetUserLanguage() const;

    // Merges that the player has made: the server's count at the login and this device's since then.
    int64_t getLocalMergeAmount() const;
    void incLocalMergeAmount();

    // From any thread, for the callbacks of other companies' services: one of them runs in a frame, in their order.
    void AddNewMainThreadAction(std::function<void()> action);

    // Tells the makers what goes wrong on players' devices: a short word for the kind, and what happened. Debug builds
    // send only what is worth it for them too, and that only when the configuration asks for it. No secrets.
    void LogOnLoggly(const std::string& logType, const std::string& logString, LogReach reach = {}) const;
    void LogOnLogglyProdAndDev(const std::string& logType, const std::string& logString) const;

    static constexpr const char *envNameDev = "dev", *envNameStage = "stage", *envNameProd = "prod";

    bool IsProduction() const;  // three kinds of build: production, stage and debug
    bool IsStage() const;
    bool IsNonDebug() const;
    bool IsDebug() const;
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

    int64_t MergesAtLogin() const;
    void SendData(const std::string& logType, const std::string& logString) const;

    struct ActionQueue {
        std::mutex lock;
        std::deque<std::function<void()>> actions;
    };

    Ref<Object> gameNet;
    Fresh<ActionQueue> mainThreadActionQueue;
};
