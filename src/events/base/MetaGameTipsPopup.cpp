#include "events/base/MetaGameTipsPopup.h"

#include "app/LocalisationRepository.h"
#include "engine/ui/Widgets.h"
#include "ui/RootUI.h"

UI_TEMPLATE(MetaGameTipsPopup, tips, tipClausePrefix)

void MetaGameTipsPopup::Init(const std::string& prefix) {
    for (size_t i = 0; i < tips.size(); ++i) {
        std::string tip;
        const std::string key = (prefix.empty() ? tipClausePrefix : prefix) + std::to_string(i + 1);
        const bool exists = globalContext->localisation->TryGetTranslation(key, tip);
        tips[i]->SetText(tip);
        tips[i]->object->Parent()->SetActive(exists);  // with its number
    }
}
