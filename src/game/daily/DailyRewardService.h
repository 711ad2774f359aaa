// The reward for each day's first login.
#pragma once

class GameConfigHandler;

class DailyRewardService {
public:
    explicit DailyRewardService(GameConfigHandler&) {}
};
