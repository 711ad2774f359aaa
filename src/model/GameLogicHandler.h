// The rules that change the player's record at once: building, fixing, energy, shields.
#pragma once

class GlobalContext;

class GameLogicHandler {
public:
    explicit GameLogicHandler(GlobalContext&) {}
};
