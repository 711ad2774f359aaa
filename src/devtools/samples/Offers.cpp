#include "codec/Codec.h"
#include "config/GameConfig.h"
#include "devtools/LookSamples.h"
#include "events/offers/LadderInfoPopup.h"
#include "events/offers/LadderMetaGameDialog.h"
#include "model/MetaGameService.h"

static const LadderMetaGameTemplate& SampleLadder(const GlobalContext& context) {
    return *MetaGameService::GetFirstMetaGameTemplateOfType<LadderMetaGameTemplate>(context.Config());
}
LOOK_SAMPLE(Ladder, "UI/MetaGame/LadderMetaGameDialog", [](GlobalContext& context, const std::string& path) {
    context.rootUI->ShowDialogByDefault<LadderMetaGameDialog>(path)->Init(SampleLadder(context), {}, {});
})
LOOK_SAMPLE(LadderInfo, "UI/MetaGame/LadderInfoPopup", [](GlobalContext& context, const std::string& path) {
    context.rootUI->ShowPopupImmediate<LadderInfoPopup>(path)->Init(SampleLadder(context));
})
