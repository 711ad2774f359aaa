#include "social/base/PromptNews.h"

static NewsPrompter newsPrompter = nullptr;

void PromptNewsBy(NewsPrompter prompter) {
    newsPrompter = prompter;
}
void PromptNews(GlobalContext& context, const EventInfo& event, bool evenAfterAnother) {
    newsPrompter(context, event, evenAfterAnother);
}
