// What greets the player after a login: gifts, warnings, invitations. Each waits its turn in the popup queue, most of
// them until the merge board is shown.
#include "analytics/AnalyticsHelper.h"
#include "app/ExitFiles.h"
#include "app/LocalPlayerDataStore.h"
#include "app/LocalisationRepository.h"
#include "app/Pools.h"
#include "app/ServerTime.h"
#include "app/SmallStores.h"
#include "events/base/MetaGameButtonUpdater.h"
#include "events/base/MetaGameProgressDisplayManager.h"
#include "events/minigames/MiniGameService.h"
#include "events/minigames/MysteryBoxDialog.h"
#include "model/MetaGame.h"
#include "model/PlayerCache.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/friends.h"
#include "schema/land_progress.h"
#include "schema/social.h"
#include "shop/RewardRoutines.h"
#include "shop/bundles/BundlePopup.h"
#include "social/FacebookService.h"
#include "social/FriendsService.h"
#include "social/NewsPopup.h"
#include "start/MockLoginSequence.h"
#include "tutorial/CharacterMessageBubble.h"
#include "ui/Assured.h"
#include "ui/CompensationRewardsPopup.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/MetaGameManager.h"

namespace {

// Whoever waits goes on once all of it has been seen. The chests are in the record already, and leave it as they open.
void Give(GlobalContext& context, const CurrencyList& rewards, const std::vector<std::string>& chests,
          const std::string& channel, Action whenSeen) {
    context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, rewards);
    if (!rewards.empty()) context.analyticsHelper->LogGainCurrency(channel, rewards);
    for (const std::string& chest : chests) context.analyticsHelper->LogGainChest(channel, chest, 1);
    context.coroutineRepository->StartRoutine(ShopHelper::ShowRewards_Routine(
        context.rootUI, {.currencies = rewards, .gachaIds = chests}, std::move(whenSeen)));
}
std::vector<std::string> UnopenedChests(const GlobalContext& context) {
    return PlayerService::CollateUnclaimedChests(*context.player->gameData, context.Config());
}

// Between the exit and this login: fights, gifts, letters of others, or a friend of the social network who plays by
// now. What comes later has been told by then.
bool HasNewsOf(const GlobalContext& context, int64_t exitTime, int64_t loginTime) {
    const auto isNew = [=](int64_t time) { return time > exitTime && time <= loginTime; };
    if (exitTime == 0 || !PlayerService::HasCompletedInitialTutorial(*context.player, context.Config())) return false;
    const auto& news = std::as_const(*context.player->social).recentEvents;
    const auto& friends = context.playerCache->facebookFriendPlayerIDs;
    return std::any_of(news.begin(), news.end(), [&](const EventInfo& event) { return isNew(event.time); }) ||
           std::any_of(friends.begin(), friends.end(), [&](const std::string& id) {
               const auto& info = context.playerCache->GetPlayerDataByPlayerId(id)->playerLandInfo->playerInfo;
               return info && isNew(info->timeLinkedFacebook);
           });
}

// What happened while the game was closed.
void ReportFightsSinceLastExit(const GlobalContext& context) {
    const int64_t exitTime = ExitFiles::ReadExitTime();
    for (const EventInfo& event : std::as_const(*context.player->social).recentEvents) {
        const bool isAttack = event.eventType == EventType::Attack;
        if (exitTime == 0 || event.time <= exitTime || (!isAttack && event.eventType != EventType::Raid)) continue;
        CurrencyList lost;
        lost.Add(protobuf::Make<CurrencyAmount>(std::string_view(CurrencyId(CurrencyType::Standard)), event.amount));
        AnalyticsHelper::LogAttackedOrRaidedStatic(context, {.attackerId = event.playerInfo->playerId.str(),
                                                             .timeMs = event.time,
                                                             .isAttack = isAttack,
                                                             .lost = isAttack ? nullptr : &lost});
    }
}

// Offline there is no account to keep.
bool ShouldInviteToConnect(const PlayerTO& player) {
    return player.playerId != MockLoginSequence::PlayerId && player.coreInfo->landProgress->landNumber > 1 &&
           !FacebookService::IsFacebookLinked(*player.coreInfo);
}

}  // namespace

// ---- Gifts

void RootUI::AddCompensationRewardsToPopupQueue(const CurrencyList& rewards, const std::string& titleTextInput,
                                                const std::string& descTextInput) {
    if (rewards.empty() && UnopenedChests(*globalContext).empty()) return;
    const auto open = [this, rewards, titleTextInput, descTextInput](const Action& whenClosed) {
        if (rewards.empty() && UnopenedChests(*globalContext).empty()) return whenClosed();  // opened meanwhile
        auto* popup = Open<CompensationRewardsPopup>(rewards, titleTextInput, descTextInput);
        if (!popup) return;
        const auto give = [this, rewards, whenClosed] {
            Give(*globalContext, rewards, UnopenedChests(*globalContext), "Compensation", whenClosed);
        };
        popup->AddCloseAction(Assured({this, give}));
    };
    globalContext->dialogQueue->AddPopupToQueueForPage({this, open}, MainDialogPageType::Merge);
}

// Somebody has kept them, and says so above the cards.
void RootUI::AddOfflineRewardsToPopupQueue(const CurrencyList& rewards) {
    if (rewards.empty()) return;
    const auto open = [this, rewards](const Action& whenClosed) {
        const Object* prefab = globalContext->prefabPool->LoadPrefab("CharacterMessageBubble");
        const Ref bubble = Instantiate<CharacterMessageBubble>(*prefab, &DialogLayer());
        bubble->InitDependencies(*globalContext);
        bubble->ShowMessage(globalContext->localisation->GetTranslation("OfflineRewards_Desc"), "quest_builder", {},
                            {bubble.get(), [bubble] { bubble->object->Destroy(); }});
        bubble->SetManualCloseEnabled(false);
        Give(*globalContext, rewards, {}, "Offline", {this, [bubble, whenClosed] {
                                                          if (bubble) bubble->HideMessage();
                                                          whenClosed();
                                                      }});
    };
    globalContext->dialogQueue->AddPopupToQueueForPage({this, open}, MainDialogPageType::Merge);
}

// ---- At the start of the main screen

void MainDialog::AddInitialPopupsToQueue() {
    MultiPageDialogQueue& queue = *globalContext->dialogQueue;
    if (globalContext->playerService->duplicateLogin) {
        const auto warn = [this](const Action& whenClosed) {
            globalContext->rootUI->Say(
                globalContext->localisation->GetTranslation("Warning_AnotherActiveDeviceMessage"), whenClosed);
        };
        queue.AddPopupToQueue({this, warn});
    }
    ReportFightsSinceLastExit(*globalContext);
    globalContext->friendsService->CheckForUnreadSocialChatMessages();
    globalContext->friendsService->CheckLinkInviteProgress(*globalContext->player);
    const auto showNews = [this, exitTime = ExitFiles::ReadExitTime(),
                           now = globalContext->serverTime->NowMs()](const Action& whenClosed) {
        HasNewsOf(*globalContext, exitTime, now) ? ShowNews(whenClosed) : whenClosed();
    };
    queue.AddPopupToQueueForPage({this, showNews}, MainDialogPageType::Merge);
    if (globalContext->miniGameService->FindInProgressMiniGameTicket()) {
        const auto playOn = [this](const Action& whenClosed) { MysteryBoxDialog::Resume(*globalContext, whenClosed); };
        queue.AddPopupToQueueForPage({this, playOn}, MainDialogPageType::Merge);
    }
    if (PlayerService::HasCompletedInitialTutorial(*globalContext->player, globalContext->Config())) {
        BundlePopup::QueueStartOffers(*globalContext);
    }
    if (ShouldInviteToConnect(*globalContext->player)) {
        const auto invite = [this](const Action& whenClosed) {
            globalContext->facebookService->OpenFacebookLoginDialog(whenClosed, false, whenClosed);
        };
        queue.AddPopupToQueueForPage({this, invite}, MainDialogPageType::Merge);
    }
}

// ---- News

void MainDialog::ShowNews(Action onClosed) {
    if (auto* popup = globalContext->rootUI->Open<NewsPopup>(NewsPopup::Options{})) popup->AddCloseAction(onClosed);
}

void MainDialog::AddPromptNews(const EventInfo& event) {
    promptEventNews.push_back(event.Clone());
    CheckEventNewsQueue();
}
// An open popup is not to be covered.
static Routine CheckNewsOnceFree(Ref<MainDialog> main, Ref<RootUI> rootUI) {
    do {
        co_await Wait{0.5};
    } while (rootUI->IsPopupOpen());
    if (main) main->CheckEventNewsQueue();
}
void MainDialog::CheckEventNewsQueue() {
    RootUI& rootUI = *globalContext->rootUI;
    if (!promptEventNews.empty() && rootUI.IsPopupOpen()) {
        StartLastingRoutine(CheckNewsOnceFree(this, &rootUI));
        return;
    }
    const DialogQueue& queue = *globalContext->dialogQueue;
    const bool isBusy = queue.hasQueuedPopups() || queue.isShowingPopups() || rootUI.IsDialogOpen("NewsPromptDialog");
    if (promptEventNews.empty() || isBusy) return;
    const Shared<EventInfo> event = promptEventNews.front();
    promptEventNews.pop_front();
    auto* dialog = rootUI.Open<NewsPromptDialog>(*event);
    if (dialog) dialog->Closed.Add<&MainDialog::CheckEventNewsQueue>(this);
}

// ---- Events

void MainDialog::InitializeMetaGames() {
    m_MetaGameManager->displayManager().OnMetaGameEnded.Set(
        {this, [this](const std::string& id) { metaGamePopupsAutomaticallyShown.erase(id); }});
    m_MetaGameManager->Init(*globalContext);
}

void MainDialog::OpenAutomaticMetaGamePopup(const MetaGameTemplate& event) {
    const std::string id = event.id.str();
    if (!metaGamePopupsAutomaticallyShown.insert(id).second) return;
    const auto open = [this, id](const Action& whenClosed) {
        const MetaGameTemplate* current = globalContext->Config().GetMetaGameById(id);  // by then it may be another one
        if (!current) return;
        const auto closed = [this, id, whenClosed] {
            auto& shown = globalContext->localPlayerDataStore->localData->metaGamePopupCooldownData;
            if (!shown.Contains(id)) shown.Put(id, protobuf::Make<LocalMetaGamePopupCooldownData>());
            shown.Find(id)->metaGameId = id;
            shown.Find(id)->lastTimeShownMs = globalContext->serverTime->NowMs();
            if (MetaGameButtonUpdater* button = m_MetaGameManager->displayManager().GetMetaGameButton(id)) {
                button->PlayInitialPulseAnimation();  // that is where it opens from now on
                button->UpdateProgressBar();
            }
            whenClosed();
        };
        MetaGame::Of(*current)->ShowMetaGameDialog(*globalContext,
                                                   {.onClosed = Assured({this, closed}), .openingOnLaunch = true});
    };
    globalContext->dialogQueue->AddPopupToQueueForPage({this, open}, MainDialogPageType::Merge);
}
