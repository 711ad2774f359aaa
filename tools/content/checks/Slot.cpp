#include "../Checks.h"
#include "schema/slot.h"

CONFIG_CHECK(Slot) {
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
}
