// What friends send, on sample data.
#include "app/PlayerCache.h"
#include "app/ServerTime.h"
#include "devtools/LookSamples.h"
#include "engine/core/Milliseconds.h"
#include "events/hugs/HugsMetaGamePopup.h"
#include "model/CurrencyHelper.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "schema/currency_types.h"
#include "schema/friends.h"
#include "schema/model_types.h"
#include "schema/profiles.h"
#include "social/FacebookNotificationRewardDialog.h"
#include "social/FriendChatPopup.h"
#include "social/HugRewardNotificationDialog.h"
#include "social/SocialGiftsPopup.h"
#include "social/base/FriendsService.h"

namespace {

constexpr const char *kNames[] = {"Anna Lind", "Big Ben", "Carla", "Dario Núñez", "Elif", "Finn the Brave"},
                     *kFaces[] = {"portrait_04", "portrait_06", "portrait_02",
                                  "portrait_05", "portrait_01", "portrait_09"};

Shared<PlayerInfoTO> Friend(size_t number) {
    auto player = protobuf::Make<PlayerInfoTO>();
    player->playerId = "sample-friend" + std::to_string(number);
    player->playerName = kNames[number];
    player->playerIcon = kFaces[number];
    return player;
}
std::vector<Shared<PlayerInfoTO>> Friends(size_t count) {
    std::vector<Shared<PlayerInfoTO>> friends;
    for (size_t i = 0; i < count; ++i) friends.push_back(Friend(i));
    return friends;
}

CurrencyList Prize() {
    CurrencyList prize;
    prize.Add(protobuf::Make<CurrencyAmount>(CurrencyHelper::CurrencyTemplateId(CurrencyType::Premium), 10));
    prize.Add(protobuf::Make<CurrencyAmount>(CurrencyHelper::CurrencyTemplateId(CurrencyType::Standard), 40000));
    return prize;
}

void AddFriends(GlobalContext& context) {
    for (size_t i = 2; i < std::size(kNames); ++i) {
        auto profile = protobuf::Make<PlayerTO>();
        const Shared<PlayerInfoTO> info = Friend(i);
        profile->playerId = info->playerId;
        profile->coreInfo.Ensure().playerName = info->playerName;
        profile->coreInfo->playerIcon = info->playerIcon;
        context.playerCache->CachePlayerData(profile);
        context.player->social->friends.push_back(info->playerId);
    }
}

}  // namespace

LOOK_SAMPLE(FriendAccepted, "UI/Facebook/FriendNotificationRewardDialog",
            [](GlobalContext& context, const std::string&) {
                context.rootUI->Open<FacebookNotificationRewardDialog>(CurrencyList(), Friends(2), Action());
            })
LOOK_SAMPLE(Hugged, "UI/Friends/Hugs/HugRewardNotificationDialog", [](GlobalContext& context, const std::string&) {
    context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, Prize());
    context.rootUI->Open<HugRewardNotificationDialog>(Prize(), Friends(5), Action(), 2);
})
LOOK_SAMPLE(Gifts, "UI/Friends/SocialGiftsPopup", [](GlobalContext& context, const std::string&) {
    for (size_t i = 0; i < 2; ++i) {
        auto gift = protobuf::Make<SocialGiftNotificationTO>();
        gift->senderInfo = Friend(i);
        gift->gift.Add(protobuf::Make<CurrencyAmount>(CurrencyHelper::CurrencyTemplateId(CurrencyType::Energy), 5));
        context.friendsService->CacheNewNotification(SocialGiftNotificationData{"sample" + std::to_string(i), gift});
    }
    AddFriends(context);
    context.rootUI->Open<SocialGiftsPopup>();
})

// A conversation, and requests of each kind.
static void AddMessages(GlobalContext& context) {
    const int64_t nowMs = context.serverTime->NowMs();
    const auto say = [&](const Shared<PlayerInfoTO>& who, int minutesAgo, SocialChatDirection direction,
                         const char* text, const char* card = "") {
        auto& chats = context.player->social->socialChatInfo;
        if (!chats.Contains(who->playerId)) {
            auto chat = protobuf::Make<SocialChatInfo>();
            chat->friendId = who->playerId;
            chats.Put(who->playerId, chat);
        }
        auto line = protobuf::Make<SocialChatTO>();
        line->time = nowMs - minutesAgo * MinuteMS;
        line->text = text;
        line->cardId = card;
        line->direction = direction;
        line->unread = direction == SocialChatDirection::IN && minutesAgo < 10;
        chats.Find(who->playerId)->socialChats.Put(line->time, line);
    };
    for (size_t i = 0; i < std::size(kNames); ++i) context.playerCache->GetPlayerData(Friend(i), true);
    say(Friend(0), 3000, SocialChatDirection::IN, "Ahoy! How is your land coming along?");
    say(Friend(0), 2995, SocialChatDirection::OUT, "The lighthouse stands. Yours?");
    say(Friend(0), 30, SocialChatDirection::IN, "Nearly. I am short of one card for the harbour set, could you look?");
    say(Friend(0), 29, SocialChatDirection::IN, "", "CS1_1_1star");
    say(Friend(0), 5, SocialChatDirection::OUT, "", "CS1_2_1star");
    say(Friend(0), 2, SocialChatDirection::IN, "Here you are!");
    say(Friend(1), 300, SocialChatDirection::OUT, "Fair winds!");
    int minutesAgo = 1;
    for (const FriendMessageType type : {FriendMessageType::FriendRequest, FriendMessageType::MetaGameTokenRequest}) {
        auto message = protobuf::Make<FriendMessageNotificationTO>();
        message->messageType = type;
        message->fromInfo = Friend(static_cast<size_t>(minutesAgo) + 2);
        message->time = nowMs - (minutesAgo++) * MinuteMS;
        context.friendsService->CacheNewNotification(
            FriendNotification{"message" + std::to_string(minutesAgo), message});
    }
}

LOOK_SAMPLE(Chat, "UI/Friends/FriendChatPopup", [](GlobalContext& context, const std::string&) {
    AddMessages(context);
    context.rootUI->Open<FriendChatPopup>(Friend(0));
})
static const FriendMessageMetaGameTemplate& Hugs(GlobalContext& context) {
    return Known(MetaGameService::GetFirstMetaGameTemplateOfType<FriendMessageMetaGameTemplate>(context.Config()));
}
LOOK_SAMPLE(Hugs, "UI/MetaGame/HugsMetaGamePopup", [](GlobalContext& context, const std::string& path) {
    AddMessages(context);
    AddFriends(context);
    context.rootUI->OpenFrom<HugsMetaGamePopup>(path, Hugs(context));
})
LOOK_SAMPLE(HugsInfo, "UI/MetaGame/HugsInfoPopup",
            [](GlobalContext& context, const std::string&) { context.rootUI->Open<HugsInfoPopup>(Hugs(context)); })
