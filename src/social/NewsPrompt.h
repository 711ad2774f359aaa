// What has just happened passes by on the main screen. The news keep it: model/News.h.
#pragma once

#include "schema/friends.h"

class GlobalContext;

void PromptNews(GlobalContext& context, const EventInfo& event);  // as soon as there is a main screen
