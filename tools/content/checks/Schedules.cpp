#include "../Checks.h"
#include "config/ScheduleHelper.h"
#include "schema/board.h"
#include "schema/chests.h"
#include "schema/events.h"
#include "schema/schedule.h"
#include "schema/shop.h"

CONFIG_CHECK(Schedules) {
    const auto check = [&](std::string_view where, const Shared<Schedule>& schedule) {
        if (!schedule) return;
        for (const auto* date : {&schedule->startTime, &schedule->endTime, &schedule->offStartTime, &schedule->offEndTime}) {
            try {
                if (!date->empty()) ScheduleHelper::ParseDate(*date);
            } catch (const DateError& error) {
                Need(false, where, error.what());
            }
        }
        Need(schedule->startTime.empty() == schedule->endTime.empty(), where, "has only one of startTime and endTime");
        // A run without an end would begin anew every day, and with it what a player may buy or has reached in it.
        int listed = 0;
        for (int day = 1; day <= 7; ++day) {
            const auto& days = schedule->availableDaysOfWeek;
            listed += std::find(days.begin(), days.end(), day) != days.end();
        }
        Need(listed < 7, where, "runs on all weekdays: give it dates");
        Need(schedule->weeksOffset == 0, where, "has a weeksOffset, which the list of mini games cannot follow");
    };
    for (const MetaGameTemplate& event : config.metaGames) check(event.id, event.schedule);
    for (const BundleProduct& bundle : config.bundles) check(bundle.iapId, bundle.schedule);
    for (const MergeBoardBackgroundConfig& board : config.mergeBoardBackgrounds) check(board.id, board.schedule);
}

// Their rows in the matrices are found by what stands before the first hyphen.
CONFIG_CHECK(IdsWithoutHyphen) {
    const auto check = [&](std::string_view id) { Need(id.find('-') == id.npos, id, "must not contain a hyphen"); };
    for (const ChestTemplate& chest : config.chests) check(chest.chestId);
    for (const BundleProduct& bundle : config.bundles) check(bundle.iapId);
}
