// Spare cards for chests: what can be had, which cards go, and what the server hears of it.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "schema/chests.h"
#include "schema/currency.h"

class GlobalContext;

namespace CardTrades {

int64_t TradableTime(const GlobalContext& context, const ChestTemplate& chest);  // 0: it was never traded for
bool HasEnoughStars(const GlobalContext& context, const ChestTemplate& chest);
bool IsTradable(const GlobalContext& context, const ChestTemplate& chest);  // land, stars and time
int TradesOnOffer(const GlobalContext& context);                            // up to the first that is out of reach

struct SpareCard {
    const CurrencyTemplate* card;
    int64_t copies;  // one always stays
};
std::vector<SpareCard> SpareCards(const GlobalContext& context);  // the most common first

using Choice = std::map<std::string, int64_t>;  // copies by card
Choice ChooseAutomatically(const std::vector<SpareCard>& spareCards, int64_t starsRequired);
int64_t StarsOf(const Choice& choice, const GameConfig& config);

// False: the choice is not worth it, or the wait is not over. The chest is then opened as a free one.
[[nodiscard]] bool Trade(GlobalContext& context, const ChestTemplate& chest, const Choice& choice);
[[nodiscard]] bool SkipCooldown(GlobalContext& context, const ChestTemplate& chest);  // false: the player cannot pay

}  // namespace CardTrades
