#include "Economy.h"

namespace {

// "long" where an event has levels of prizes: its currency pays for them, or, in a season, progress counts.
Json Levels(const Json& prizes, const Json& event, bool isSeason) {
    Json levels = Json::object();
    for (const Json& prize : prizes) {
        Json level = {{"rewardkeys", Json::array({prize.at(1)})}, {"progressAmountCost", prize.at(0)}};
        if (!isSeason) level["cost"] = {{event.at("associatedCurrency").get<std::string>(), prize.at(0)}};
        levels[std::to_string(levels.size() + 1)] = level;
    }
    return levels;
}

}  // namespace

void AddEvents(Economy& economy, const Json& form) {
    int order = 0;
    ForEach(form.at("events"), [&](const std::string& id, Json event) {
        const bool isSeason = event.begin().key() == "@TravelPassMetaGameTemplate";
        Json& fields = event.front();
        Json shared = {{"iconName", id}, {"spritesheet", "EventIcons"}, {"displayOrder", ++order}};
        shared["pagesIconVisible"] = {"Merge", "Land", "SlotMachine"};
        for (auto& [name, value] : fields.items()) {
            if (!value.is_string()) continue;
            if (form.at("prizes").contains(value))
                value = Levels(form["prizes"][value.get<std::string>()], fields, isSeason);
            else if (form.at("rankings").contains(value))
                value = form["rankings"][value.get<std::string>()];
        }
        shared.update(fields);
        fields = shared;
        Fill(economy.config, {{"metaGames", {{id, event}}}});
    });
}
