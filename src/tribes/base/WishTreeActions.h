// The player's gifts from the wish tree.
#pragma once

#include <string>
#include <vector>

#include "config/CurrencyList.h"
#include "model/WishTree.h"

class GlobalContext;

struct ClaimedWishes {
    CurrencyList currencies;
    std::vector<std::string> chestIds;
};

namespace WishTreeActions {

Shared<TribeTO> OwnTribe(const GlobalContext& context);  // empty: the player is in none
std::vector<WishTreeLevel> LevelsOf(const GlobalContext& context, const TribeTO& tribe);  // the first one first

// Credits what is open of these levels, and tells the server.
ClaimedWishes Claim(GlobalContext& context, const std::vector<int32_t>& regularLevels,
                    const std::vector<int32_t>& additionalLevels);
ClaimedWishes ClaimAll(GlobalContext& context);

}  // namespace WishTreeActions
