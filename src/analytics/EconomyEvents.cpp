// What players earn, spend and buy, and where.
#include "analytics/AnalyticsHelper.h"
#include "analytics/UaEventHelper.h"
#include "app/GameLogger.h"
#include "app/GlobalContext.h"
#include "codec/Codec.h"
#include "engine/core/Contains.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "schema/land_requests.h"
#include "schema/player.h"
#include "services/OutsideServices.h"

namespace {

struct ReportedCurrency {
    CurrencyType type;
    const char *gained, *spent;  // null: not reported
};
// In the order in which they are sent.
constexpr ReportedCurrency kReported[] = {
    {CurrencyType::Premium, "gain_gems", "use_gems"},    {CurrencyType::Standard, "gain_coins", "use_coins"},
    {CurrencyType::Energy, "gain_energy", "use_energy"}, {CurrencyType::Cards, "gain_cards", nullptr},
    {CurrencyType::Shields, "gain_shields", nullptr},    {CurrencyType::TribeCoin, "gain_tribe_coin", "use_tribe_coin"},
};

// Reports count a currency that a list names twice with its first amount.
std::optional<int64_t> FirstAmountOf(const CurrencyList& currencies, CurrencyType type) {
    for (const CurrencyAmount& currency : currencies) {
        if (currency.currencyTemplateId == protobuf::NameOf(type)) return currency.amount;
    }
    return {};
}
// How many cards a list holds, wild cards included. Only the configuration knows which currencies are cards of a set.
std::optional<int64_t> CardsIn(const CurrencyList& currencies, const GameConfig& config) {
    std::optional<int64_t> cards;
    std::vector<std::string_view> counted;
    for (const CurrencyAmount& currency : currencies) {
        const std::string_view id = currency.currencyTemplateId;
        const bool isCard = id.find("Card_") != id.npos || PlayerCurrencyServiceV2::IsCardCurrency(currency, config);
        if (!isCard || Contains(counted, id)) continue;
        counted.push_back(id);
        cards = cards.value_or(0) + currency.amount;
    }
    return cards;
}

}  // namespace

void AnalyticsHelper::LogGainCurrency(std::string_view channel, const CurrencyList& rewards, std::string_view detail,
                                      std::string_view tribeId) const {
    for (const auto& [type, event, spent] : kReported) {
        const std::optional<int64_t> amount =
            type == CurrencyType::Cards ? CardsIn(rewards, globalContext.Config()) : FirstAmountOf(rewards, type);
        if (!amount) continue;
        EventProperties properties = {{"channel", channel}, {"currency", protobuf::NameOf(type)}, {"amount", *amount}};
        if (type != CurrencyType::Cards && type != CurrencyType::Shields) properties.emplace_back("detail", detail);
        if (type == CurrencyType::TribeCoin) properties.emplace_back("tribeId", tribeId);
        GameLogger::Debug("LogGainCurrency", event, channel, "detail:" + std::string(detail));
        SendEvent(event, properties);
    }
}

void AnalyticsHelper::LogSpendCurrency(std::string_view channel, const CurrencyList& currencies,
                                       std::string_view detail, std::string_view tribeId,
                                       std::string_view detail2) const {
    for (const auto& [type, gained, event] : kReported) {
        const std::optional<int64_t> amount = event ? FirstAmountOf(currencies, type) : std::nullopt;
        if (!amount) continue;
        EventProperties properties = {
            {"channel", channel}, {"currency", protobuf::NameOf(type)}, {"amount", *amount}, {"detail", detail}};
        if (type == CurrencyType::Premium) properties.emplace_back("detail2", detail2);
        if (type == CurrencyType::TribeCoin) properties.emplace_back("tribeId", tribeId);
        SendEvent(event, properties);
    }
}

int64_t AnalyticsHelper::AmountIn(const CurrencyList& currencies, CurrencyType type) {
    return FirstAmountOf(currencies, type).value_or(0);
}

void AnalyticsHelper::LogRewardReceived(std::string_view rewardType, std::string_view data,
                                        const CurrencyList& currencies) const {
    SendEvent("reward_received", {{"type", rewardType},
                                  {"para_1", data},
                                  {"coin", AmountIn(currencies, CurrencyType::Standard)},
                                  {"energy", AmountIn(currencies, CurrencyType::Energy)}});
}
void AnalyticsHelper::LogCompleteAchievement(std::string_view achievementId, int32_t progress) const {
    SendEvent("complete_achievement", {{"achieveId", achievementId}, {"progress", progress}});
}
void AnalyticsHelper::LogGainChest(std::string_view channel, std::string_view chestId, int32_t openings) const {
    SendEvent("gain_chest", {{"channel", channel}, {"chestType", chestId}, {"amount", openings}});
}
void AnalyticsHelper::LogCompleteAlbum(std::string_view channel,
                                       const protobuf::MessageList<CompletedCardSetInfo>& sets) const {
    for (const CompletedCardSetInfo& set : sets) {
        SendEvent("complete_album", {{"channel", channel}, {"albumName", set.cardSetTemplateId.str()}});
    }
}

void AnalyticsHelper::LogClaimMetaGameReward(std::string_view eventId, int32_t rewardNumber,
                                             int64_t totalCollectedSymbols, const CurrencyList& rewards) const {
    EventProperties properties = {
        {"metaGameId", eventId}, {"reward_no", rewardNumber}, {"total_symbol_collected", totalCollectedSymbols}};
    const std::string coins = CurrencyHelper::CurrencyTemplateId(CurrencyType::Standard);
    for (const CurrencyAmount& reward : rewards) {
        const std::string name = reward.currencyTemplateId == coins ? "Coins" : reward.currencyTemplateId.str();
        const bool isNamed = std::any_of(properties.begin(), properties.end(),
                                         [&](const auto& property) { return property.first == name; });
        if (reward.amount != 0 && !isNamed) properties.emplace_back(name, reward.amount);
    }
    SendEvent("activity_reward", std::move(properties));
    LogGainCurrency("MetaGame", rewards, eventId);
}

// ---- For real money

void AnalyticsHelper::LogIAPAttempt(const StorePurchase& purchase) const {
    SendEvent("iap_attempt", {{"UI_name", purchase.isOffer ? "offer" : "shop"},
                              {"para_1", purchase.description},
                              {"price_usd", purchase.Usd()},
                              {"store_item_id", purchase.storeProductId}});
}

void AnalyticsHelper::LogIAPSuccess(const StorePurchase& purchase, const CurrencyList& rewards) const {
    SendEvent("iap_success", {{"type", purchase.isOffer ? "offer" : "constant"},
                              {"purchaseType", purchase.purchaseType},
                              {"iapType", purchase.iapType},
                              {"para_1", purchase.description},
                              {"price_usd", purchase.Usd()},
                              {"store_item_id", purchase.storeProductId}});
    OutsideServices& services = *globalContext.outsideServices;
    if (IsEventTrackingEnable(globalContext)) {
        services.gameAnalytics->ReportPurchase({.currency = "USD",
                                                .cents = purchase.usdCents,
                                                .itemType = purchase.description.empty() ? "product" : "bundle",
                                                .itemId = purchase.storeProductId,
                                                .cartType = "Shop"});
    }
    if (IsUaEventTrackingEnable(globalContext)) {
        const PlayerTO& player = *globalContext.player;
        UaEventHelper::uaPurchase(services, player.playerId.str(), player.coreInfo->landProgress->landNumber, purchase);
    }
    LogGainCurrency("Purchase", rewards);
}

// ---- Videos and items

void AnalyticsHelper::LogWatchedRewardVideo(std::string_view source, bool collected) const {
    const std::string name = source == "spinsWhenEmptyAdReward" ? "Free_spin" : "build";
    SendEvent("rewarded_video", {{"name", name}, {"source", source}, {"ad_result", int{collected}}});
}
void AnalyticsHelper::LogWatchedFreePetManaRewardVideo(bool collected) const {
    SendEvent("rewarded_video", {{"name", "petMana"}, {"source", "petMana"}, {"ad_result", int{collected}}});
}
void AnalyticsHelper::LogUseItem(std::string_view itemName, const CurrencyAmount& reward) const {
    SendEvent(
        "use_item",
        {{"itemName", itemName}, {"rewardType", reward.currencyTemplateId.str()}, {"rewardAmount", reward.amount}});
}
void AnalyticsHelper::LogSellItem(std::string_view itemName, const CurrencyAmount& reward) const {
    SendEvent(
        "sell_item",
        {{"itemName", itemName}, {"rewardType", reward.currencyTemplateId.str()}, {"rewardAmount", reward.amount}});
}
void AnalyticsHelper::LogSpecialSuppliesUse(std::string_view name, int32_t amount) const {
    SendEvent("special_supplies_use", {{"itemName", name}, {"amount", amount}});
}
