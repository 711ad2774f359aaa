// What has just happened: into the player's news, and past them on the main screen.
#pragma once

#include "schema/friends.h"

class GlobalContext;

// False: the news tell of that notification already. After a new login the server repeats what was not answered.
bool AddNews(GlobalContext& context, const Shared<EventInfo>& event);
void PromptNews(GlobalContext& context, const EventInfo& event);  // as soon as there is a main screen
