// What begins anew with each day of the server, and with each period of the tribe's market, wish tree and tournament.
// The game and the server both bring the record up to date by it: the game as long as it runs, the server with every
// request.
#pragma once

#include "engine/core/Callback.h"
#include "model/Effects.h"
#include "schema/model_types.h"

int64_t EndOfDay(int64_t nowMs);  // its last second

void BeginDayWhenDue(const RecordNow& record);

// The tribe's wish tree: when its time is up a new one grows, with all gifts still to be reached and claimed.
int64_t EndOfWishTree(const TribeTO& tribe, const GameConfig& config);
Event<const PlayerTO&>& WishTreeOver();  // just before: the last chance to claim what it still holds

// Begins to count anew what the player gains for the tribe, when a day or seven days are over.
void BeginCounts(TribeMemberTO& own, int64_t nowMs);

// Energy and slot spins gather by themselves, up to a limit. TakeFree gives what has gathered in whole periods since it
// was last called. The server hears only that something was taken, so both are taken whenever they are due.
bool IsFreeDue(CurrencyType energyOrSpins, const RecordNow& record);
int64_t TakeFree(CurrencyType energyOrSpins, const RecordNow& record);
int64_t TakeFreeIfDue(CurrencyType energyOrSpins, const RecordNow& record);
// At a login: the period that has begun while the game was closed goes on, or each start would take a part of it.
void TakeFreeOfAbsence(CurrencyType energyOrSpins, const RecordNow& record);

// A count with a daily limit. It is up to date once BeginDayWhenDue was called.
struct DailyCount {
    int32_t& done;
    int64_t& untilMs;
};
DailyCount CardRequestsToFriends(PlayerTO& player);
DailyCount RequestsToTribe(PlayerTO& player, TribeChatType kind, const protobuf::Str& eventId, int64_t nowMs);
int32_t RequestedFromTribe(PlayerTO& player, TribeChatType kind, const protobuf::Str& eventId, int64_t nowMs);
void CountMarketPurchase(PlayerCoreTO& core, const protobuf::Str& id, int32_t amount);
SocialGiftDailyInfo& GiftsToday(PlayerTO& player, CurrencyType kind);  // Energy, Cards or Pumpkin
