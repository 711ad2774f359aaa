#include "events/offers/LadderInfoPopup.h"

#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/MetaGameService.h"
#include "ui/widgets/displays/TimeDisplays.h"

UI_TEMPLATE(LadderInfoPopup, explanationText, prizeLabel, endTimeDisplay, confirmButton)

void LadderInfoPopup::Init(const LadderMetaGameTemplate& event) {
    title = globalContext->localisation->GetMetaGameName(event.nameTextId.str(), false);
    explanationText->SetText(Translate("LadderMetaGame_Explanation"));
    prizeLabel->SetText(Translate("MetaGame_CollectPrizes"));
    confirmButton->SetLabelText(Translate("MetaGame_ConfirmButton"));
    confirmButton->SetAction<&LadderInfoPopup::Close>(this);
    endTimeDisplay->Init(MetaGameService::GetEndTime(*globalContext->player, globalContext->Config(), event,
                                                     globalContext->serverTime->NowMs()),
                         *globalContext);
    endTimeDisplay->onTimeEnded.Set(Action::To<&LadderInfoPopup::Close>(this));
}
