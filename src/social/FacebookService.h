// The player's friends on the social network.
#pragma once

class GlobalContext;

class FacebookService {
public:
    explicit FacebookService(GlobalContext&) {}
};
