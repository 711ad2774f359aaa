// Other players whom the client has heard of.
#pragma once

class FacebookService;

class PlayerCache {
public:
    explicit PlayerCache(FacebookService&) {}
};
