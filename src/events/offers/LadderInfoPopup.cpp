#include "events/offers/LadderInfoPopup.h"

#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/MetaGameService.h"
#include "ui/widgets/displays/TimeDisplays.h"

UI_TEMPLATE(LadderInfoPopup, endTimeDisplay, confirmButton)

void LadderInfoPopup::Init(const LadderMetaGameTemplate& event) {
    title = globalContext->localisation->GetMetaGameName(event.nameTextId.str(), false);
    confirmButton->SetAction<&LadderInfoPopup::Close>(this);
    endTimeDisplay->Init(MetaGameService::GetEndTime(*globalContext->player, globalContext->Config(), event,
                                                     globalContext->serverTime->NowMs()),
                         *globalContext);
    endTimeDisplay->onTimeEnded.Set(Action::To<&LadderInfoPopup::Close>(this));
}
