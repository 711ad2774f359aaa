#include "schema/friends.h"
#include "app/PlayerCache.h"
#include "app/ServerTime.h"
#include "devtools/LookSamples.h"
#include "engine/core/Milliseconds.h"
#include "game/cards/CardCache.h"
#include "game/cards/SendCardsPopup.h"
#include "model/PlayerCurrencyService.h"
#include "schema/land_progress.h"
#include "schema/player.h"
#include "schema/social.h"
#include "social/FriendsPopup.h"
#include "social/InvitePopups.h"

// Some friends, whom the server need not be asked about.
static void MakeFriends(GlobalContext& context) {
    context.player->coreInfo->landProgress->landNumber = 12;  // friends are unlocked
    constexpr struct {
        const char *name, *face;
        int stars, minutesAgo;
    } kFriends[] = {{"Anna Lind", "portrait_04", 812, 5},
                    {"Big Ben", "portrait_07", 4480, 190},
                    {"Granny Jo", "portrait_09", 98, 1500},
                    {"Finn the Brave", "portrait_02", 1205, 14000}};
    for (const auto& [name, face, stars, minutesAgo] : kFriends) {
        Shared<PlayerTO> known = context.player->Clone();
        known->playerId = name;
        known->coreInfo->playerName = name;
        known->coreInfo->playerIcon = face;
        known->coreInfo->lastActiveTime = context.serverTime->NowMs() - minutesAgo * MinuteMS;
        known->coreInfo->currencies.Ensure("Stars", &CurrencyAmount::currencyTemplateId).amount = stars;
        context.playerCache->CachePlayerData(known);
        context.player->social->friends.emplace_back(name);
    }
}

LOOK_SAMPLE(Friends, "UI/Friends/FriendsPopup", [](GlobalContext& context, const std::string&) {
    MakeFriends(context);
    context.rootUI->Open<FriendsPopup>();
})
LOOK_SAMPLE(InviteFriends, "UI/Friends/InviteFriendsPopup", [](GlobalContext& context, const std::string&) {
    MakeFriends(context);
    context.rootUI->Open<InviteFriendsPopup>();
})
LOOK_SAMPLE(SendCards, "UI/Card/SendCardsPopup", [](GlobalContext& context, const std::string&) {
    MakeFriends(context);
    int copies = 1;
    for (const char* card : {"CS1_1_1star", "CS1_2_1star", "CS1_4_2star", "CS2_1_1star", "CS2_3_2star"}) {
        const CurrencyAmount cards(card, ++copies);
        context.playerCurrencyService->TopUpCurrency(context.player->coreInfo->lessUsedCurrencies, card, copies);
        context.cardCache->UpdateCardCache(cards, true, false);
    }
    context.rootUI->Open<SendCardsPopup>("CS1_4_2star");
})
LOOK_SAMPLE(Invite, "UI/Facebook/InvitePopup",
            [](GlobalContext& context, const std::string&) { context.rootUI->Open<InvitePopup>(Callback<bool>()); })
