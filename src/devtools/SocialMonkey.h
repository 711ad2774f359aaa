// Does nothing but what players do with each other: sends, takes and asks for gifts, cards, hugs and help, talks,
// donates, buys in the tribe's market, befriends and opens boards, with a server that is late, refuses or says nothing.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "offline/Notifications.h"

class GameRun;

// The server that it has to do with: the offline game's, or one behind a network.
struct SocialServer {
    enum class Mood { Well, Late, Refuses, Silent };
    std::function<void(Mood mood)> setMood;
    std::function<void(int what)> letOthersAct;  // any number: somebody writes, gives, asks or applies
    // Changes the player's record as if it had always been so, on both sides where there are two.
    std::function<void(const std::function<void(PlayerTO&)>& change)> give;
    // Once all is quiet: what was lost or doubled, if anything.
    std::function<std::string()> check;
};

// Something that another player does unasked, by its number; null: it does not fit now.
Shared<SentNotification> SomebodyActs(OfflineGame& game, int what);

// Plays from the main screen on. Returns the first thing that went wrong, with what was done just before.
std::string LetMonkeySocialise(GameRun& run, uint64_t seed, double seconds, const SocialServer& server);
// Plays from the login on, offline. The record on the device must have all that the player sees.
std::string LetMonkeySocialise(GameRun& run, uint64_t seed, double seconds);
