#include "codec/Times.h"
#include "engine/core/Milliseconds.h"
#include "model/EventNotes.h"
#include "model/MetaGameService.h"
#include "offline/Logins.h"
#include "offline/Tournaments.h"
#include "schema/daily.h"
#include "schema/device_files.h"
#include "schema/friends.h"
#include "schema/tournaments.h"

// By as much as the clock was ahead, and midnights by whole days: what begins or ends with a day still does.
static bool IsMidnight(int64_t time) {
    constexpr int64_t kLastSecond = 1000;  // a day's end is noted as 23:59:59
    return (time + kLastSecond) % DayMS <= kLastSecond;
}
static int64_t ShiftOf(int64_t time, int64_t aheadMs) {
    return IsMidnight(time) ? (aheadMs + DayMS / 2) / DayMS * DayMS : aheadMs;
}
void SetTimesRight(protobuf::Message& record, int64_t savedMs, int64_t nowMs, const Moments& right) {
    if (savedMs <= nowMs) return;
    protobuf::ForEachTime(record, [&](int64_t& time) {
        if (time > nowMs && (IsMidnight(time) || !right.contains(time))) time -= ShiftOf(time, savedMs - nowMs);
    });
}
static void SortChatsAnew(PlayerTO& player) {  // their lines are looked up by their time
    for (SocialChatInfo& chat : player.social->socialChatInfo) {
        const auto lines = std::exchange(chat.socialChats, {});
        for (const SocialChatTO& line : lines) chat.socialChats.Put(line.time, line.Clone());
    }
}
void SetTimesRight(PlayerTO& player, int64_t savedMs, int64_t nowMs, const Moments& right) {
    SetTimesRight(static_cast<protobuf::Message&>(player), savedMs, nowMs, right);
    SortChatsAnew(player);
}

// ---- Or was it behind?

static std::vector<int64_t> TimesOf(PlayerTO& player) {
    std::vector<int64_t> all;
    protobuf::ForEachTime(player, [&](int64_t time) { all.push_back(time); });
    return all;
}
static Shared<ClockSetBack> SetBack(PlayerTO& player, int64_t savedMs, int64_t nowMs, const Moments& right) {
    auto note = protobuf::Make<ClockSetBack>();
    note->fromMs = savedMs;
    note->toMs = nowMs;
    const std::vector<int64_t> before = TimesOf(player);
    SetTimesRight(static_cast<protobuf::Message&>(player), savedMs, nowMs, right);
    const std::vector<int64_t> after = TimesOf(player);
    for (size_t i = 0; i < after.size(); ++i) {
        if (after[i] == before[i]) continue;
        note->moved.push_back(after[i]);
        note->moved.push_back(before[i]);
    }
    SortChatsAnew(player);
    return note;
}

// A battery was empty, and the phone began with an old date. As soon as it knows better, most of the time since then
// has been jumped over, and what moved back comes again.
static void TakeBackIfClockWasBehind(OfflineGame& game, int64_t savedMs) {
    LastingServerMemory& memory = game.memory.Of<LastingServerMemory>();
    if (!memory.clockSetBack || game.nowMs < memory.clockSetBack->fromMs) return;
    const Shared<const ClockSetBack> note = std::exchange(memory.clockSetBack, {});
    const int64_t behindMs = note->fromMs - note->toMs;
    if (game.nowMs - savedMs < behindMs / 2) return;  // it had been ahead, and time has caught up with it
    std::map<int64_t, int64_t> before;
    for (size_t i = 1; i < note->moved.size(); i += 2) before[note->moved[i - 1]] = note->moved[i];
    const auto bringBack = [&](int64_t& time) {
        const auto known = before.find(time);
        if (known != before.end()) {
            time = known->second;
        } else if (time > note->toMs) {  // noted meanwhile
            time += ShiftOf(time, behindMs);
        }
    };
    protobuf::ForEachTime(game.player, bringBack);
    protobuf::ForEachTime(memory, bringBack);
    SortChatsAnew(game.player);
}

// ---- Events

// A pass that was paid for this season is the player's until it ends, though another one had begun meanwhile.
static void KeepBoughtPass(OfflineGame& game) {
    for (const auto* pass : MetaGameService::GetInProgressMetaGamesOfType<TravelPassMetaGameTemplate>(
             game.player, game.config, game.nowMs)) {
        MetaGameProgress* season = game.player.coreInfo->metaGameProgress.Find(pass->id);
        const int64_t startTime = MetaGameService::GetStartTime(game.player, game.config, *pass, game.nowMs);
        if (season && season->lastClaimedTime >= startTime) NoteOf(*season, EventNote::Progressive).boolValue = true;
    }
}
void NoteMomentsToCome(OfflineGame& game) {
    auto& known = game.memory.Of<LastingServerMemory>().momentsToCome;
    const auto before = std::exchange(known, {});
    protobuf::ForEachTime(game.player, [&](int64_t& time) {
        const MomentToCome* noted = before.Find(time);
        if (!noted && time <= game.nowMs) return;
        known.Ensure(time, &MomentToCome::moment).notedMs = noted ? int64_t{noted->notedMs} : game.nowMs;
    });
}
// An event that had been over, and paid what was reached, goes on: what is gathered from now on counts.
static void GoOnWithEndedEvents(OfflineGame& game) {
    PlayerCoreTO& core = *game.player.coreInfo;
    for (const MetaGameTemplate* event :
         MetaGameService::GetAllInProgressMetaGames(game.player, game.config, game.nowMs)) {
        MetaGameProgress* progress = core.metaGameProgress.Find(event->id);
        if (!progress || !NoteOf(std::as_const(*progress), kSettledNote).boolValue) continue;
        NoteOf(*progress, kSettledNote).boolValue = false;
        if (dynamic_cast<const TournamentMetaGameTemplate*>(event)) continue;  // its levels are parts of one sum
        CurrencyAmount* paidFor = core.currencies.Find(MetaGame::Of(*event)->GetAssociatedCurrencyID());
        if (paidFor) paidFor->amount = 0;
    }
}

// The game is about to begin the next run of an event, and pays what is left of this one. Should the clock be wrong, it
// goes on; but for what it has in balances alone, since those are emptied.
static void NoteIfEnded(const MetaGameProgress& progress, const MetaGameTemplate& event, OfflineGame& game) {
    if (progress.startTime >= MetaGameService::GetStartTime(game.player, game.config, event, game.nowMs)) return;
    auto& ended = game.memory.Of<LastingServerMemory>().endedRuns;
    const auto behaviour = MetaGame::Of(event);
    Shared<MetaGameProgress> run = progress.Clone();
    behaviour->TakeWhatIsLeft(*run, game.Core(), game.config);
    const bool isWhole = NoteOf(std::as_const(*run), kSettledNote).boolValue ||
                         !behaviour->CanResetCurrency(game.player) ||
                         AmountOf(game.Core(), behaviour->GetAssociatedCurrencyID()) == 0;
    isWhole ? ended.Put(run->id, run) : void(ended.Erase(run->id));
}
static void NoteEndedRuns(OfflineGame& game) {
    for (const MetaGameProgress& progress : game.Core().metaGameProgress) {
        const MetaGameTemplate* event = game.config.GetMetaGameById(progress.id);
        if (!event || dynamic_cast<const TravelPassMetaGameTemplate*>(event)) continue;
        MetaGameService::Guard(*event, [&] { NoteIfEnded(progress, *event, game); });
    }
}
static std::vector<std::string> EventsBegunAhead(const OfflineGame& game) {
    std::vector<std::string> ids;
    for (const MetaGameProgress& progress : game.Core().metaGameProgress) {
        if (progress.startTime > game.nowMs) ids.push_back(progress.id.str());
    }
    return ids;
}
// In the place of one that has moved back into its time.
static void GoOnWithLastRuns(OfflineGame& game, const std::vector<std::string>& begunAhead) {
    auto& runs = game.player.coreInfo->metaGameProgress;
    for (const std::string& id : begunAhead) {
        const Shared<MetaGameProgress> last = game.memory.Of<LastingServerMemory>().endedRuns.Get(id);
        const MetaGameTemplate* event = game.config.GetMetaGameById(id);
        const bool isOn =
            last && event && runs.Find(id)->startTime <= game.nowMs &&
            last->startTime >= MetaGameService::GetStartTime(game.player, game.config, *event, game.nowMs);
        if (isOn) runs.Put(id, last->Clone());
    }
}

void SetTimesRight(OfflineGame& game, int64_t savedMs) {
    if (savedMs <= game.nowMs) {
        TakeBackIfClockWasBehind(game, savedMs);
        return NoteEndedRuns(game);
    }
    PlayerCoreTO& core = *game.player.coreInfo;
    const int64_t tomorrow = NextLoginDay(*game.config.root->dailyLoginConfig, game.nowMs);
    const bool isTodayCounted = core.nextLoginTime == tomorrow;  // when the clock was right
    auto& memory = game.memory.Of<LastingServerMemory>();
    Moments right;
    for (const MomentToCome& known : std::as_const(memory.momentsToCome)) {
        if (known.notedMs <= game.nowMs) right.insert(known.moment);
    }
    const std::vector<std::string> begunAhead = EventsBegunAhead(game);
    memory.clockSetBack = SetBack(game.player, savedMs, game.nowMs, right);
    if (isTodayCounted) core.nextLoginTime = tomorrow;
    SetTimesRight(memory, savedMs, game.nowMs, right);
    GoOnWithLastRuns(game, begunAhead);
    EndRunsPlayedAhead(game);
    KeepBoughtPass(game);
    GoOnWithEndedEvents(game);
}
