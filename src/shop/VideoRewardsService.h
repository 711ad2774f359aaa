// Rewards for watching adverts.
#pragma once

class GlobalContext;

class VideoRewardsService {
public:
    explicit VideoRewardsService(GlobalContext&) {}
};
