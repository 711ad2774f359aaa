#include "events/base/MetaGameTipsPopup.h"

#include "engine/ui/Widgets.h"
#include "ui/RootUI.h"

UI_TEMPLATE(MetaGameTipsPopup, tips, tipClausePrefix)

void MetaGameTipsPopup::Show(GlobalContext& context, const std::string& templatePath, const Action& whenClosed) {
    auto* popup = context.rootUI->ShowPopupImmediate<MetaGameTipsPopup>(templatePath);
    if (!popup) return whenClosed();
    popup->Init();
    popup->AddCloseAction(whenClosed);
}
void MetaGameTipsPopup::Init() {
    for (size_t i = 0; i < tips.size(); ++i) tips[i]->SetText(Translate(tipClausePrefix + std::to_string(i + 1)));
}
