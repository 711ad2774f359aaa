#include "events/collection/ChestRewardMetaGameDialog.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "app/TimeFormatHelper.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/collection/CollectionPopups.h"
#include "model/MetaGameService.h"

UI_TEMPLATE(ChestRewardMetaGameDialog, titleFormatter, descriptionFormatter, confirmButton, closeButton, titleText,
            endTimeText, subHeading, chestRewardsDescription, betRewardText)

void ChestRewardMetaGameDialog::Init(const ChestRewardsMetaGameTemplate& event) {
    endTime = MetaGameService::GetEndTime(*globalContext->player, globalContext->Config(), event,
                                          globalContext->serverTime->NowMs());
    confirmButton->SetLabelText(Translate("MetaGame_ConfirmButton"));
    confirmButton->SetAction<&ChestRewardMetaGameDialog::Close>(this);
    closeButton->SetAction<&ChestRewardMetaGameDialog::Close>(this);
    titleText->SetText(
        titleFormatter.GetFormattedString(globalContext->localisation->GetMetaGameName(event.nameTextId)));
    subHeading->SetText(Translate("ChestRewards_Subheading"));
    betRewardText->SetText(Translate("MetaGame_BetMore"));
    chestRewardsDescription->SetText(descriptionFormatter.GetFormattedString(
        Translate(event.nameTextId + "_CollectInstruction", CardFlurryMetaGamePopup::MoreInChests(event))));
}

void ChestRewardMetaGameDialog::OnFrame(float) {
    if (globalContext->serverTime->NowMs() > endTime) return Close();
    if (!endTimeText) return;
    endTimeText.get()->SetText(Translate(
        "Standard_EndsIn",
        TimeFormatHelper::FormatRemainingTime(endTime, *globalContext->serverTime, *globalContext->localisation, 2)));
}
