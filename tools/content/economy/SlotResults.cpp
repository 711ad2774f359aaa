#include <sstream>

#include "Economy.h"
#include "schema/slot.h"

void AddSlotResults(Economy& economy, const Json& results) {
    ForEach(results, [&](const std::string& id, Json row) {
        std::map<std::string, int> counts;
        std::istringstream shows(row.at("shows").get<std::string>());
        Json symbols = Json::object();
        for (std::string symbol; shows >> symbol;) symbols[symbol] = symbols.value(symbol, 0) + 1;
        row.erase("shows");
        row["symbolsRequired"] = symbols;
        Fill(AddRow(economy.config.slotWeightings, &ResultWeighting::id, id), row);
    });
}
