#include "config/ScheduleHelper.h"

#include "../Checks.h"
#include "schema/board.h"
#include "schema/chests.h"
#include "schema/events.h"
#include "schema/pets.h"
#include "schema/rewards.h"
#include "schema/schedule.h"
#include "schema/shop.h"

CONFIG_CHECK(Schedules) {
    const auto check = [&](std::string_view table, std::string_view entry, const Shared<Schedule>& schedule) {
        if (!schedule) return;
        At(table, entry);
        const auto read = [&](const protobuf::Str& date) {
            try {
                return date.empty() ? 0 : ScheduleHelper::ParseDate(date);
            } catch (const DateError& error) {
                Need(false, std::string("has a schedule with a wrong date: ") + error.what());
                return int64_t{0};
            }
        };
        const auto checkPeriod = [&](const char* names, const protobuf::Str& from, const protobuf::Str& to) {
            const int64_t start = read(from), end = read(to);
            Need(from.empty() == to.empty(), std::string("has only one of ") + names + ": give both");
            Need(!start || !end || start < end, std::string("ends before it begins: exchange ") + names);
        };
        checkPeriod("startTime and endTime", schedule->startTime, schedule->endTime);
        checkPeriod("offStartTime and offEndTime", schedule->offStartTime, schedule->offEndTime);
        Need(schedule->startTime.empty() || schedule->availableDaysOfWeek.empty(),
             "runs from a startTime on, whatever its availableDaysOfWeek: leave one of them out");
        // A run without an end would begin anew every day, and with it what a player may buy or has reached in it.
        for (const int day : schedule->availableDaysOfWeek)
            Need(day >= 1 && day <= 7,
                 "runs on the weekday " + std::to_string(day) + ": they are 1 to 7, from Monday on");
        int listed = 0;
        for (int day = 1; day <= 7; ++day) {
            const auto& days = schedule->availableDaysOfWeek;
            listed += std::find(days.begin(), days.end(), day) != days.end();
        }
        Need(listed < 7, "runs on all weekdays: give it dates");
    };
    for (const MetaGameTemplate& event : config.metaGames) check("metaGames", event.id, event.schedule);
    for (const BundleProduct& bundle : config.bundles) check("bundles", bundle.iapId, bundle.schedule);
    for (const MergeBoardBackgroundConfig& board : config.mergeBoardBackgrounds) {
        check("mergeBoardBackgrounds", board.id, board.schedule);
    }
}

// Rows of the matrices, and an item's group and level, are found by what stands before or after the hyphen of their
// ids.
CONFIG_CHECK(IdsWithoutHyphen) {
    const auto check = [&](std::string_view table, std::string_view id) {
        At(table, id);
        Need(id.find('-') == id.npos,
             "must not have a hyphen in its id: what follows one is read as a land or a level");
    };
    for (const ChestTemplate& chest : config.chests) check("chests", chest.chestId);
    for (const BundleProduct& bundle : config.bundles) check("bundles", bundle.iapId);
    for (const IAPProduct& product : config.products) check("products", product.iapId);
    for (const InGameProduct& product : config.inGameProducts) check("inGameProducts", product.id);
    for (const PetTemplate& pet : config.pets) check("pets", pet.petId);
    for (const RewardMatrix& reward : config.rewardMatrix) {
        const std::string key = reward.rewardIdAndLandOrder.str();
        const size_t dash = key.find('-');
        At("rewardMatrix", key);
        Need(dash == key.npos || (dash + 1 < key.size() && key.find_first_not_of("0123456789", dash + 1) == key.npos),
             "must be a key without a hyphen, or one with a hyphen and a land");
        Need(dash == key.npos || config.rewardMatrix.Contains(key.substr(0, dash) + "-1"),
             "pays nothing on earlier lands: begin with " + key.substr(0, dash) + "-1");
    }
}
