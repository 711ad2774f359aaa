// The Snow Trail.
#include "devtools/LookSamples.h"
#include "events/base/BaseMetaGamePopup.h"
#include "schema/config.h"

LOOK_SAMPLE(SnowTrail, "UI/MetaGame/ChristmasEventMetaGamePopup", [](GlobalContext& context, const std::string&) {
    ShowEventPopup(context, *context.Config().GetMetaGameById("Christmas"), {});
})
