// Messages of the tribe and of friends.
#pragma once

class GlobalContext;

class ChatCache {
public:
    explicit ChatCache(GlobalContext&) {}

    void ClearCachedTribeTO() {}  // it keeps none yet: the player has left the tribe
};
