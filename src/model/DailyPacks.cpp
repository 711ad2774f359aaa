#include "model/DailyPacks.h"

static DailyPacks::Packs Sorted(DailyPacks::Packs packs) {
    std::ranges::stable_sort(packs.elements, {}, [](const protobuf::AnyShared& pack) {
        return static_cast<const DailyRewardPack&>(*pack.Get()).dayIndex;
    });
    return packs;
}

// Players belong to groups with packs of their own, and the first week may have others, too.
DailyPacks DailyPacks::Of(const PlayerCoreTO& core, const DailyLoginConfig& config, bool isInitial) {
    const auto& groups = isInitial ? config.dailyLoginRewardsInitialGroups : config.dailyLoginRewardsGroups;
    const DailyLoginRewardsGroup* group = groups.Find(core.dailyLoginRewardsGroupId);
    const bool hasOwnGifts = isInitial && !config.dailyLoginGiftsInitial.empty();
    return {.days = Sorted(group ? group->dailyLoginRewardPacks : config.dailyLoginRewards),
            .gifts = Sorted(hasOwnGifts ? config.dailyLoginGiftsInitial : config.dailyLoginGifts)};
}

int DailyPacks::DayOfWeek(const PlayerCoreTO& core) {
    constexpr int kDaysInWeek = 7;
    return core.loginContinuousDays < 1 ? 0 : (core.loginContinuousDays - 1) % kDaysInWeek + 1;
}

const DailyRewardPack* DailyPacks::Find(const Packs& packs, int day) {
    const auto found = std::ranges::find_if(packs, [day](const DailyRewardPack& pack) { return pack.dayIndex == day; });
    return found == packs.end() ? nullptr : &*found;
}
const DailyRewardPack* DailyPacks::OfDay(int day) const {
    const bool isKnown = day >= 1 && day <= static_cast<int>(days.size());
    return isKnown ? &days[static_cast<size_t>(day) - 1] : nullptr;
}
