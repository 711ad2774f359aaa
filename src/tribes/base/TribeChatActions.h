// What members of a tribe do for it and for each other: greet it once a day, give away a card to spare, help with an
// event. Each brings tribe coins and makes the tribe grow.
#pragma once

#include <string>

#include "config/CurrencyList.h"
#include "schema/tribe.h"

class GlobalContext;

namespace TribeChatActions {

bool CanCheckIn(const GlobalContext& context);
CurrencyList CheckIn(GlobalContext& context);  // credited already; none: nothing has happened

bool IsShown(const TribeChatTO& chat);  // false: its kind is no longer in the game

// Counts the request, as only so many are allowed a day.
void NoteAsked(GlobalContext& context, const TribeChatTO& own, std::string_view tribeId);

// Requests. A member's own, one that is over, and one that the player has answered cannot be answered.
bool IsRequest(const TribeChatTO& chat);
bool IsOver(const GlobalContext& context, const TribeChatTO& chat);
bool HasHelped(const GlobalContext& context, const TribeChatTO& chat);
bool IsFulfilled(const GlobalContext& context, const TribeChatTO& chat);
bool CanAnswer(const GlobalContext& context, const TribeChatTO& chat);
int64_t SpareCopies(const GlobalContext& context, const TribeChatTO& chat);

CurrencyList Answer(GlobalContext& context, const TribeChatTO& chat);  // a card, or help with an event

}  // namespace TribeChatActions
