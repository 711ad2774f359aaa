// When the popup that explains an event last came, as this device remembers it.
#pragma once

#include <cstdint>

#include "schema/forward/events.h"

class GlobalContext;

namespace EventPopups {

// Whether it is due to open by itself, once in each run. Events of the first sequence are shown by lessons.
bool ShouldAutomaticallyShowMetaPopup(const MetaGameTemplate& event, const GlobalContext& context);
bool HasShownPopupThisWeek(const MetaGameTemplate& event, const GlobalContext& context);
int64_t LastPopupTime(const MetaGameTemplate& event, const GlobalContext& context);  // 0: never
void NotePopup(const MetaGameTemplate& event, const GlobalContext& context);         // it is shown now
bool IsAutomaticPopupCooldownOver(const MetaGameTemplate& event, const GlobalContext& context);

}  // namespace EventPopups
