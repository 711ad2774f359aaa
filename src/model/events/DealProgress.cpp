#include "model/events/DealProgress.h"

#include <algorithm>

#include "engine/core/Contains.h"
#include "model/PlayerCurrencyService.h"
#include "model/RoundGame.h"
#include "schema/currency_types.h"

namespace {

constexpr EventNote kLevels = EventNote::Progressive;               // a 0 first, for the kept box
constexpr EventNote kGames = EventNote::MetaGameLandNumberOnStart;  // the player's land, for each game
constexpr std::string_view kOffer = "Offer", kLook = "Look";

}  // namespace

int32_t DealProgress::NumberOfGame(const MetaGameProgress& progress) {
    return static_cast<int32_t>(NoteOf(progress, kGames).numbers.size());
}
int32_t DealProgress::KeptBox(const MetaGameProgress& progress) {
    return progress.roundsProgress.empty() ? 0 : progress.roundsProgress[0];
}
bool DealProgress::IsTaken(const MetaGameProgress& progress, int32_t box) {
    return Contains(progress.roundsProgress, box);
}
std::vector<int32_t> DealProgress::OpenedLevels(const MetaGameProgress& progress) {
    const auto& levels = NoteOf(progress, kLevels).numbers;
    if (levels.empty()) return {};
    return {levels.begin() + 1, levels.end()};
}

int64_t DealProgress::LastOffer(const MetaGameProgress& progress) {
    return NoteOf(progress, kOffer).longValue;
}

void DealProgress::Start(MetaGameProgress& progress, int32_t landNumber) {
    End(progress);
    NoteOf(progress, kGames).numbers.push_back(landNumber);
    NoteOf(progress, kLevels).numbers.push_back(0);
    progress.lastClaimedLevel = 0;
}
void DealProgress::Take(MetaGameProgress& progress, int32_t box, int32_t level, const CurrencyList& offer) {
    if (!progress.roundsProgress.empty()) NoteOf(progress, kLevels).numbers.push_back(level);
    NoteOf(progress, kOffer).longValue = AmountOf(offer, CurrencyId(CurrencyType::Standard));
    progress.roundsProgress.push_back(box);
    ++progress.lastClaimedLevel;
}
void DealProgress::End(MetaGameProgress& progress) {
    RoundGame::End(progress);
    NoteOf(progress, kLevels).numbers.clear();
    NoteOf(progress, kOffer).longValue = 0;
    NoteOf(progress, kLook).numbers.clear();
}

std::vector<DealProgress::Look> DealProgress::Looks(const MetaGameProgress& progress) {
    const auto& numbers = NoteOf(progress, kLook).numbers;
    std::vector<Look> looks;
    for (size_t i = 0; i + 1 < numbers.size(); i += 2) {
        looks.push_back({numbers[i], static_cast<RewardSize>(int32_t{numbers[i + 1]})});
    }
    return looks;
}
void DealProgress::NoteLook(MetaGameProgress& progress, const Look& look) {
    auto& numbers = NoteOf(progress, kLook).numbers;
    numbers.push_back(look.box);
    numbers.push_back(static_cast<int32_t>(look.size));
}
bool DealProgress::HasWatchedAd(const MetaGameProgress& progress) {
    return NoteOf(progress, EventNote::WatchedContinueAd).boolValue;
}
void DealProgress::NoteWatchedAd(MetaGameProgress& progress) {
    NoteOf(progress, EventNote::WatchedContinueAd).boolValue = true;
}
