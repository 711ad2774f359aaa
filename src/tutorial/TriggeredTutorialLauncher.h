// Starts a lesson when the player first meets what it explains.
#pragma once

class GlobalContext;

class TriggeredTutorialLauncher {
public:
    explicit TriggeredTutorialLauncher(GlobalContext&) {}
};
