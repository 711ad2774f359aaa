#include "Checks.h"

#include "codec/Codec.h"
#include "schema/currency.h"
#include "schema/slot.h"

namespace {

class Checker {
public:
    explicit Checker(const GameConfig& config) : config(config) {}

    std::vector<std::string> Run() {
        for (const CurrencyTemplate& currency : config.currencies) {
            Need(!currency.iconName.empty(), currency.id, "has no iconName");
        }
        std::vector<SlotSymbolType> onReels;
        for (const auto& id : config.root->reelSymbols) {
            const SlotSymbolTemplate* symbol = config.slotSymbols.Find(id);
            Need(symbol, "reelSymbols", "names an unknown slot symbol " + id.str());
            if (symbol) onReels.push_back(symbol->slotSymbolType);
        }
        Need(onReels.size() >= 3, "reelSymbols", "needs three symbols or more");
        for (const ResultWeighting& result : config.slotWeightings) {
            int positions = 0;
            for (const SymbolsRequiredInfo& symbol : result.symbolsRequired) {
                positions += symbol.amount;
                Need(std::find(onReels.begin(), onReels.end(), symbol.symbolType) != onReels.end(), result.id,
                     "requires " + protobuf::NameOf(symbol.symbolType) + ", which is not on the reels");
            }
            Need(positions <= 3, result.id, "requires more than three symbols");
            if (result.reward) NeedCurrency(result.id, result.reward->currencyTemplateId);
        }
        for (const CurrencyAmount& amount : config.root->newPlayerConfig->initialCurrencies) {
            NeedCurrency("initialCurrencies", amount.currencyTemplateId);
        }
        return std::move(broken);
    }

private:
    void Need(bool holds, std::string_view where, const std::string& what) {
        if (!holds) broken.push_back(std::string(where) + " " + what);
    }
    void NeedCurrency(std::string_view where, std::string_view id) {
        Need(config.currencies.Find(id), where, "names an unknown currency " + std::string(id));
    }

    const GameConfig& config;
    std::vector<std::string> broken;
};

}  // namespace

std::vector<std::string> CheckConfig(const GameConfig& config) {
    return Checker(config).Run();
}
