// A game of ten boxes in the event's record. The first box that is taken is kept shut, each further one is opened.
#pragma once

#include <vector>

#include "config/CurrencyList.h"
#include "schema/forward/config_types.h"
#include "schema/progress.h"

namespace DealProgress {

int32_t NumberOfGame(const MetaGameProgress& progress);  // of this run of the event, from 1 on
int32_t KeptBox(const MetaGameProgress& progress);       // 0: none yet
bool IsTaken(const MetaGameProgress& progress, int32_t box);
std::vector<int32_t> OpenedLevels(const MetaGameProgress& progress);  // what was in the opened boxes, in their order

int64_t LastOffer(const MetaGameProgress& progress);  // in coins

void Start(MetaGameProgress& progress, int32_t landNumber);
// The level of the kept box is not looked at. For each other one there is an offer.
void Take(MetaGameProgress& progress, int32_t box, int32_t level, const CurrencyList& offer = {});
void End(MetaGameProgress& progress);

struct Look {
    int32_t box = 0;
    RewardSize size = {};
};
std::vector<Look> Looks(const MetaGameProgress& progress);  // in this game
void NoteLook(MetaGameProgress& progress, const Look& look);
bool HasWatchedAd(const MetaGameProgress& progress);  // which pays one look into a box, once in a run of the event
void NoteWatchedAd(MetaGameProgress& progress);

}  // namespace DealProgress
