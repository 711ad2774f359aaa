// Scratch cards: the server has drawn a card before its first field is scratched.
//
//     ScratchCards::Play(context, event);   // opens ScratchCardGameDialog, or deals the next card on it
#pragma once

#include "schema/event_games.h"
#include "schema/forward/shop.h"

class CurrencyDisplay;
class CustomButton;
class GlobalContext;

namespace ScratchCards {

int64_t Owned(const GlobalContext& context);
const InGameProduct* Offer(const GlobalContext& context, const ScratchCardMetaGameTemplate& event);  // null: none

// On a button that buys them first: how many, and for what.
void ShowOffer(GlobalContext& context, const InGameProduct& offer, CustomButton& button, CurrencyDisplay& cost);

// Without a card some are bought first. False: the player lacks the gems for them, and is shown the shop.
bool Play(GlobalContext& context, const ScratchCardMetaGameTemplate& event);

}  // namespace ScratchCards
