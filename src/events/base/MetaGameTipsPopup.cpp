#include "events/base/MetaGameTipsPopup.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/ui/Widgets.h"
#include "schema/events.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"

UI_TEMPLATE(MetaGameTipsPopup, tips, picture, tipClausePrefix)

void MetaGameTipsPopup::Init() {
    ShowTips(tipClausePrefix);
}
std::string MetaGameTipsPopup::TipsOf(const MetaGameTemplate& event) {
    static const std::map<std::string, std::string> named = {{"FruitLotto", "FruitLottoTournament_InfoText_"},
                                                             {"LunarNewYear", "LunarNewYear_Info_"},
                                                             {"PickOrBank", "PickOrBankInfoPopup_Tip_"},
                                                             {"ScratchFlurry", "ScratchCardInfoText_"}};
    const auto found = named.find(event.id.str());
    return found == named.end() ? event.id + "_Tip_" : found->second;
}
void MetaGameTipsPopup::Init(const MetaGameTemplate& event) {
    ShowTips(TipsOf(event));
    if (picture) globalContext->uiService->SetMetaGamePicture(event, *picture.get());
}
void MetaGameTipsPopup::ShowTips(const std::string& prefix) {
    std::string tip;
    const size_t first = globalContext->localisation->TryGetTranslation(prefix + "0", tip) ? 0 : 1;
    for (size_t i = 0; i < tips.size(); ++i) {
        tip.clear();
        const std::string key = prefix + std::to_string(first + i);
        const bool exists = globalContext->localisation->TryGetTranslation(key, tip);
        tips[i]->SetText(tip);
        tips[i]->object->Parent()->SetActive(exists);  // with its number
    }
}
