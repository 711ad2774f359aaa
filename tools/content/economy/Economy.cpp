#include "Economy.h"

#include <cmath>

#include "codec/Codec.h"
#include "schema/currency.h"
#include "schema/rewards.h"

namespace {

// Between two given lands a value grows by the same percentage each time.
double OnCurve(const Json& curve, int land) {
    std::map<int, double> points;
    for (const auto& [at, value] : curve.items()) points[WholeIn(at)] = value.get<double>();
    const auto next = points.lower_bound(land);
    if (next == points.end()) return points.rbegin()->second;
    if (next == points.begin()) return next->second;
    const auto& [a, x] = *std::prev(next);
    const auto& [b, y] = *next;
    return x * std::pow(y / x, static_cast<double>(land - a) / (b - a));
}

int64_t TwoDigits(double value) {
    if (value < 1) return 0;
    const auto unit = static_cast<int64_t>(std::pow(10, std::max(0, static_cast<int>(std::log10(value)) - 1)));
    return std::llrint(value / static_cast<double>(unit)) * unit;
}

void Join(Json& all, const Json& more) {
    if (!all.is_object() || !more.is_object()) throw std::runtime_error("stands already in another file");
    ForEach(more, [&](const std::string& name, const Json& entry) {
        if (all.contains(name)) {
            Join(all[name], entry);
        } else {
            all[name] = entry;
        }
    });
}

}  // namespace

int Economy::Land(const Json& number) const {
    if (Whole(number) < 1 || Whole(number) > lands)
        throw std::runtime_error("there is no land " + number.dump() + ": they go from 1 to " + std::to_string(lands));
    return number;
}

int64_t Economy::Coins(double energy, int land) const {
    if (energy <= 0) throw std::runtime_error("coins should be worth an energy above 0");
    return TwoDigits(energy * OnCurve(curves.at("worth"), land));
}

int64_t Economy::LandPrice(int land) const {
    const int64_t price = TwoDigits(OnCurve(curves.at("worth"), land) * OnCurve(curves.at("work"), land));
    return std::max(1LL, std::llrint(static_cast<double>(price) / 10000)) * 10000;  // levels cost parts in ten thousand
}

void Economy::AddReward(const std::string& key, const Json& reward) {
    const auto add = [&](const std::string& rowKey, const std::string& currency, int64_t amount) {
        RewardMatrix& row = AddRow(config.rewardMatrix, &RewardMatrix::rewardIdAndLandOrder, rowKey);
        row.currencyTemplateId = currency;
        row.amount = amount;
    };
    if (reward.size() != 1) throw std::runtime_error("a reward key pays one currency");
    if (!reward.front().is_number() || reward.front() <= 0) throw std::runtime_error("should pay an amount above 0");
    if (!reward.contains("worth")) return add(key, reward.begin().key(), Whole(reward.front()));
    for (int land = 1; land <= lands; ++land) {
        add(key + "-" + std::to_string(land), "Standard", Coins(reward.front().get<double>(), land));
    }
}

// Values never fall from land to land: one that does lacks a digit.
void AddCurves(Economy& economy, const Json& curves) {
    ForEach(curves, [&](const std::string&, const Json& curve) {
        int last = 0;
        double below = 0;
        ForEach(curve, [&](const std::string& land, const Json& value) {
            if (economy.Land(WholeIn(land)) <= last) throw std::runtime_error("follows land " + std::to_string(last));
            if (!value.is_number() || value <= 0 || value < below)
                throw std::runtime_error("should be a number above 0, and not below " + Json(below).dump() + ", not " +
                                         value.dump());
            last = WholeIn(land);
            below = value;
        });
    });
    economy.curves = curves;
}

void AddRewards(Economy& economy, const Json& rewards) {
    ForEach(rewards, [&](const std::string& key, const Json& reward) { economy.AddReward(key, reward); });
}

void ComputeTables(GameConfig& config, const fs::path& content, Places& places) {
    Economy economy(config, content);
    const struct {
        const char* subject;
        void (*add)(Economy&, const Json&);
        std::initializer_list<std::string> parts = {};  // unless it is a list of things of one kind
    } subjects[] = {
        {"lands", AddLands},  // first: all the others go by their number
        {"curves", AddCurves, {"worth", "work"}},
        {"landRewards", AddLandRewards, {"all", "every", "wheel", "fights"}},
        {"specialLands", AddSpecialLands},
        {"rewards", AddRewards},
        {"items", AddItems, {"sale", "bubbles", "chains", "currencies", "eventItems"}},
        {"generators", AddGenerators},
        {"quests",  // by the generators' outputs
         AddQuests,
         {"wishes", "worthPerEnergy", "bonusPerLevel", "spinsEvery", "energyPerSpin", "first", "special"}},
        {"board", AddBoard, {"rows", "tutorialMergeMoves", "bonus"}},
        {"cards", AddCards, {"stars", "sets", "weights", "chests"}},
        {"pets", AddPets, {"all", "requiredXp", "pets"}},
        {"shop", AddShop, {"money", "gems", "tribe"}},
        {"bundles", AddBundles, {"all", "bundles", "inGame"}},
        {"adverts", AddAdverts},
        {"awards", AddAwards, {"rewards", "awards"}},
        {"events", AddEvents, {"prizes", "rankings", "alike", "kinds", "events"}},
        {"slotResults", AddSlotResults},
    };
    for (const auto& [subject, add, parts] : subjects) {
        const fs::path folder = content / "economy" / subject, file = folder.string() + ".json";
        std::vector<fs::path> files{file};
        Json written = ReadJson(file);
        for (const fs::path& part : fs::exists(folder) ? Sorted(folder) : std::vector<fs::path>()) {  // of features
            const Json more = ReadJson(part);
            At(part.string(), [&] { Join(written, more); });
            files.push_back(part);
        }
        try {
            if (parts.size()) NeedOnly(written, parts);
            add(economy, written);
        } catch (const std::exception& error) {
            const std::string said = Said(error);
            throw std::runtime_error((content / places.WhereIs(said.substr(0, said.find(':')), files)).string() + ": " +
                                     said);
        }
        places.AddRows(config, files);
    }
    for (const fs::path& path : Sorted(content / "economy")) {
        const std::string name = path.stem().string();
        if (std::ranges::none_of(subjects, [&](const auto& known) { return name == known.subject; }))
            throw std::runtime_error(path.string() +
                                     " is read by nobody: what a feature adds to events.json stands in " +
                                     "a file of the folder events");
    }
}
