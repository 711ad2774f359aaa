#include "model/News.h"

#include "config/GameConfig.h"
#include "schema/board.h"
#include "schema/config.h"
#include "schema/currency.h"
#include "schema/items.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "schema/profiles.h"
#include "schema/request_types.h"

// What the first crate is worth; null when nobody can say.
static const CurrencyAmount* WorthOf(const protobuf::MessageList<MergeItemTO>& crates, const RecordNow& record) {
    if (crates.empty() || !crates[0].generatorInfo) return nullptr;
    const auto& outputs = crates[0].generatorInfo->generatorOutputs;
    if (outputs.empty() || outputs[0].groupIdAndLevelList.empty()) return nullptr;
    const ItemLevelTemplate* item = record.config.GetMergeItemLevelById(outputs[0].groupIdAndLevelList[0]);
    if (!item) return nullptr;
    const PlayerCoreTO& core = *std::as_const(record.player).coreInfo;
    return record.config.GetRewardKeyCurrencyAmount(item->rewardKeyForGainCurrency, core.landProgress->landNumber);
}

Shared<EventInfo> MakeNews(EventType type, std::string_view notificationId, const Shared<PlayerInfoTO>& from,
                           int64_t time) {
    auto news = protobuf::Make<EventInfo>();
    if (from) news->playerInfo = from->Clone();
    news->eventType = type;
    news->time = time;
    news->notificationId = notificationId;
    return news;
}

Shared<EventInfo> NewsOf(std::string_view notificationId, const FriendMessageNotificationTO& message) {
    switch (message.messageType) {
        case FriendMessageType::FriendRequest:
        case FriendMessageType::MetaGameTokenRequest:
        case FriendMessageType::SendMessage: {
            auto news = MakeNews(EventType::FriendMessage, notificationId, message.fromInfo, message.time);
            news->friendMessageType = message.messageType;
            return news;
        }
        case FriendMessageType::AcceptFriendRequest:
            return MakeNews(EventType::InviteAccepted, notificationId, message.fromInfo, message.time);
        default:
            return {};
    }
}

Shared<EventInfo> NewsOf(std::string_view notificationId, const TribeMessageNotificationTO& help,
                         const RecordNow& record) {
    if (help.messageType == TribeMessageType::ChatCardDonate && help.fromInfo) {
        return MakeNews(EventType::CardGift, notificationId, help.fromInfo, record.nowMs);
    }
    if (help.messageType < TribeMessageType::ChatLottoHelp || help.messageType > TribeMessageType::ChatMetaHelp)
        return {};
    auto news = MakeNews(EventType::TribeMessageReceiveGift, notificationId, help.fromInfo, record.nowMs);
    if (const CurrencyAmount* worth = WorthOf(help.rewardCrates, record)) {
        news->currencyId = worth->currencyTemplateId;
        news->amount = worth->amount;
    }
    return news;
}

// A ranking with rewards makes no news: they are shown and paid elsewhere.
static Shared<EventInfo> NewsOf(std::string_view notificationId, const TournamentRewardsNotificationTO& result) {
    if (!result.rewards.empty()) return {};
    auto news = MakeNews(EventType::LeaderboardAdvancement, notificationId, {}, result.metaGameInitialEndTime);
    news->leaderboardType = LeaderboardType::Tournament;
    news->amount = result.position;
    news->currencyId = result.metaGameId;
    return news;
}

Shared<EventInfo> NewsOf(const NotificationTO& told, const RecordNow& record) {
    const protobuf::Str& id = told.notificationId;
    if (told.friendMessageNotificationTO) return NewsOf(id, *told.friendMessageNotificationTO);
    if (told.tribeMessageNotificationTO) return NewsOf(id, *told.tribeMessageNotificationTO, record);
    if (told.tournamentRewardsNotificationTO) return NewsOf(id, *told.tournamentRewardsNotificationTO);
    const auto& gift = told.socialGiftNotificationTO;
    return gift ? MakeNews(EventType::SocialGift, id, gift->senderInfo, gift->time) : Shared<EventInfo>();
}

void KeepLatestNews(PlayerTO& player) {
    auto& all = player.social->recentEvents;
    while (std::ssize(all) > kMostNews) {
        ptrdiff_t oldest = 0;
        for (ptrdiff_t i = 1; i < std::ssize(all); ++i) {
            if (std::as_const(all)[i].time < std::as_const(all)[oldest].time) oldest = i;
        }
        all.elements.erase(all.elements.begin() + oldest);
    }
}

bool AddNews(PlayerTO& player, const Shared<EventInfo>& event) {
    auto& all = player.social->recentEvents;
    const bool isKnown = !event->notificationId.empty() &&
                         std::any_of(all.begin(), all.end(),
                                     [&](const EventInfo& old) { return old.notificationId == event->notificationId; });
    if (isKnown) return false;
    all.Add(event);
    KeepLatestNews(player);
    return true;
}

MetaGameService::FriendMessageReward ReceiveHug(std::string_view notificationId, const FriendMessageNotificationTO& hug,
                                                const RecordNow& record) {
    const auto& [player, config, nowMs] = record;
    MetaGameService::FriendMessageReward reward;
    const auto* event = MetaGameService::GetCurrentMetaGameOfType<FriendMessageMetaGameTemplate>(player, config, nowMs);
    if (event) {
        const int32_t before = CountHug(record);
        reward = MetaGameService::GetFriendMessageMetaGameTemplateReward(*event, config, player, before, before + 1);
    }
    auto news = MakeNews(EventType::FriendMessage, notificationId, hug.fromInfo, hug.time);
    news->friendMessageType = hug.messageType;
    if (!reward.currencyAmounts.empty()) {
        news->amount = reward.currencyAmounts[0].amount;
        news->currencyId = reward.currencyAmounts[0].currencyTemplateId;
    }
    AddNews(player, news);
    return reward;
}
