#include "Economy.h"

#include <cmath>

#include "../../ReadFile.h"
#include "codec/Codec.h"
#include "schema/currency.h"
#include "schema/rewards.h"

namespace {

// Between two given lands a value grows by the same percentage each time.
double OnCurve(const Json& curve, int land) {
    std::map<int, double> points;
    for (const auto& [at, value] : curve.items()) points[std::stoi(at)] = value.get<double>();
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

Economy::Economy(GameConfig& config, const fs::path& content)
    : config(config), content(content), curves(ReadJson(content / "economy/curves.json")) {
    At((content / "economy/curves.json").string(), [&] {
        ForEach(curves, [](const std::string&, const Json& curve) {
            ForEach(curve, [](const std::string& land, const Json& value) {
                if (land.find_first_not_of("0123456789") != land.npos || !value.is_number() || value <= 0)
                    throw std::runtime_error("should be a land and a number above 0");
            });
        });
    });
}

int64_t Economy::Coins(double energy, int land) const {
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

void AddRewards(Economy& economy, const Json& rewards) {
    ForEach(rewards, [&](const std::string& key, const Json& reward) { economy.AddReward(key, reward); });
}

void ComputeTables(GameConfig& config, const fs::path& content) {
    Economy economy(config, content);
    const struct {
        const char* subject;
        void (*add)(Economy&, const Json&);
    } subjects[] = {
        {"lands", AddLands},  // first: all the others go by their number
        {"landRewards", AddLandRewards},
        {"specialLands", AddSpecialLands},
        {"rewards", AddRewards},
        {"items", AddItems},
        {"generators", AddGenerators},
        {"quests", AddQuests},  // by the generators' outputs
        {"board", AddBoard},
        {"cards", AddCards},
        {"pets", AddPets},
        {"shop", AddShop},
        {"bundles", AddBundles},
        {"adverts", AddAdverts},
        {"awards", AddAwards},
        {"events", AddEvents},
        {"slotResults", AddSlotResults},
    };
    for (const auto& [subject, add] : subjects) {
        const fs::path folder = content / "economy" / subject, file = folder.string() + ".json";
        Json written = ReadJson(file);
        std::vector<fs::path> parts;  // what features bring
        if (fs::exists(folder)) parts = Sorted(folder);
        for (const fs::path& part : parts) {
            const Json more = ReadJson(part);
            At(part.string(), [&] { Join(written, more); });
        }
        try {
            add(economy, written);
        } catch (const std::exception& error) {
            const std::string said = error.what(), entry = '"' + said.substr(0, said.find(':')) + '"';
            const auto has = [&](const fs::path& part) { return ReadFile(part).find(entry) != std::string::npos; };
            const auto place = std::ranges::find_if(parts, has);
            throw std::runtime_error((place == parts.end() ? file : *place).string() + ": " + said);
        }
    }
    for (const fs::path& path : Sorted(content / "economy")) {
        const std::string name = path.stem().string();
        if (name != "curves" &&
            std::ranges::none_of(subjects, [&](const auto& known) { return name == known.subject; }))
            throw std::runtime_error(path.string() +
                                     " is read by nobody: what a feature adds to events.json stands in " +
                                     "a file of the folder events");
    }
}
