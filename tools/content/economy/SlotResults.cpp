#include <sstream>

#include "Economy.h"
#include "schema/slot.h"

void AddSlotResults(Economy& economy, const Json& results) {
    int weights = 0;
    ForEach(results, [&](const std::string& id, Json row) {
        std::map<std::string, int> counts;
        std::istringstream shows(row.at("shows").get<std::string>());
        Json symbols = Json::object();
        for (std::string symbol; shows >> symbol;) symbols[symbol] = symbols.value(symbol, 0) + 1;
        row.erase("shows");
        weights += row.value("weight", 0);
        row["symbolsRequired"] = symbols;
        Fill(AddRow(economy.config.slotWeightings, &ResultWeighting::id, id), row);
    });
    if (weights != 10000) {
        throw std::runtime_error("the weights add up to " + std::to_string(weights) +
                                 ", not to 10000: one is mistyped");
    }
}
