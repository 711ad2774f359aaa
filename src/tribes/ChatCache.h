// Messages of the tribe and of friends.
#pragma once

class GlobalContext;

class ChatCache {
public:
    explicit ChatCache(GlobalContext&) {}
};
