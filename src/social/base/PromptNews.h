// What has just happened passes by on the main screen. The news keep it: model/News.h.
#pragma once

#include "schema/friends.h"

class GlobalContext;

// As soon as there is a main screen. Of gifts and messages soon after each other the first is enough, unless said so.
void PromptNews(GlobalContext& context, const EventInfo& event, bool evenAfterAnother = false);

// The news themselves are a feature of the game, which says at the start of the program how it prompts.
using NewsPrompter = void (*)(GlobalContext& context, const EventInfo& event, bool evenAfterAnother);
bool PromptNewsBy(NewsPrompter prompter);
