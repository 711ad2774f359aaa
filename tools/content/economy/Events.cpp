#include "schema/events.h"
#include "Economy.h"
#include "engine/core/Nearest.h"
#include "schema/board.h"
#include "schema/slot.h"

namespace {

// "long" where an event has levels of prizes: its currency pays for them, or, in a season, progress counts. A prize is
// a key of rewards, or {"chest": "gold"}.
Json Levels(const Json& prizes, const Json& event, bool isSeason) {
    Json levels = Json::object();
    for (const Json& prize : prizes) {
        Json level = {{"progressAmountCost", prize.at(0)}};
        if (prize.at(1).is_object()) {
            level["chestIds"] = Json::array({prize.at(1).at("chest")});
        } else {
            level["rewardkeys"] = Json::array({prize.at(1)});
        }
        if (prize.size() > 2) {  // half as much again for players who reach it that early
            level["minsToClaimAdditionalRewards"] = prize.at(2);
            level["additionalRewardsPercentage"] = 50;
        }
        if (!isSeason) level["cost"] = {{event.at("associatedCurrency").get<std::string>(), prize.at(0)}};
        levels[std::to_string(levels.size() + 1)] = level;
    }
    return levels;
}

// Where an event names a list: one of levels, or of prizes by place.
Json Prizes(const Json& form, const std::string& name, const Json& event, const std::string& kind) {
    if (form.at("rankings").contains(name)) return form["rankings"][name];
    if (form.at("prizes").contains(name))
        return Levels(form["prizes"][name], event, kind == "TravelPassMetaGameTemplate");
    std::vector<std::string> known;
    for (const char* part : {"prizes", "rankings"}) {
        for (const auto& [other, list] : form[part].items()) known.push_back(other);
    }
    throw std::runtime_error("there are no prizes " + name + Nearest(name, known));
}

// While the event runs, its symbol is on the reels: three pay so much of its currency, two a third of that.
void AddToSlotMachine(Economy& economy, const std::string& id, Json& event) {
    const Json slot = event.at("slot");
    NeedOnly(slot, {"symbol", "pays", "priority"});
    event.erase("slot");
    const std::string symbol = slot.at("symbol"), currency = event.at("associatedCurrency");
    const int pays = slot.at("pays");
    const auto result = [&](int shown, int weight, const char* size, int amount) {
        return Json{{"id", symbol + "-" + std::to_string(shown)},  // as those of economy/slotResults.json
                    {"symbolsRequired", {{symbol, shown}}},
                    {"weight", weight},
                    {"spinRewardSize", size},
                    {"reward", {{"currencyTemplateId", currency}, {"amount", amount}}}};
    };
    event["slotSymbolType"] = symbol;
    event["slotMachineDisplayPriority"] = slot.at("priority");
    event["resultWeightings"] =
        Json::array({result(3, 300, "Medium", pays), result(2, 700, "Small", std::max(1, pays / 3))});
    Fill(AddRow(economy.config.slotSymbols, &SlotSymbolTemplate::id, symbol),
         {{"spriteName", "slot_" + id}, {"slotSymbolType", symbol}});
}

}  // namespace

void AddEvents(Economy& economy, const Json& form) {
    int order = 0;
    std::multimap<int, std::string> miniGames;  // by the land that opens them
    ForEach(form.at("events"), [&](const std::string& id, Json event) {
        const protobuf::ClassInfo& type = KindOf(MetaGameTemplate::Info, event);
        const std::string kind = type.name;
        Json fields = {{"nameTextId", id}, {"iconName", id}, {"spritesheet", "EventIcons"}, {"displayOrder", ++order}};
        fields["pagesIconVisible"] = {"Merge", "Land", "SlotMachine"};
        fields["previewBeforeUnlock"] = true;
        const Json shared = form.at("kinds").value(kind, Json::object());  // a kind with one event says all there
        if (shared.contains("like")) fields.update(form.at("alike").at(shared["like"].get<std::string>()));
        fields.update(shared);
        fields.erase("like");
        fields.update(event.front());
        if (fields.contains("slot")) AddToSlotMachine(economy, id, fields);
        if (fields.contains("isMiniGame")) {  // those are also listed side by side
            fields.erase("isMiniGame");
            fields["miniGameListPrefabPath"] = "UI/MiniGames/MiniGameListEntry";
            miniGames.emplace(fields.at("requiredLand"), id);
        }
        if (fields.contains("mergeBoardBackground")) {
            const Json ground = {{"prefabName", fields["mergeBoardBackground"]},
                                 {"schedule", fields.at("schedule")},
                                 {"requiredLand", fields.at("requiredLand")}};
            Fill(AddRow(economy.config.mergeBoardBackgrounds, &MergeBoardBackgroundConfig::id, id), ground);
            fields.erase("mergeBoardBackground");
        }
        for (auto& [name, value] : fields.items()) {
            if (value.is_string() && FieldOf(type, name).element) value = Prizes(form, value, fields, kind);
        }
        event.front() = fields;
        FillEntry(economy.config, "metaGames", id, event);
    });
    for (const auto& [land, id] : miniGames) economy.config.root->miniGameListConfig.push_back(id);
}
