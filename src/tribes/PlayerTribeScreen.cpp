#include "tribes/PlayerTribeScreen.h"

#include "app/GameReloader.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "engine/ui/Button.h"
#include "model/Days.h"
#include "model/TribeHelper.h"
#include "schema/config.h"
#include "schema/tribes.h"
#include "social/base/LeaderboardService.h"
#include "social/boards/TribeBoards.h"
#include "tribes/TribeChat.h"
#include "tribes/TribeInfoPopup.h"
#include "tribes/TribeMarket.h"
#include "tribes/TribeMembers.h"
#include "tribes/TribeTree.h"
#include "tribes/base/ChatCache.h"
#include "tribes/base/TribeChatActions.h"
#include "tribes/base/WishTreeActions.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/widgets/controls/ToggleButton.h"
#include "ui/widgets/displays/CountBadge.h"
#include "ui/widgets/displays/SliderController.h"
#include "ui/widgets/displays/TribeInfoDisplay.h"

UI_TEMPLATE(PlayerTribeScreen, playerTribeInfoDisplay, playerTribeInfoButton, leaderboardButton, membersButton,
            xpSlider, tribeInfoNotificationObject, treeNotificationObject, chatNotificationObject,
            marketNotificationObject, tabs, tribeTree, tribeChat, tribeMarket)

namespace {
enum Tab { TreeTab, ChatTab, MarketTab };
}

void PlayerTribeScreen::Init(GlobalContext& context, Action whenMembershipChanged) {
    globalContext = &context;
    onTribeMembershipChanged = std::move(whenMembershipChanged);
    playerTribeInfoDisplay->InitDependencies(context);
    playerTribeInfoButton->SetAction<&PlayerTribeScreen::ShowInfo>(this);
    leaderboardButton->SetAction<&PlayerTribeScreen::OpenTribeLeaderboard>(this);
    membersButton->SetAction<&PlayerTribeScreen::OpenTribeMemberLeaderboard>(this);
    tribeTree->Init(context);
    tribeChat->Init(context);
    tribeMarket->Init(context);
    context.chatCache->onNewChatMessage.Add<&PlayerTribeScreen::OnNewChatMessage>(this);
    context.chatCache->onCardWanted.Add<&PlayerTribeScreen::AskForCard>(this);
    tribeTree->onClaimableCountChanged.Add<&CountBadge::SetCount>(treeNotificationObject.get());
    tribeMarket->onAffordableCountChanged.Add<&PlayerTribeScreen::ShowAffordableCount>(this);
    tabs->onMemberChanged.Add<&PlayerTribeScreen::OnTabChanged>(this);
    context.leaderboardService->AddListener(
        LeaderboardType::TribeStar, LeaderboardUpdateEvent::To<&PlayerTribeScreen::OnLeaderboardRefreshed>(this));
}

void PlayerTribeScreen::Refresh() {
    shownDay = EndOfDay(globalContext->serverTime->NowMs());
    const Shared<TribeTO> tribe = WishTreeActions::OwnTribe(*globalContext);
    if (!tribe) return;
    const std::string before = std::exchange(tribeId, tribe->tribeId);
    if (!before.empty() && before != tribeId) newMessages = 0;  // that was said in another tribe
    ShowWhatWaitsInChat();
    playerTribeInfoDisplay->Init(*TribeHelper::HeadNow(*tribe, *globalContext->player));
    ShowLevel(*tribe->tribeBasicInfo);
    int pending = 0;
    const protobuf::Str& playerId = globalContext->player->playerId;
    const bool mayAnswer = tribe->HasAnyPendingApplications(playerId);
    for (const TribeMemberTO& application : tribe->tribeApplications) pending += mayAnswer && !application.accepted;
    tribeInfoNotificationObject->SetCount(pending);
    tribeTree->Refresh();
    tribeChat->Refresh();
    tribeMarket->Refresh();
    LeaderboardService& service = *globalContext->leaderboardService;
    OnLeaderboardRefreshed({}, 0, service.GetTribePosition(LeaderboardType::TribeStar));
    service.RefreshLeaderboard(LeaderboardType::TribeStar);
}

// At midnight members can greet and ask again.
void PlayerTribeScreen::OnFrame(float) {
    if (!globalContext || globalContext->gameReloader->IsAsking()) return;
    if (shownDay != EndOfDay(globalContext->serverTime->NowMs())) Refresh();
}

void PlayerTribeScreen::ShowGains() {
    const Shared<TribeTO> tribe = WishTreeActions::OwnTribe(*globalContext);
    if (!tribe) return;
    if (shownLevel != tribe->tribeBasicInfo->xpLevel) return Refresh();  // a new level opens gifts and goods
    ShowLevel(*tribe->tribeBasicInfo);
    tribeMarket->ShowCoins();
    tribeMarket->CountAffordable(*tribe);
}

void PlayerTribeScreen::ShowLevel(const TribeBasicInfo& info) {
    shownLevel = info.xpLevel;
    const auto& levels = globalContext->Config().root->tribeConfig->tribeLevels;
    const size_t level = static_cast<size_t>(std::max<int64_t>(info.xpLevel - 1, 0));
    const bool isLast = level + 1 >= levels.size();
    xpSlider->DisplayTextWhenFull(isLast ? globalContext->localisation->GetTranslation("Standard_Completed") : "");
    if (isLast) return xpSlider->InitFull();
    const int32_t from = levels[level].totalXpsToLevelUp, to = levels[level + 1].totalXpsToLevelUp;
    xpSlider->Init(static_cast<int>(std::clamp<int64_t>(info.xpSum - from, 0, to - from)), to - from);
}

void PlayerTribeScreen::OnLeaderboardRefreshed(const Shared<LeaderBoardTO>&, int, int tribePosition) {
    leaderboardButton->SetLabelText(tribePosition < 1 ? "?" : UIService::RankText(tribePosition));
}

void PlayerTribeScreen::OnTabChanged(int tab) {
    openTab = tab;
    if (tab == MarketTab) ShowAffordableCount(marketNotificationObject->Count());
    ShowWhatWaitsInChat();
}
// New messages, and the day's greeting, which pays.
void PlayerTribeScreen::ShowWhatWaitsInChat() {
    if (openTab == ChatTab) newMessages = 0;
    const bool canGreet = openTab != ChatTab && TribeChatActions::CanCheckIn(*globalContext);
    chatNotificationObject->SetCount(newMessages + canGreet);
}
// Goods count as seen only once the player can buy some: who looks in with too few coins is still told later.
void PlayerTribeScreen::ShowAffordableCount(int count) {
    if (openTab == MarketTab && count > 0) return tribeMarket->MarkSeen();
    marketNotificationObject->SetCount(count);
}

void PlayerTribeScreen::AskForCard(const std::string& cardId) {
    tabs->SetToggleOn(ChatTab);
    tribeChat->SendAskForCardRequest(cardId);
}

// The event also comes when somebody has helped with the player's own request: that is nothing new to read.
void PlayerTribeScreen::OnNewChatMessage(const TribeChatTO& chat) {
    const bool isOwn = chat.fromPlayerId == globalContext->player->playerId;
    newMessages += !isOwn;
    ShowWhatWaitsInChat();
}

void PlayerTribeScreen::ShowInfo() {
    const Shared<TribeTO> tribe = WishTreeActions::OwnTribe(*globalContext);
    if (tribe) globalContext->rootUI->Open<TribeInfoPopup>(tribe, onTribeMembershipChanged);
}
void PlayerTribeScreen::OpenTribeLeaderboard() {
    globalContext->rootUI->Open<TribeLeaderboardPopup>();
}
void PlayerTribeScreen::OpenTribeMemberLeaderboard() {
    const Shared<TribeTO> tribe = WishTreeActions::OwnTribe(*globalContext);
    if (tribe) globalContext->rootUI->Open<TribeMemberLeaderBoardPopup>(tribe);
}
