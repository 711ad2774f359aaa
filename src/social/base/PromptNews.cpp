#include "social/base/PromptNews.h"

static NewsPrompter newsPrompter = nullptr;

bool PromptNewsBy(NewsPrompter prompter) {
    newsPrompter = prompter;
    return true;
}
void PromptNews(GlobalContext& context, const EventInfo& event, bool evenAfterAnother) {
    newsPrompter(context, event, evenAfterAnother);
}
