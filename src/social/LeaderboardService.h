// Ranks among friends, the country and the world.
#pragma once

class GlobalContext;

class LeaderboardService {
public:
    explicit LeaderboardService(GlobalContext&) {}
};
