// Offline only: what other players do, and what the server would decide.
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "devtools/console/DebugConsole.h"
#include "engine/core/Milliseconds.h"
#include "game/combat/AttackRaidService.h"
#include "game/daily/DailyRewardService.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/daily.h"
#include "schema/friends.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "schema/tribe.h"
#include "schema/tribes.h"
#include "social/base/FacebookPopups.h"
#include "start/MockGameRpcService.h"
#include "tutorial/TutorialSteps.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

template <auto Operation, auto... arguments>
constexpr void (*Offline)(DebugConsole&) = [](DebugConsole& console) {
    MockGameRpcService* server = console.Offline();
    if (!server) return console.Refuse(DebugConsole::kOnlyOffline);
    if (!(server->*Operation)(arguments...)) console.Refuse("nobody can do that now");
};
using Server = MockGameRpcService;

void Credit(const DebugConsole& console, const CurrencyList& rewards) {
    for (const CurrencyAmount& reward : rewards) console.AddCurrency(reward.amount, reward.currencyTemplateId);
}
void Credit(const DebugConsole& console, const DailyRewardPack* pack) {
    const int32_t land = console.Player().coreInfo->landProgress->landNumber;
    if (pack) Credit(console, console.Context().Config().GetRewardKeyCurrencyAmounts(pack->rewardKeys, land));
}

// Shows the reward as if the player had come on that day. The screen depends on the record, so it waits until an
// earlier one is over.
Routine ShowRewardOfDay(Ref<DebugConsole> console, int days) {
    while (!console->Context().player || !TutorialSteps::MayLessonBegin(console->Context())) co_await NextFrame{};
    PlayerCoreTO& core = *console->Player().coreInfo;
    const int64_t now = console->Context().serverTime->NowMs();
    core.nextLoginTime = now + DayMS;
    core.loginCycleStartTime = now;
    core.loginDays = core.loginContinuousDays = days;
    DailyRewardService& daily = *console->Context().dailyRewardService;
    Credit(*console, daily.GetDayDailyRewards(DailyRewardService::GetDayRewardNumber(console->Player())));
    Credit(*console, daily.GetGiftRewards(daily.GetGiftIndex(console->Player())));
    daily.ShowDailyRewardDialog(console->Context(), true);
}
template <int days>
void ShowDailyReward(DebugConsole& console) {
    console.StartLastingRoutine(ShowRewardOfDay(&console, days));
}

// Two fights at once would never end.
template <int attacks>  // 0: a raid
void Fight(DebugConsole& console) {
    if (!TutorialSteps::MayLessonBegin(console.Context())) return console.Refuse("close what is open first");
    AttackRaidService& fights = *console.Context().attackRaidService;
    if (attacks == 0) {
        fights.Raid(1, {});
    } else {
        fights.AttackPlayer(1, attacks, {});
    }
}

void CreateMockTribe(DebugConsole& console) {
    constexpr const char* kId = "Mock Tribe";
    PlayerTO& player = console.Player();
    const int64_t now = console.Context().serverTime->NowMs();
    if (player.tribeInfos.Contains(kId)) return console.Refuse("it is there already");
    Shared<TribeTO> tribe = protobuf::Make<TribeTO>();
    tribe->tribeId = kId;
    TribeBasicInfo& info = tribe->tribeBasicInfo.Ensure();
    info.tribeId = info.tribeName = kId;
    info.xpLevel = info.memberAmount = 1;
    TribeWishTreeTO& tree = tribe->tribeWishTreeTO.Ensure();
    tree.startTime = now;
    tree.progressivePoints = 50;
    for (const WishTreeReward& reward :
         console.Context().Config().root->tribeConfig->tribeWishTreeConfig->regularRewards) {
        Shared<TribeWishTreeRewardInfo> level = protobuf::Make<TribeWishTreeRewardInfo>();
        level->level = reward.level;
        level->reachedTime = now - HourMS;
        tree.regularRewardInfos.Put(reward.level, level);
    }
    Shared<TribeMemberTO> member = protobuf::Make<TribeMemberTO>();
    member->playerId = player.playerId;
    member->joinTime = now;
    member->playerInfo = PlayerService::CreatePlayerInfo(player);
    tribe->leaderPlayerInfo = member->playerInfo;
    tribe->tribeMembers.Put(player.playerId, member);
    player.tribeInfos.Put(kId, tribe);
    PlayerTribeInfo& own = player.coreInfo->playerTribeInfo.Ensure();
    own.UpdateTribe(*tribe);
    own.wishTreeProgress = protobuf::Make<WishTreeProgress>();
    own.wishTreeProgress->startTime = now;
}

void ShowFacebookReward(DebugConsole& console) {
    const auto& rewards = console.Context().Config().root->newPlayerConfig->rewardForFacebookLogin;
    Credit(console, rewards);
    console.Context().rootUI->Open<FacebookLoginRewardPopup>(rewards, Action());
}

constexpr ConsoleEntry kOthersEntries[] = {
    {"Notification/Facebook Login Reward", ShowFacebookReward},
    {"Notification/Random", Offline<&Server::CreateRandomNotification>},
    {"Notification/Attack", Offline<&Server::CreateNotification, SentNotificationType::Attack>},
    {"Notification/Raid", Offline<&Server::CreateNotification, SentNotificationType::Raid>},
    {"Notification/GiftCard", Offline<&Server::CreateNotification, SentNotificationType::GiftCard>},
    {"Notification/FriendMessage/AcceptFriendRequest",
     Offline<&Server::SendFriendMessageNotification, FriendMessageType::AcceptFriendRequest>},
    {"Notification/FriendMessage/AcceptFacebookFriendRequest",
     Offline<&Server::SendFriendMessageNotification, FriendMessageType::AcceptFacebookFriendRequest>},
    {"Notification/FriendMessage/AcceptMetaGameTokenRequest",
     Offline<&Server::SendFriendMessageNotification, FriendMessageType::AcceptMetaGameTokenRequest>},
    {"Notification/FriendMessage/FriendRequest",
     Offline<&Server::SendFriendMessageNotification, FriendMessageType::FriendRequest>},
    {"Notification/FriendMessage/MetaGameTokenRequest",
     Offline<&Server::SendFriendMessageNotification, FriendMessageType::MetaGameTokenRequest>},
    {"Notification/FriendMessage/SendMessage",
     Offline<&Server::SendFriendMessageNotification, FriendMessageType::SendMessage>},
    {"Notification/TournamentRewards", Offline<&Server::CreateNotification, SentNotificationType::TournamentRewards>},
    {"Notification/SocialGift/Card", Offline<&Server::SendSocialGiftNotification, true>},
    {"Notification/SocialGift/Energy", Offline<&Server::SendSocialGiftNotification, false>},
    {"Notification/Chat Message", Offline<&Server::CreateRandomFriendChatMessage, false>},
    {"Notification/Chat Card Message", Offline<&Server::CreateRandomFriendChatMessage, true>},
    {"Daily Reward/Day 1", ShowDailyReward<1>},
    {"Daily Reward/Day 4", ShowDailyReward<4>},
    {"Daily Reward/Day 7", ShowDailyReward<7>},
    {"Daily Reward/Day 8", ShowDailyReward<8>},
    {"Daily Reward/Init Normal Rewards",
     [](DebugConsole& console) { console.Context().dailyRewardService->InitRewards(false, console.Player()); }},
    {"Daily Reward/Init Initial Rewards",
     [](DebugConsole& console) { console.Context().dailyRewardService->InitRewards(true, console.Player()); }},
    {"Attack", Fight<1>},
    {"Double Attack", Fight<2>},
    {"Raid", Fight<0>},
    {"Tribe/Create Mock Tribe Info", CreateMockTribe},
    {"Tribe/Add 10 Points", Offline<&Server::CreateWishTreeProgressUpdateNotification, 10>},
    {"Tribe/Add 50 Points", Offline<&Server::CreateWishTreeProgressUpdateNotification, 50>},
    {"Tribe/Add 100 Points", Offline<&Server::CreateWishTreeProgressUpdateNotification, 100>},
    {"Tribe/Add XP Level", [](DebugConsole& console) { console.RaiseTribeLevel(); }},
    {"Show Converted Shield Dialog",
     [](DebugConsole& console) {
         const CurrencyAmount energy("Energy", 4);
         console.AddCurrency(energy.amount, energy.currencyTemplateId);
         if (MainDialog* main = console.Main()) main->ShowConvertedShields(energy, {});
     }},
    {"Tribe/Clear Purchase Limits",
     [](DebugConsole& console) { console.Player().coreInfo->tribeMarketPurchaseInfos.Clear(); }},
    {"Debug/Clear Ads Reward Info", [](DebugConsole& console) { console.Player().gameData->adRewardsInfo.Clear(); }},
};

}  // namespace

void AddOthersEntries(DebugConsole& console) {
    if (console.IsMock()) console.Add(kOthersEntries);
}
