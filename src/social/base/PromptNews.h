// Fresh news pass by on the main screen. They are kept, too: model/News.h.
#pragma once

#include "schema/friends.h"

class GlobalContext;

// As soon as there is a main screen. Of gifts and messages soon after each other the first is enough, unless said so.
void PromptNews(GlobalContext& context, const EventInfo& event, bool evenAfterAnother = false);

// The news themselves are a feature of the game: src/start/Services.cpp names what prompts.
using NewsPrompter = void (*)(GlobalContext& context, const EventInfo& event, bool evenAfterAnother);
void PromptNewsBy(NewsPrompter prompter);
