// What players earn and spend, and where.
#include "analytics/AnalyticsHelper.h"
#include "codec/Codec.h"
#include "schema/currency.h"

namespace {

using Currencies = protobuf::MessageList<CurrencyAmount>;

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

// A currency that a list names twice counts with its first amount.
std::optional<int64_t> AmountOf(const Currencies& currencies, CurrencyType type) {
    std::optional<int64_t> cards;
    std::vector<std::string_view> counted;
    for (const CurrencyAmount& currency : currencies) {
        const std::string_view id = currency.currencyTemplateId;
        if (type != CurrencyType::Cards) {
            if (id == protobuf::NameOf(type)) return currency.amount;
        } else if (id.find("Card_") != id.npos && std::find(counted.begin(), counted.end(), id) == counted.end()) {
            counted.push_back(id);
            cards = cards.value_or(0) + currency.amount;
        }
    }
    return cards;
}

}  // namespace

void AnalyticsHelper::LogGainCurrency(const std::string& channel, const Currencies& rewards, const std::string& detail,
                                      const std::string& tribeId) const {
    for (const auto& [type, event, spent] : kReported) {
        const std::optional<int64_t> amount = AmountOf(rewards, type);
        if (!amount) continue;
        EventProperties properties = {{"channel", channel}, {"currency", protobuf::NameOf(type)}, {"amount", *amount}};
        if (type != CurrencyType::Cards && type != CurrencyType::Shields) properties.emplace_back("detail", detail);
        if (type == CurrencyType::TribeCoin) properties.emplace_back("tribeId", tribeId);
        SendEvent(event, properties);
    }
}

void AnalyticsHelper::LogSpendCurrency(const std::string& channel, const Currencies& currencies,
                                       const std::string& detail, const std::string& tribeId,
                                       const std::string& detail2) const {
    for (const auto& [type, gained, event] : kReported) {
        const std::optional<int64_t> amount = event ? AmountOf(currencies, type) : std::nullopt;
        if (!amount) continue;
        EventProperties properties = {
            {"channel", channel}, {"currency", protobuf::NameOf(type)}, {"amount", *amount}, {"detail", detail}};
        if (type == CurrencyType::Premium) properties.emplace_back("detail2", detail2);
        if (type == CurrencyType::TribeCoin) properties.emplace_back("tribeId", tribeId);
        SendEvent(event, properties);
    }
}

void AnalyticsHelper::LogStarLevelUp(int64_t increase) const {
    SendEvent("star_level_up", {{"increaseLevels", increase}});
}
void AnalyticsHelper::LogBuild(int32_t featureOrder, bool fix, bool landFinished) const {
    SendEvent("build",
              {{"building_id", int64_t{featureOrder}}, {"is_fix", int64_t{fix}}, {"finish", int64_t{landFinished}}});
}
void AnalyticsHelper::LogMoveLand(int32_t currentLand, int32_t nextLand) const {
    SendEvent("move_land", {{"currentLandNum", int64_t{currentLand}}, {"nextLandNum", int64_t{nextLand}}});
}
void AnalyticsHelper::LogTribeAction(const std::string& action, const std::string& tribeId,
                                     const std::string& detail) const {
    SendEvent("tribe_action", {{"tribeId", tribeId}, {"actionType", action}, {"detail", detail}});
}
