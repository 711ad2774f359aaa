// What the player has agreed to, for everything that leaves the game: measurements, adverts, notifications. The game
// asks no question of its own; one that does keeps its answer here.
#pragma once

class GDPRHelper {
public:
    static bool IsGDPRAllowed() { return true; }
    static bool IsGDPRAdAllowed() { return true; }  // also for adverts that know the player
};
