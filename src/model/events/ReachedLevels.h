// Levels that were reached but not claimed when the event ended: their points came with an answer or a login after the
// end.
#pragma once

#include "config/GameConfig.h"
#include "model/EventNotes.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"

// `points` beyond those that the claimed levels have taken.
inline EventPrizes TakeReachedLevels(const MetaGame::Levels& levels, std::string_view currencyId, int64_t points,
                                     MetaGameProgress& progress, const PlayerCoreTO& core, const GameConfig& config) {
    // The balance stays, so without the note all would be paid twice.
    AdditionalMetaProgressInfo& settled = NoteOf(progress, kSettledNote);
    if (settled.boolValue) return {};
    settled.boolValue = true;
    EventPrizes prizes;
    const int32_t land = MetaGameService::GetRewardLandNumber(progress.id, core);
    while (const MetaGameReward* next = levels.Find(progress.lastClaimedLevel + 1)) {
        const int64_t cost = AmountOf(next->cost, currencyId);
        if (cost < 1 || points < cost) break;
        points -= cost;
        prizes.Add(EventPrizes::Of(*next, config, land));
        ++progress.lastClaimedLevel;
    }
    return prizes;
}
