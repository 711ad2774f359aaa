#include "game/cards/CardRequests.h"

#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "config/CardSetTemplate.h"
#include "config/GameConfig.h"
#include "engine/core/Milliseconds.h"
#include "game/cards/CardCache.h"
#include "model/Days.h"
#include "net/Enact.h"
#include "schema/config.h"
#include "schema/social.h"
#include "schema/tribes.h"
#include "tribes/base/ChatCache.h"

CardRequests::Day CardRequests::Today(GlobalContext& context, bool inTribe) {
    constexpr int64_t kHoursInDay = 24;
    BeginDayWhenDue(PlayersRecord(context));
    const RootConfig& root = *context.Config().root;
    const TribeChatConfig& tribe = *root.tribeConfig->tribeChatConfig;
    return {.done = inTribe ? context.chatCache->RequestsToday(TribeChatType::CardRequest, {})
                            : CardRequestsToFriends(*context.player).done,
            .most = inTribe ? tribe.maxCardRequestPerDay : root.socialChatConfig->maxCardAskPerDay,
            .resetTimeMs = EndOfDay(context.serverTime->NowMs()),
            .lifetimeHours = inTribe ? int64_t{tribe.cardRequestMessageLifetimeHours}
                                     : root.socialChatConfig->chatLifetimeDays * kHoursInDay};
}

std::vector<CardRequests::Missing> CardRequests::CardsToAskFor(const GlobalContext& context, bool inTribe) {
    const GameConfig& config = context.Config();
    const CurrencyRarity rarest = inTribe ? config.root->tribeConfig->tribeChatConfig->maxRarityCanRequest
                                          : config.root->socialGiftConfig->giftCard->maxRarityCanSend;
    const int32_t land = context.LandNumber();
    std::vector<Missing> sets;
    for (const CardSetTemplate* set : config.GetSortedCardSets()) {
        if (!set->IsUnlocked(config, land)) continue;
        Missing missing{.set = set};
        for (const protobuf::Str& id : set->currencyTemplateIds) {
            const CurrencyTemplate* card = config.GetCurrencyById(id);
            if (card && card->rarity <= rarest && context.cardCache->GetCopies(id) < 1) missing.cards.push_back(card);
        }
        if (!missing.cards.empty()) sets.push_back(std::move(missing));
    }
    return sets;
}
