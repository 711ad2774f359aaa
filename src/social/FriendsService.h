// The player's friends in the game.
#pragma once

class GlobalContext;

class FriendsService {
public:
    explicit FriendsService(GlobalContext&) {}
};
