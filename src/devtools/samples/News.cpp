#include "app/PlayerCache.h"
#include "app/ServerTime.h"
#include "devtools/LookSamples.h"
#include "engine/core/Milliseconds.h"
#include "game/news/NewsPopup.h"
#include "schema/model_types.h"
#include "schema/profiles.h"
#include "schema/social.h"
#include "social/base/FriendsService.h"

namespace {

Shared<EventInfo> News(const GlobalContext& context, EventType type, const char* name, const char* face, int minutes) {
    auto news = protobuf::Make<EventInfo>();
    news->eventType = type;
    news->amount = 340000;
    news->time = context.serverTime->NowMs() - minutes * MinuteMS;
    news->notificationId = name;
    news->playerInfo = protobuf::Make<PlayerInfoTO>();
    news->playerInfo->playerId = name;
    news->playerInfo->playerName = name;
    news->playerInfo->playerIcon = face;
    return news;
}

}  // namespace

LOOK_SAMPLE(News, "UI/News/NewsPopup", [](GlobalContext& context, const std::string&) {
    auto& all = context.player->social->recentEvents;
    all.clear();
    all.Add(News(context, EventType::Attack, "Captain Rust", "portrait_03", 4));
    all.Add(News(context, EventType::Raid, "Red Moira", "portrait_08", 22));
    all.Add(News(context, EventType::SocialGift, "Anna Lind", "portrait_04", 130));
    all.Add(News(context, EventType::FriendMessage, "Elif", "portrait_01", 1500));
    Shared<EventInfo> ended = News(context, EventType::LeaderboardAdvancement, "", "", 60);
    ended->playerInfo = {};
    ended->amount = 23;
    ended->currencyId = "Raid";
    all.Add(ended);
    Shared<PlayerInfoTO> joined = News(context, EventType::Attack, "Dana", "portrait_02", 0)->playerInfo;
    joined->timeLinkedFacebook = context.serverTime->NowMs() - 10 * MinuteMS;
    context.playerCache->AddFacebookFriend(joined);
    context.rootUI->Open<NewsPopup>(NewsPopup::Options{});
})
LOOK_SAMPLE(NewsPrompt, "UI/News/NewsPromptDialog", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<NewsPromptDialog>(*News(context, EventType::Attack, "Captain Rust", "portrait_03", 0));
})
LOOK_SAMPLE(OtherProfile, "UI/PlayerProfile/OtherPlayerProfilePopup", [](GlobalContext& context, const std::string&) {
    Shared<PlayerTO> anna = context.player->Clone();
    anna->playerId = "8f14e45fceea167a";
    anna->coreInfo->playerName = "Anna Lind";
    anna->coreInfo->playerIcon = "portrait_04";
    context.playerCache->CachePlayerData(anna);
    context.friendsService->ViewPlayerProfile(anna->playerId.str());
})
