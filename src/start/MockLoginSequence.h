// Logs in offline: starts the offline game service, takes the player's record from the device, or a new player's from
// the build, and opens the main screen.
#pragma once

class GlobalContext;

void LoginOffline(GlobalContext& context);
