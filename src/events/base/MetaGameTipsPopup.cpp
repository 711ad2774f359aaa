#include "events/base/MetaGameTipsPopup.h"

#include "engine/ui/Widgets.h"
#include "ui/RootUI.h"

UI_TEMPLATE(MetaGameTipsPopup, tips, tipClausePrefix)

void MetaGameTipsPopup::Show(GlobalContext& context, const std::string& templatePath) {
    if (auto* popup = context.rootUI->ShowPopupImmediate<MetaGameTipsPopup>(templatePath)) popup->Init();
}
void MetaGameTipsPopup::Init() {
    for (size_t i = 0; i < tips.size(); ++i) tips[i]->SetText(Translate(tipClausePrefix + std::to_string(i + 1)));
}
