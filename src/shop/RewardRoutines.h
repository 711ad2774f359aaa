// Shows on the main screen what a player has received, and tells when all of it has been seen. The balances have it
// already. Run these on whatever must see the end, or on the shared runner:
//
//     context.coroutineRepository->StartRoutine(ShopHelper::ShowRewards_Routine(
//         context.rootUI, {.currencies = won, .gachaIds = chests}, Action::To<&QuestStrip::GoOn>(this)));
//
// Each has an end, also without a main screen and when that closes in between.
#pragma once

#include <string>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/core/Geometry.h"
#include "engine/core/Routine.h"
#include "model/HeldBack.h"

class Object;
class RootUI;

namespace ShopHelper {

struct Rewards {
    CurrencyList currencies = {};
    HeldBack heldBack = {};                  // since they were credited, when that was in an earlier frame
    std::vector<std::string> gachaIds = {};  // chests, opened one after the other
    bool showRewardCard = true;              // off: the currencies only fly past
    bool chestsFirst = false;
};
Routine ShowRewards_Routine(Ref<RootUI> rootUI, Rewards rewards, Action onComplete);

// What an event has paid flies out of its button.
struct EventRewards {
    CurrencyList currencies = {}, bonuses = {};
    HeldBack heldBack = {};
    std::vector<std::string> gachaIds = {};
    Vec2 metaGameButtonPosition = {};
};
Routine ShowMetaGameRewards_Routine(Ref<RootUI> rootUI, EventRewards rewards, Action onComplete);

// A purchase, with its own picture on the card.
Routine ShowShopCurrency_Routine(Ref<RootUI> rootUI, Shared<CurrencyAmount> currency, std::string shopSpriteName,
                                 Action onComplete, Ref<Object> particleTarget = nullptr);

// What came out larger than was expected is shown with its bonus first, the rest on plain cards.
Routine ShowRewardsAndCalculateBonus(Ref<RootUI> rootUI, CurrencyList currencies, CurrencyList expectedCurrencies,
                                     Action onComplete, std::string bonusTitle = {});

}  // namespace ShopHelper
