// A game of an event that is played round by round. It stands in the event's progress: the level is -1 without one, and
// `roundsProgress` has a number for each round. A lost game can go on: once in a run of the event for a video, then for
// a price that grows each time. The event's rules are RoundGameRulesOf (model/events); those without a leaderboard
// begin their runs by `End` themselves (`BeginRun`).
#pragma once

#include <optional>

#include "model/EventNotes.h"

namespace RoundGame {

inline bool IsPlaying(const MetaGameProgress& progress) {
    return progress.lastClaimedLevel >= 0;
}
// How many rounds the current game has had; empty: there is no game. A screen that shows another number is behind the
// record: a game also moves on by itself, as it ends with its event, and a late answer may decide a round.
inline std::optional<size_t> Rounds(const MetaGameProgress& progress) {
    return IsPlaying(progress) ? std::optional<size_t>(progress.roundsProgress.size()) : std::nullopt;
}
inline bool HasContinuedByAd(const MetaGameProgress& progress) {
    return NoteOf(progress, EventNote::WatchedContinueAd).boolValue;
}
inline int64_t TimesContinued(const MetaGameProgress& progress) {
    return NoteOf(progress, EventNote::WatchedContinueAd).longValue;
}

inline void Begin(MetaGameProgress& progress) {
    NoteOf(progress, EventNote::WatchedContinueAd).longValue = HasContinuedByAd(progress) ? 1 : 0;
    progress.lastClaimedLevel = 0;
    progress.roundsProgress.clear();
}
inline void Continue(MetaGameProgress& progress, bool byAd) {
    AdditionalMetaProgressInfo& continued = NoteOf(progress, EventNote::WatchedContinueAd);
    continued.boolValue = continued.boolValue || byAd;
    continued.longValue = continued.longValue + 1;
    progress.lastClaimedLevel = static_cast<int32_t>(progress.roundsProgress.size());  // the lost round is played again
}
inline void End(MetaGameProgress& progress) {
    progress.lastClaimedLevel = -1;
    progress.roundsProgress.clear();
}

}  // namespace RoundGame
