// Which events run, and when.
#include <map>

#include "config/ScheduleHelper.h"
#include "engine/core/Milliseconds.h"
#include "engine/device/Log.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "schema/config.h"
#include "schema/config_types.h"
#include "schema/currency.h"
#include "schema/land_progress.h"
#include "schema/rewards.h"
#include "schema/schedule.h"

namespace {

struct Slot : Season {
    std::string_view eventId = {};
};

// The place in a new player's first sequence. Without an id it is a pause. None: the sequence is over.
std::optional<Slot> FirstSequence(const PlayerTO& player, const GameConfig& config, int64_t nowMs) {
    Slot slot{{.endMs = player.coreInfo->timeStartMetaGames}};
    for (const MetaGameDuration& next : config.root->newPlayerConfig->initialMetaGameEventSchedule->durations) {
        slot = {{slot.endMs, slot.endMs + next.lengthInHours * HourMS}, next.metaGameId};
        if (nowMs < slot.endMs) return slot;
    }
    return {};
}

// None: it follows its schedule.
std::optional<Season> OwnSeason(const PlayerTO& player, const GameConfig& config, const MetaGameTemplate& event,
                                int64_t nowMs) {
    if (const auto slot = FirstSequence(player, config, nowMs)) return slot;
    return MetaGame::Of(event)->SeasonAt(*player.coreInfo, nowMs);
}

bool HasBegunSince(const PlayerTO& player, const MetaGameTemplate& event, int64_t startMs) {
    const MetaGameProgress* progress = player.coreInfo->metaGameProgress.Find(event.id);
    return progress && progress->startTime >= startMs;
}

bool IsPausing(const MetaGameTemplate& event, const GameConfig& config, int64_t nowMs) {
    const auto covers = [nowMs](std::string_view from, std::string_view until) {
        return ScheduleHelper::IsDuringOffTime(from, until, nowMs);
    };
    if (covers(event.schedule->offStartTime, event.schedule->offEndTime)) return true;
    const auto& stronger = event.metaGameIdsDeactivateCurrentMetaWhenActive;
    return std::ranges::any_of(stronger, [&](const protobuf::Str& id) {
        const MetaGameTemplate* other = config.GetMetaGameById(id);
        return other && covers(other->schedule->startTime, other->schedule->endTime);
    });
}

bool IsInSchedule(const PlayerTO& player, const GameConfig& config, const MetaGameTemplate& event, int64_t nowMs,
                  bool includeTimeAfterEnd) {
    const MetaGameEventSchedule& first = *config.root->newPlayerConfig->initialMetaGameEventSchedule;
    const int64_t firstEndMs = player.coreInfo->timeStartMetaGames + config.MetaGameScheduleTotalTime();
    if (nowMs < firstEndMs + first.cooldownMins * MinuteMS) return false;
    const bool hasDates = !event.schedule->startTime.empty() && !event.schedule->endTime.empty();
    if (!hasDates && IsPausing(event, config, nowMs)) return false;
    if (ScheduleHelper::IsInProgress(event.schedule, nowMs, 0)) return true;
    const int days = includeTimeAfterEnd ? MetaGameService::GetActiveDaysPastScheduleEnd(event, player) : 0;
    if (days == 0 || !ScheduleHelper::IsInProgress(event.schedule, nowMs, days)) return false;
    // The record of a player who was not in the last run is that of an earlier one, such as the first cup.
    const MetaGameProgress* progress = player.coreInfo->metaGameProgress.Find(event.id);
    return progress->startTime == ScheduleHelper::GetStartTime(event.schedule, nowMs);
}

bool IsClaimedSince(const PlayerTO& player, const MetaGameTemplate& event, int64_t startMs) {
    const MetaGameProgress* progress = player.coreInfo->metaGameProgress.Find(event.id);
    return progress && progress->lastClaimedTime > 0 && progress->lastClaimedTime >= startMs;
}

// The events that have failed, by their entries in the configuration: another configuration may have mended them. The
// entries are kept, so that no new one gets the same address.
auto& LeftOut() {
    static auto& all = *new std::map<const MetaGameTemplate*, protobuf::AnyShared>;
    return all;
}

bool IsRunning(const PlayerTO& player, const GameConfig& config, const MetaGameTemplate& event, int64_t nowMs,
               MetaGameService::Counting counting) {
    const auto kind = MetaGame::Of(event);
    const std::optional<Season> season = kind->SeasonAt(*player.coreInfo, nowMs);
    if (player.coreInfo->timeStartMetaGames < 1 || (!season && !event.schedule)) return false;
    if (counting.landRequirement && player.coreInfo->landProgress->landNumber < event.requiredLand) return false;
    if (const auto slot = FirstSequence(player, config, nowMs)) {
        return !slot->eventId.empty() && event.id == slot->eventId;
    }
    const int64_t startMs = MetaGameService::GetStartTime(player, config, event, nowMs);
    if (kind->EndsWhenClaimed() && IsClaimedSince(player, event, startMs)) return false;
    const bool isItsTime =
        season ? nowMs <= season->endMs : IsInSchedule(player, config, event, nowMs, counting.timeAfterEnd);
    return isItsTime && (HasBegunSince(player, event, startMs) || kind->IsOfUse(player, config, nowMs));
}

}  // namespace

bool MetaGameService::IsLeftOut(const MetaGameTemplate& event) {
    return LeftOut().contains(&event);
}
void MetaGameService::LeaveOut(const MetaGameTemplate& event, const std::exception& error) {
    LeftOut().emplace(&event, const_cast<MetaGameTemplate*>(&event));
    Log::Write(Log::Error, "event " + event.id + " is left out: " + error.what());
}

bool MetaGameService::IsInProgress(const PlayerTO& player, const GameConfig& config, const MetaGameTemplate& event,
                                   int64_t nowMs, Counting counting) {
    bool isRunning = false;
    return Guard(event, [&] { isRunning = IsRunning(player, config, event, nowMs, counting); }) && isRunning;
}

int64_t MetaGameService::GetStartTime(const PlayerTO& player, const GameConfig& config, const MetaGameTemplate& event,
                                      int64_t nowMs) {
    if (const auto own = OwnSeason(player, config, event, nowMs)) return own->startMs;
    return ScheduleHelper::GetStartTime(event.schedule, nowMs);
}
int64_t MetaGameService::GetEndTime(const PlayerTO& player, const GameConfig& config, const MetaGameTemplate& event,
                                    int64_t nowMs, bool includeTimeAfterEnd) {
    if (const auto own = OwnSeason(player, config, event, nowMs)) return own->endMs;
    const int days = includeTimeAfterEnd ? GetActiveDaysPastScheduleEnd(event, player) : 0;
    return ScheduleHelper::GetEndTime(event.schedule, nowMs, days);
}

int32_t MetaGameService::GetActiveDaysPastScheduleEnd(const MetaGameTemplate& event, const PlayerTO& player) {
    const PlayerCoreTO& core = *player.coreInfo;
    if (!core.metaGameProgress.Contains(event.id)) return 0;
    const auto behaviour = MetaGame::Of(event);
    const ITournamentMetaGame* tournament = behaviour->AsTournament();
    const bool hasPoints = tournament && AmountOf(core, tournament->GetTournamentCurrencyID()) > 0;
    return hasPoints ? tournament->GetAdditionalDaysToStoreLeaderboards() : 0;
}

bool MetaGameService::IsTutorialMetaGameInProgress(const PlayerTO& player, const GameConfig& config, int64_t nowMs) {
    const auto& sequence = config.root->newPlayerConfig->initialMetaGameEventSchedule->durations;
    const MetaGameTemplate* first = sequence.empty() ? nullptr : config.GetMetaGameById(sequence[0].metaGameId);
    return first && &first->GetClass() == &MergeGridMetaGameTemplate::Info &&
           IsInProgress(player, config, *first, nowMs);
}

// ---- Which

MetaGameService::Events<> MetaGameService::OfKind(const GameConfig& config, const protobuf::ClassInfo* kind) {
    Events<> found;
    for (const MetaGameTemplate& event : config.metaGames) {
        if (!kind || &event.GetClass() == kind) found.push_back(&event);
    }
    return found;
}
MetaGameService::Events<> MetaGameService::InProgress(const PlayerTO& player, const GameConfig& config, int64_t nowMs,
                                                      const protobuf::ClassInfo* kind) {
    if (player.coreInfo->timeStartMetaGames < 1) return {};
    Events<> events = OfKind(config, kind);
    std::erase_if(events, [&](const auto* event) { return !IsInProgress(player, config, *event, nowMs); });
    return events;
}
std::vector<std::string> MetaGameService::GetInProgressMetaGames(const PlayerTO& player, const GameConfig& config,
                                                                 int64_t nowMs) {
    std::vector<std::string> ids;
    for (const MetaGameTemplate* event : InProgress(player, config, nowMs, nullptr)) ids.emplace_back(event->id);
    return ids;
}
MetaGameService::Events<> MetaGameService::GetAllTournamentMetaGames(const GameConfig& config) {
    Events<> events = OfKind(config, nullptr);
    std::erase_if(events, [](const auto* event) { return !MetaGame::Of(*event)->AsTournament(); });
    return events;
}
const MetaGameTemplate* MetaGameService::GetMetaGameToAddToSlot(const PlayerTO& player, const GameConfig& config,
                                                                int64_t nowMs) {
    const MetaGameTemplate* best = nullptr;
    for (const MetaGameTemplate& event : config.metaGames) {
        const int32_t priority = event.slotMachineDisplayPriority;
        if (event.slotSymbolType == SlotSymbolType::None || priority < 0) continue;
        const bool isBetter = !best || priority > best->slotMachineDisplayPriority ||
                              (priority == best->slotMachineDisplayPriority && event.id.view() < best->id.view());
        const bool isOn = isBetter && IsInProgress(player, config, event, nowMs);
        if (isOn && !MetaGame::Of(event)->IsComplete(player)) best = &event;  // else its symbols would pay nothing
    }
    return best;
}
