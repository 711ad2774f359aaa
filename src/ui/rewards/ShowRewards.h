// Shows on the main screen what a player has received, and tells when all of it has been seen. The balances have it
// already.
//
//     ShowRewards(*globalContext, {.currencies = won, .gachaIds = chests}, Action::To<&QuestStrip::GoOn>(this));
//
// The action always comes, also without a main screen and when that closes in between.
#pragma once

#include <string>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/core/Geometry.h"
#include "engine/core/Routine.h"
#include "ui/currency/HeldBack.h"

class GlobalContext;
class Object;

struct Rewards {
    CurrencyList currencies = {};
    HeldBack heldBack = {};                  // needed when they were credited in an earlier frame: held back since then
    std::vector<std::string> gachaIds = {};  // chests, opened one after the other
    bool showRewardCard = true;              // off: the currencies only fly past
    bool chestsFirst = false;
};
void ShowRewards(GlobalContext& context, Rewards rewards, Action whenSeen = {});
Routine UntilRewardsSeen(Ref<GlobalContext> context, Rewards rewards);  // the same, to be awaited

// True until they have reached the balances: whatever would cover those waits for that.
bool AreRewardsShown(const GlobalContext& context);

// A purchase, with its own picture on the card.
void ShowPurchase(GlobalContext& context, const CurrencyAmount& currency, const std::string& shopSpriteName,
                  Action whenSeen = {}, Ref<Object> particleTarget = nullptr);

// Rewards that are larger than expected are shown with their bonus first, the rest on plain cards.
void ShowRewardsWithBonus(GlobalContext& context, CurrencyList currencies, const CurrencyList& expected,
                          Action whenSeen);

// Cards and their chests are a feature of their own: src/start/Services.cpp names what opens them.
using OpenChests = void (*)(GlobalContext& context, std::vector<std::string> gachaIds, Action whenOver);
void OpenRewardedChestsBy(OpenChests open);

// An event's rewards fly out of its button.
struct EventRewards {
    CurrencyList currencies = {}, bonuses = {};
    HeldBack heldBack = {};
    std::vector<std::string> gachaIds = {};
    Vec2 metaGameButtonPosition = {};
};
Routine UntilEventRewardsSeen(Ref<GlobalContext> context, EventRewards rewards);
