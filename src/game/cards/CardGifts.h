// Spare cards for friends: which may go, how many a day, and how they do.
#pragma once

#include <string>
#include <vector>

#include "schema/currency.h"

class GlobalContext;

namespace CardGifts {

// Cards of which the player has more than one, up to the rarity that may be given away; the most common first. The card
// that somebody has asked for comes before them, also when there is only one copy of it.
std::vector<const CurrencyTemplate*> SendableCards(const GlobalContext& context, const std::string& askedFor);

int MostToday(GlobalContext& context);  // how many may still be sent today

// Sends one copy of each. False: one of them is no longer there, or there are too many; then nothing has changed.
[[nodiscard]] bool Send(GlobalContext& context, const std::string& playerId, const std::vector<std::string>& cardIds);

}  // namespace CardGifts
