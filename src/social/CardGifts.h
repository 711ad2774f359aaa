// Spare cards for friends: which may go, how many a day, and how they do.
#pragma once

#include <string>
#include <vector>

#include "schema/currency.h"

class GlobalContext;

namespace CardGifts {

// Of which there are more than one, up to the rarity that may be given away; the most common first. One that somebody
// has asked for comes before them, if there is any copy of it at all.
std::vector<const CurrencyTemplate*> SendableCards(const GlobalContext& context, const std::string& askedFor);

int MostToday(GlobalContext& context);  // that may still be sent; 0: no more until tomorrow

// One copy of each. False: one of them is no longer there, or there are too many; then nothing has changed.
[[nodiscard]] bool Send(GlobalContext& context, const std::string& playerId, const std::vector<std::string>& cardIds);

}  // namespace CardGifts
