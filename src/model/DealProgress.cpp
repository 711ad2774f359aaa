#include "model/DealProgress.h"

#include <algorithm>

#include "model/EventNotes.h"

namespace {

const char* const kLevels = "Progressive";               // a 0 first, for the kept box
const char* const kGames = "MetaGameLandNumberOnStart";  // the player's land, for each game
const char* const kWatched = "WatchedContinueAd";

}  // namespace

int32_t DealProgress::NumberOfGame(const MetaGameProgress& progress) {
    const AdditionalMetaProgressInfo* games = progress.additionalProgressInfo.Find(kGames);
    return games ? static_cast<int32_t>(games->numbers.size()) : 0;
}
int32_t DealProgress::KeptBox(const MetaGameProgress& progress) {
    return progress.roundsProgress.empty() ? 0 : progress.roundsProgress[0];
}
bool DealProgress::IsTaken(const MetaGameProgress& progress, int32_t box) {
    return std::ranges::count(progress.roundsProgress, box) > 0;
}
std::vector<int32_t> DealProgress::OpenedLevels(const MetaGameProgress& progress) {
    const AdditionalMetaProgressInfo* levels = progress.additionalProgressInfo.Find(kLevels);
    if (!levels || levels->numbers.empty()) return {};
    return {levels->numbers.begin() + 1, levels->numbers.end()};
}

void DealProgress::Start(MetaGameProgress& progress, int32_t landNumber) {
    End(progress);
    NoteOf(progress, kGames).numbers.push_back(landNumber);
    NoteOf(progress, kLevels).numbers.push_back(0);
    progress.lastClaimedLevel = 0;
}
void DealProgress::Take(MetaGameProgress& progress, int32_t box, int32_t level) {
    if (!progress.roundsProgress.empty()) NoteOf(progress, kLevels).numbers.push_back(level);
    progress.roundsProgress.push_back(box);
    ++progress.lastClaimedLevel;
}
void DealProgress::End(MetaGameProgress& progress) {
    progress.roundsProgress.clear();
    NoteOf(progress, kLevels).numbers.clear();
    progress.lastClaimedLevel = -1;
}

bool DealProgress::HasWatchedAd(const MetaGameProgress& progress) {
    const AdditionalMetaProgressInfo* watched = progress.additionalProgressInfo.Find(kWatched);
    return watched && watched->boolValue;
}
void DealProgress::NoteWatchedAd(MetaGameProgress& progress) {
    NoteOf(progress, kWatched).boolValue = true;
}
