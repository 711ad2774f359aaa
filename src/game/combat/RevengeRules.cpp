#include "game/combat/RevengeRules.h"

#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "model/AuditedCurrencies.h"
#include "model/CurrencyHelper.h"
#include "model/Enact.h"
#include "net/AuditChange.h"
#include "schema/board_audits.h"
#include "schema/combat.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/model_types.h"
#include "schema/profiles.h"

bool RevengeRules::CanBeRevenged(const EventInfo& news, const GlobalContext& context) {
    constexpr int64_t kMsPerHour = 3'600'000;
    const bool isFight = news.eventType == EventType::Attack || news.eventType == EventType::Raid;
    const int64_t end = news.time + context.Config().root->attackConfig->revengeEventLifetimeHours * kMsPerHour;
    return isFight && news.playerInfo && !news.isRevenged && !news.notificationId.empty() &&
           context.serverTime->NowMs() < end;
}

int64_t RevengeRules::OwnedWarrants(GlobalContext& context) {
    return context.playerCurrencyService->GetTotalAvailableCurrencyAmount(*context.player->coreInfo,
                                                                          CurrencyType::RevengeWarrant);
}

bool RevengeRules::UseWarrant(GlobalContext& context, const EventInfo& news) {
    if (OwnedWarrants(context) < 1) return false;
    PlayerTO& player = *context.player;
    const AuditedCurrencies currencies(player.coreInfo->currencies);
    CurrencyList price;
    price.Add(protobuf::Make<CurrencyAmount>(CurrencyHelper::CurrencyTemplateId(CurrencyType::RevengeWarrant), 1));
    context.playerCurrencyService->ConsumeCurrencies(*player.coreInfo, price);

    const auto change = std::make_shared<UseRevengeWarrantAuditChange>();
    change->audit.revengePlayerId = news.playerInfo->playerId;
    change->audit.eventNotificationId = news.notificationId;
    change->audit.eventTime = news.time;
    currencies.Tell(change->audit);
    Enact(context, change);
    return true;
}
