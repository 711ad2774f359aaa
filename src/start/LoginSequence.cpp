#include "start/LoginSequence.h"

#include "analytics/AnalyticsHelper.h"
#include "analytics/LocalNotificationService.h"
#include "app/ExitFiles.h"
#include "app/FlagService.h"
#include "app/GlobalContext.h"
#include "app/MusicPlayer.h"
#include "app/PlayerCache.h"
#include "app/ServerTime.h"
#include "engine/core/After.h"
#include "engine/device/Log.h"
#include "engine/device/Preferences.h"
#include "engine/scene/Scene.h"
#include "engine/template/Fields.h"
#include "events/base/EventKeeper.h"
#include "game/board/CratesRemovedPopup.h"
#include "game/combat/AttackRaidService.h"
#include "game/daily/DailyRewardService.h"
#include "game/slot/SlotTutorialStage.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/friends.h"
#include "schema/login_requests.h"
#include "start/LoginDialog.h"
#include "start/LoginGifts.h"
#include "start/MockLoginSequence.h"
#include "start/NetLoginSequence.h"
#include "tutorial/IntroDialog.h"
#include "tutorial/MainTutorialLauncher.h"
#include "tutorial/TriggeredTutorialLauncher.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/EventLists.h"
#include "ui/main/Greetings.h"

UI_TEMPLATE(LoginSequence)

Object& LoginSequence::ObjectOf(GlobalContext& context) {
    return *context.object;
}

LoginSequence& LoginSequence::OfPlayer(GlobalContext& context) {
    const bool isOffline = context.player && context.player->playerId == MockLoginSequence::PlayerId;
    if (isOffline) return MockLoginSequence::GetInstance(context);
    return NetLoginSequence::GetInstance(context);
}

bool LoginSequence::IsWhole(const Shared<PlayerTO>& player) {
    return player && player->coreInfo && player->coreInfo->landProgress && player->gameData && player->social;
}

void LoginSequence::Run(const std::vector<Step>& steps) {
    for (const auto& [name, step] : steps) RunGuarded(name, this, step);
}

// The device remembers who has yet to hear the story, so that a player who leaves before its end hears it from the
// beginning the next time. On other devices it is not told: it would look as if the player's game were gone.
static constexpr const char* kListener = "StoryListener";
void LoginSequence::PromiseStory(const std::string& playerId) {
    Preferences::SetString(kListener, playerId);
}
void LoginSequence::EnterGame() {
    // Before the story, so that players who leave in the middle of it are reminded, too.
    Run({{"reminders", [this] { globalContext->localNotificationService->ProcessNotifications(); }}});
    const std::string playerId = globalContext->player->playerId.str();
    const bool skipsIntro = globalContext->flagService->GetFlag(FlagService::Flag::SkipIntro);
    const bool isNewcomer = globalContext->player->gameData->completedTutorialStage <= 0;
    const bool isUntold = isNewcomer && Preferences::GetString(kListener, "nobody") == playerId;
    Log::Write(Log::Info, std::string("firstLogin: ") + (isUntold ? "True" : "False"));
    const Action told(this, [this] {
        Preferences::Delete(kListener);
        ShowMainDialog();
    });
    if (!isUntold || skipsIntro) return told();
    const bool isShort = !globalContext->Config().root->showLongIntro;
    IntroDialog::Show(*globalContext, isShort, told);
    CloseLoginDialog();
}

void LoginSequence::OpenMainDialog(const std::vector<Step>& gifts) {
    if (MainDialog* main = globalContext->rootUI->ShowMainDialog()) main->object->MoveToBack();
    globalContext->analyticsHelper->LogSyncSuccessEvent();
    globalContext->analyticsHelper->LogShowMainDialog();
    Run({{"music", [this] { globalContext->musicPlayer->PlayGameMusic(); }},
         {"other players", [this] { RememberOthers(); }},
         {"removed crates",
          [this] { CratesRemovedPopup::AddToQueue(*globalContext, syncResponse->crateCleanResult); }}});
    Run(gifts);
    Run({{"daily reward",
          [this] {
              globalContext->dailyRewardService->OnLogin(*globalContext, syncResponse->isNewDailyLogin,
                                                         syncResponse->isInitialLoginReward);
          }},
         {"compensation", [this] { LoginGifts::QueueCompensation(*globalContext, syncResponse->crmRewards); }},
         {"offline rewards", [this] { LoginGifts::QueueOfflineRewards(*globalContext, syncResponse->offlineRewards); }},
         {"greeting", [this] { GreetPlayer(); }},
         {"the game that was left", [this] { ResumeGame(); }}});
    CloseLoginDialog();
}

void LoginSequence::GreetPlayer() {
    MainDialog* main = globalContext->rootUI->GetMainDialog();
    if (!main) return;
    Run({{"greetings", [this] { Greetings::GreetPlayer(*globalContext); }},
         {"events", [this] { globalContext->eventKeeper->KeepUp(); }},
         {"their buttons", [&] { main->metaGameManager().Init(*globalContext); }},
         {"first lessons", [this] { MainTutorialLauncher::StartTutorialIfNeeded(*globalContext); }},
         {"lessons", [this] { globalContext->triggeredTutorialLauncher->GameOpened(); }}});
    // Waits a frame, until the saved record has what was given. A game that is killed after that greets with nothing
    // twice.
    StartRoutine(
        After(NextFrame{}, Action(this, [this] { ExitFiles::SaveExitTime(globalContext->serverTime->NowMs()); })));
}

void LoginSequence::ResumeGame() {
    const PlayerGameDataTO& gameData = *globalContext->player->gameData;
    const Action startQueue(this, [this] {  // unless the next login has ended the fight
        if (globalContext->rootUI->GetMainDialog()) globalContext->dialogQueue->SetQueueEnabled(true);
    });
    if (PlayerService::IsGameStateBase(gameData)) return startQueue();
    globalContext->attackRaidService->Resume(gameData.gameState, startQueue);
    globalContext->coroutineRepository->StartRoutine(SlotTutorialStage::ExplainAnew(globalContext.get()));
}

// Puts the people whom the player will meet first into the player cache.
void LoginSequence::RememberOthers() const {
    PlayerCache& cache = *globalContext->playerCache;
    const PlayerSocialDataTO& social = *globalContext->player->social;
    cache.CachePlayerData(social.revengePlayers);
    if (social.targetPlayer && social.targetPlayer->playerInfo) cache.CachePlayerData(social.targetPlayer);
    cache.UpdateProfileImages();
}

void LoginSequence::CloseLoginDialog() {
    UIDialog* login = globalContext->rootUI->GetDialog(LoginDialogBase::DialogID);
    if (!login) return;
    AnalyticsHelper::LogLoadingComplete(*globalContext);
    login->Close();
}
