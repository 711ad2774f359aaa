#include "start/Services.h"

#include "analytics/AnalyticsHelper.h"
#include "analytics/LocalNotificationService.h"
#include "app/AudioService.h"
#include "app/EnvBuildConfig.h"
#include "app/EnvironmentSpritesheetService.h"
#include "app/ExitFiles.h"
#include "app/FlagService.h"
#include "app/GameLogger.h"
#include "app/GameRpcService.h"
#include "app/LocalPlayerDataStore.h"
#include "app/LocalisationRepository.h"
#include "app/MusicPlayer.h"
#include "app/PlayerCache.h"
#include "app/Pools.h"
#include "app/SecureStorage.h"
#include "app/ServerTime.h"
#include "config/GameConfigHandler.h"
#include "engine/core/Assured.h"
#include "engine/device/DeviceFiles.h"
#include "engine/device/Log.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Aim.h"
#include "events/base/EventKeeper.h"
#include "game/board/items/MergeItemService.h"
#include "game/board/mysterybox/MiniGameService.h"
#include "game/cards/CardCache.h"
#include "game/cards/ChestDialog.h"
#include "game/combat/AttackRaidService.h"
#include "game/daily/DailyRewardService.h"
#include "game/news/NewsPopup.h"
#include "game/pets/PetService.h"
#include "model/PlayerProfileService.h"
#include "model/PlayerService.h"
#include "net/AskServer.h"
#include "net/AuthTicketService.h"
#include "net/BackEndServiceCommand.h"
#include "net/NetworkHelper.h"
#include "net/NotificationRepository.h"
#include "net/PullingRepository.h"
#include "schema/chests.h"
#include "schema/lands.h"
#include "schema/login_requests.h"
#include "services/StandIns.h"
#include "shop/AdService.h"
#include "shop/PeaceShieldProducts.h"
#include "shop/Purchaser.h"
#include "shop/ShopHelper.h"
#include "shop/VideoRewardsService.h"
#include "shop/bundles/BundleTimerService.h"
#include "social/OtherPlayerProfilePopup.h"
#include "social/base/FacebookComponent.h"
#include "social/base/FacebookService.h"
#include "social/base/FriendsService.h"
#include "social/base/LeaderboardService.h"
#include "social/base/PromptNews.h"
#include "social/base/PushNotificationService.h"
#include "start/MockGameRpcService.h"
#include "start/MockPurchaser.h"
#include "tribes/base/ChatCache.h"
#include "tutorial/TriggeredTutorialLauncher.h"
#include "ui/DialogQueue.h"
#include "ui/LoginDialogBase.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/main/GameLogicHandler.h"
#include "ui/main/PeaceShieldStatusUI.h"
#include "ui/rewards/ShowRewards.h"

UI_TEMPLATE(Services)

// Gives features what they need of others that they do not know.
static void ConnectFeatures() {
    FriendsService::OpenProfilesBy(OtherPlayerProfilePopup::Show);
    OpenRewardedChestsBy(ChestDialog::ShowRewarded);
    PeaceShieldStatusUI::OfferBy(PeaceShieldPurchasePopup::Offer);
    PromptNewsBy(NewsPromptDialog::ShowInTurn);
}

// Each service may rely on those above it. A failure here stops the program: nothing works without them.
void Services::OnCreated() {
    ConnectFeatures();
    AudioService::Instance().SetPlayerSettings({});  // those of an earlier game
    onRecordReplaced.Add(
        {this, [this](bool) { AudioService::Instance().SetPlayerSettings(player->gameData->playerSettings); }});
    outsideServices.Create(MakeStandIns());
    buildConfig.Create(EnvBuildConfig::Load());
    Log::OnFailure().Add<&Services::TellFailure>(this);
    serverTime.Create();
    gameRpcServiceConfig.Create();
    askedRequests.Create();
    notificationRepository.Create();
    pullingRepository.Create();
    coroutineRepository = object->Add<CoroutineRepository>();
    ticketService.Create();
    bundleTimerService = object->Add<BundleTimerService>();
    const std::string configDirectory = DeviceFiles::Folder() + "/" + buildConfig->envName + "/";
    const GameConfigHandler::RemoteLog remoteLog(
        this, [this](const std::string& complaint) { LogOnLoggly("GAMECONFIG", complaint); });
    const GameConfigHandler::AskServer askServer =
        GameConfigHandler::AskServer::To<&Services::DownloadConfigFromServer>(this);
    gameConfigHandler.Create(configDirectory, askServer, remoteLog);
    gameConfigHandler->onLoadingStart.Add({this, [this] { AnalyticsHelper::LogConfigLoadingStart(*this); }});
    gameConfigHandler->onLoadingComplete.Add({this, [this] { AnalyticsHelper::LogConfigLoadingComplete(*this); }});
    dialogQueue.Create(*this);
    spritesheetPool.Create();
    prefabPool.Create();
    audioClipPool.Create();
    landSpritesheetService.Create(*spritesheetPool, *this);
    petService.Create(*this);
    uiService.Create(*spritesheetPool);
    Aim::SetPriced([context = Ref<GlobalContext>(this)](const Object& pressed) {
        return context && ShopHelper::ShowsPrice(*context, pressed);
    });
    flagService.Create();
    secureStorage.Create();
    playerService.Create();
    playerProfileService.Create();
    playerCurrencyService.Create();
    mergeItemService.Create(*this);
    localisation.Create(GetUserLanguage(), configDirectory);
    gameLogicHandler.Create(*this);
    videoRewardsService.Create(*this);
    facebookService.Create(*this);
    leaderboardService.Create(*this);
    friendsService.Create(*this);
    playerCache.Create();
    dailyRewardService.Create(*gameConfigHandler);
    miniGameService.Create(*this);
    eventKeeper.Create(*this);
    chatCache.Create(*this);
    localPlayerDataStore.Create();
    triggeredTutorialLauncher.Create(*this);
    localNotificationService = object->Add<LocalNotificationService>();
    localNotificationService->Init(*this);
    pushNotificationService.Create(*this);
    cardCache.Create();
    cardCache->Init(*this);
    facebookComponent = object->Add<FacebookComponent>();
    facebookComponent->InitDependencies(*this);
}

// Tells each failure once, and not too many: some come with every frame, and some with a number of their own.
void Services::TellFailure(std::string failure) {
    constexpr size_t kMostTold = 50;
    if (toldFailures.size() < kMostTold && toldFailures.insert(failure).second) LogOnLoggly("Failure", failure);
}

void Services::SetPlayerAndInitComponents(Shared<PlayerTO> record, Action onComplete) {
    const bool isOther = player && player->playerId != record->playerId;
    player = std::move(record);
    if (isOther) {
        *playerService = {};
        leaderboardService->ForgetBoards();
    }
    *playerCurrencyService = {};  // the screens that held something back are gone
    localPlayerDataStore->SetPlayer(player->playerId);
    const int32_t bet = localPlayerDataStore->localData->chosenBet;
    if (bet > 0) player->gameData->lastSpinAmount = bet;
    const int64_t nextSeq = player->coreInfo->auditSeq;
    auditSeq = gameRpcService ? gameRpcService->UpdateAuditsSeq(nextSeq) : nextSeq;
    localPlayerDataStore->FindUnseen(*player->coreInfo);
    GameLogger::Debug("initial auditSeq", auditSeq);
    playerService->SetPlayerLoginTime(serverTime->NowMs());
    if (musicPlayer) musicPlayer->Init(player);
    localMergeAmount = 0;  // the record's count has them
    mergeItemService->OnLogin();
    *askedRequests = {};  // answers to what was asked before the login come no more
    onRecordReplaced(true);
    attackRaidService.Create(*this);
    ChooseAdverts();
    adService.Create(*this);
    store.Reset();  // a purchase that got stuck comes again when it opens
    analyticsHelper.Create(*this);
    landSpritesheetService->CacheLandSpritesheetNumbers(Config());
    coroutineRepository->StartRoutine(CacheAssetsAfterInit_Routine(Assured(std::move(onComplete))));
    RunGuarded("friends", this, [this] { friendsService->OnLogin(); });
    RunGuarded("analytics", this, [this] { analyticsHelper->InitAnalytics(); });
    RunGuarded("tribe's chat", this, [this] { chatCache->OnLogin(); });
    RunGuarded("push notifications", this, [this] { pushNotificationService->Init(); });
    if (networkHelper || !AnalyticsHelper::IsTaEventTrackingEnable(*this)) return;
    networkHelper = object->Add<NetworkHelper>();
    networkHelper->Init(*this);
}

// Asks the game server for a newer document that could not be downloaded.
void Services::DownloadConfigFromServer(std::shared_ptr<GameConfigHolder> gameConfigHolder) {
    if (!gameRpcService) {
        gameConfigHolder->hasFailed = true;
        return;
    }
    const auto command = std::make_shared<GetLatestConfigCommand>();
    command->onResponse = Unowned([gameConfigHolder](const Shared<RespGetLatestConfig>& response) {
        gameConfigHolder->config = response->config;
        gameConfigHolder->hasFailed = !response->config;
    });
    command->onFailure = Unowned([gameConfigHolder] { gameConfigHolder->hasFailed = true; });
    gameRpcService->ExecuteCmd(command);
}

void Services::StartMockGameNet() {
    StartGameService<MockGameRpcService>();
}

// Offline nothing costs real money, and what a video would bring comes at once; a later login may be another way.
bool Services::IsOffline() const {
    return dynamic_cast<const MockGameRpcService*>(gameRpcService.get());
}
void Services::ChooseAdverts() {
    auto* adverts = dynamic_cast<StandInAdverts*>(&*outsideServices->adverts);
    if (!adverts || !MockGameRpcService::othersActByThemselves) return;
    adverts->answer = IsOffline() ? ServiceResult::Success : ServiceResult::Refused;
}
Purchaser& Services::purchaser() {
    const bool isOffline = IsOffline();
    const bool sellsOffline = dynamic_cast<MockPurchaser*>(store.get());
    if (store && isOffline == sellsOffline) return *store;
    return isOffline ? store.Create<MockPurchaser>(*this) : store.Create<Purchaser>(*this);
}

void Services::CacheAssets(Ref<LoginDialogBase> loginDialog, Action onCompleted) {
    StartRoutine(CacheAssets_Routine(loginDialog, std::move(onCompleted)));
}

// One sheet a frame, so that the login screen goes on moving. Pictures are read in the background in this order: those
// of the main screen come first, and before them those of the story for somebody who will see it.
Routine Services::CacheAssets_Routine(Ref<LoginDialogBase> loginDialog, Action onCompleted) {
    std::vector<const char*> sheets{"CommonUI",      "SlotMachine",         "SlotPage", "SceneHarbour",
                                    "PlayerProfile", "ChestsAndCardCommon", "Shop",     "Pets"};
    if (ExitFiles::ReadExitTime() == 0) sheets.insert(sheets.begin(), {"LandHarbour", "Intro"});
    const auto count = static_cast<float>(sheets.size());
    for (size_t done = 0; done < sheets.size(); ++done) {
        spritesheetPool->LoadSpritesheet(sheets[done]);
        if (loginDialog) loginDialog->UpdateLoadingProgress(static_cast<float>(done + 1) / count);
        co_await NextFrame{};
    }
    co_await NextFrame{};
    onCompleted();
    AnalyticsHelper::LogLoginPageLoaded(*this);
}

// Loads the sheets of the maps and of the card sets' icons. The cards themselves come when somebody opens an album: a
// dozen pages stay in memory, and each set has one.
Routine Services::CacheAssetsAfterInit_Routine(Action onCompleted) {
    std::set<std::string> sheets;
    for (const LandTemplate* land : Config().GetSortedLandTemplates()) sheets.insert(land->mapImageSpriteSheet.str());
    for (const std::string& sheet : sheets) {
        spritesheetPool->LoadSpritesheet(sheet);
        co_await NextFrame{};
    }
    for (const CardSetTemplate* set : Config().GetSortedCardSets()) {
        landSpritesheetService->LoadCardSetSpritesheet(set->iconSpritesheetName.str(), Config());
    }
    onCompleted();
}
