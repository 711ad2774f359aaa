// Popups of timed events.
#include "devtools/LookSamples.h"
#include "events/base/BaseMetaGamePopup.h"
#include "schema/config.h"

namespace {

const MetaGameTemplate& EventWithPopup(GlobalContext& context, std::string_view path) {
    for (const MetaGameTemplate& event : context.Config().metaGames) {
        if (path.ends_with("/" + event.dialogPrefabName.str())) return event;
    }
    throw std::logic_error("no event opens " + std::string(path));
}
void ShowPopupOfEvent(GlobalContext& context, const std::string& path) {
    ShowEventPopup(context, EventWithPopup(context, path), {});
}

}  // namespace

LOOK_SAMPLE(CandyMetaGamePopup, "UI/MetaGame/CandyMetaGamePopup", ShowPopupOfEvent)
