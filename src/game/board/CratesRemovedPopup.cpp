#include "game/board/CratesRemovedPopup.h"

#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "ui/DialogQueue.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"

UI_TEMPLATE(CratesRemovedPopupIcon, image)
UI_TEMPLATE(CratesRemovedPopup, metaGameIcons, metaGamesEndedText, cratesRemovedText, closeButton, maxMetaGameIcons)

void CratesRemovedPopup::AddToQueue(GlobalContext& context, Shared<CrateCleanResult> result) {
    if (!result || result->removedCrateAmount <= 0) return;
    const auto open = [&context, result](const Action& whenClosed) {
        auto* popup = context.rootUI->Open<CratesRemovedPopup>(*result);
        if (popup) popup->AddCloseAction(whenClosed);
    };
    context.dialogQueue->AddPopupToQueueForPage({&context, open}, MainDialogPageType::Merge);
}

void CratesRemovedPopup::Init(const CrateCleanResult& result) {
    closeButton->SetAction<&CratesRemovedPopup::Close>(this);
    const auto& events = result.affectedInactiveMetaGameIds;
    metaGameIconManager = ScrollItemManager<CratesRemovedPopupIcon>(metaGameIcons);
    metaGameIconManager.GetScrollItems(std::min(static_cast<int>(events.size()), maxMetaGameIcons));
    for (int i = 0; i < metaGameIconManager.numActiveItems(); ++i) {
        const auto number = static_cast<size_t>(i);
        const MetaGameTemplate* event = globalContext->Config().GetMetaGameById(events[number]);
        Image& icon = *metaGameIcons[number]->image;
        icon.object->SetActive(event && globalContext->uiService->SetMetaGameIcon(*event, icon));
    }
    const LocalisationRepository& texts = *globalContext->localisation;
    const auto ended = static_cast<int64_t>(events.size());
    const int64_t removed = result.removedCrateAmount;
    metaGamesEndedText->SetText(texts.GetQuantityDependentTranslation("CrateCleanPopup_MetaGamesEnded", ended));
    cratesRemovedText->SetText(
        FormatText(texts.GetQuantityDependentTranslation("CrateCleanPopup_CratesRemoved", removed),
                   {CurrencyHelper::FormatCurrencyAmount(removed)}));
}
