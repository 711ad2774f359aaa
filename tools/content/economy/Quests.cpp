#include <cmath>
#include <iterator>
#include <set>
#include <sstream>

#include "Economy.h"
#include "schema/quests.h"

namespace {

using Parts = std::vector<std::string>;  // items that a quest wants

class Planner {
public:
    Planner(Economy& economy, const Json& plan) : economy(economy), plan(plan) {}

    std::string Wish(const Parts& parts) {
        std::string id;
        int energy = 0;
        for (const std::string& part : parts) {
            const size_t hyphen = part.find('-');
            if (!economy.askedBy.contains(part.substr(0, hyphen)))
                throw std::runtime_error("nobody can ask for " + part + ": it is no item of a chain in items.json");
            if (!economy.config.itemLevels.Contains(part))
                throw std::runtime_error("nobody can ask for " + part + ": its chain has fewer levels");
            id += part.substr(0, hyphen) + part.substr(hyphen + 1);
            energy += 1 << (WholeIn(part.substr(hyphen + 1)) - 1);
        }
        auto& quests = economy.config.quests;
        if (quests.Contains(id)) return id;
        const size_t number = quests.size();
        QuestTemplate& quest = AddRow(quests, &QuestTemplate::questId, id);
        for (const std::string& part : parts) quest.itemLevelsRequired.push_back(part);
        const std::string chain = parts[0].substr(0, parts[0].find('-'));
        const std::vector<std::string>& givers = economy.askedBy.at(chain);
        quest.questGiverSpriteName = givers[wishes[chain]++ % givers.size()];
        quest.rewardKeys.push_back("wish" + std::to_string(energy));
        energies.insert(energy);
        const int energyPerSpin = AboveZero(plan.at("energyPerSpin"));
        const auto spinsEvery = static_cast<size_t>(AboveZero(plan.at("spinsEvery")));
        if (energy >= energyPerSpin && number % spinsEvery == 0) {
            quest.rewardKeys.push_back("wishSpins" + std::to_string(energy / energyPerSpin));
            quest.backgroundType = QuestBackgroundType::SpecialQuest;
        }
        return id;
    }

    // The chains of the newest generator, and of two others in turn.
    std::vector<std::string> Asked(int land) const {
        std::vector<std::vector<std::string>> opened;
        for (const auto& chains : economy.generated) {
            std::vector<std::string> open;
            for (const std::string& chain : chains) {
                if (economy.askedFrom.at(chain) <= land) open.push_back(chain);
            }
            if (!open.empty()) opened.push_back(open);
        }
        if (opened.empty()) throw std::runtime_error("land " + std::to_string(land) + " has no chain to ask for");
        const auto newest = [&](const std::vector<std::string>& chains) {
            int from = 0;
            for (const std::string& chain : chains) from = std::max(from, economy.askedFrom.at(chain));
            return from;
        };
        std::ranges::stable_sort(opened, {}, newest);
        std::vector<std::string> asked = opened.back();
        opened.pop_back();
        for (size_t i = 0; i < std::min<size_t>(2, opened.size()); ++i) {
            const auto& chains = opened[(2 * static_cast<size_t>(land) + i) % opened.size()];
            asked.insert(asked.end(), chains.begin(), chains.end());
        }
        return asked;
    }

    // The levels that quests want of a chain: the longer it is known, the higher.
    std::vector<int> Levels(const std::string& chain, int land) const {
        const int known = land - economy.askedFrom.at(chain);
        int from = -1;
        const Json* levels = nullptr;
        for (const auto& [lands, wished] : plan.at("wishes").items()) {
            if (WholeIn(lands) <= known && WholeIn(lands) > from) {
                from = WholeIn(lands);
                levels = &wished;
            }
        }
        if (!levels) throw std::runtime_error("wishes: there are none for a new chain: add \"0\"");
        std::vector<int> wished = levels->get<std::vector<int>>();
        const auto isTooHigh = [&](int level) {
            return !economy.config.itemLevels.Contains(chain + "-" + std::to_string(level));
        };
        while (wished.size() > 1 && isTooHigh(wished.back())) wished.pop_back();  // the chain is shorter
        return wished;
    }

    void AddSet(int land) {
        QuestSetTemplate& set =
            AddRow(economy.config.questSets, &QuestSetTemplate::questSetId, "land" + std::to_string(land));
        std::set<std::string> known;
        const auto add = [&](const std::string& quest, int weight) {
            if (!known.insert(quest).second) return;
            QuestWeight& entry = set.questWeights.Add();
            entry.questId = quest;
            entry.weight = weight;
        };
        const std::vector<std::string> asked = Asked(land);
        for (size_t i = 0; i < asked.size(); ++i) {
            const std::string& other = asked[(i + 1) % asked.size()];
            const std::string easy = other + "-" + std::to_string(std::ranges::min(Levels(other, land)));
            for (const int level : Levels(asked[i], land)) {
                const std::string item = asked[i] + "-" + std::to_string(level);
                add(Wish({item}), 100);
                add(Wish({item, easy}), 100);
            }
        }
        ForEach(plan.at("special"), [&](const std::string& id, const Json& quest) {
            if (quest.at("fromLand") <= land) add(id, quest.at("weight"));
        });
    }

    void AddSpecial() {
        ForEach(plan.at("special"), [&](const std::string& id, Json quest) {
            economy.Land(quest.at("fromLand"));
            quest.erase("fromLand");
            quest.erase("weight");
            QuestTemplate& added = AddRow(economy.config.quests, &QuestTemplate::questId, id);
            added.questGiverSpriteName = "quest_king";
            Fill(added, quest);
        });
    }

    void AddRewards() {
        const int energyPerSpin = AboveZero(plan.at("energyPerSpin"));
        std::set<int> spins;
        for (const int energy : energies) {
            const double bonus = 1 + plan.at("bonusPerLevel").get<double>() * std::log2(energy);
            const double worth = plan.at("worthPerEnergy").get<double>() * energy * bonus;
            At("worthPerEnergy", [&] { economy.AddReward("wish" + std::to_string(energy), {{"worth", worth}}); });
            if (energy >= energyPerSpin) spins.insert(energy / energyPerSpin);
        }
        for (const int amount : spins) economy.AddReward("wishSpins" + std::to_string(amount), {{"Spins", amount}});
    }

private:
    Economy& economy;
    const Json& plan;
    std::set<int> energies;
    std::map<std::string, size_t> wishes;  // so far, by the chain
};

}  // namespace

void AddQuests(Economy& economy, const Json& plan) {
    Planner planner(economy, plan);
    for (const std::string wanted : plan.at("first")) {
        std::istringstream items(wanted);
        economy.config.root->newPlayerConfig->initialQuestIds.push_back(
            planner.Wish({std::istream_iterator<std::string>(items), {}}));
    }
    for (int land = 1; land <= economy.lands; ++land) planner.AddSet(land);
    planner.AddSpecial();
    planner.AddRewards();
}
