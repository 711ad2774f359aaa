#include "events/offers/LadderInfoPopup.h"

#include "app/LocalisationRepository.h"
#include "engine/ui/Button.h"
#include "events/base/EventRun.h"
#include "ui/widgets/displays/TimeDisplays.h"

UI_TEMPLATE(LadderInfoPopup, endTimeDisplay)

void LadderInfoPopup::Init(const LadderMetaGameTemplate& event) {
    title = globalContext->localisation->GetMetaGameName(event.nameTextId);
    endTimeDisplay->Init(EndOfRun(*globalContext, event), *globalContext);
    endTimeDisplay->onTimeEnded.Set(Action::To<&LadderInfoPopup::Close>(this));
}
