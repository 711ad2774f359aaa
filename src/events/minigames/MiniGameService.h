// Tickets and state of the mini games.
#pragma once

class GlobalContext;

class MiniGameService {
public:
    explicit MiniGameService(GlobalContext&) {}
};
