#include "game/board/CratesRemovedPopup.h"

#include <ranges>

#include "app/LocalisationRepository.h"
#include "app/TextFormatSettings.h"
#include "config/GameConfig.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "ui/DialogQueue.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/widgets/lists/ScrollItemManager.h"

UI_TEMPLATE(CratesRemovedPopupIcon, image)
UI_TEMPLATE(CratesRemovedPopup, metaGameIcons, metaGamesEndedText, cratesRemovedText, crateNumberTextMaterial,
            maxMetaGameIcons)

void CratesRemovedPopup::AddToQueue(GlobalContext& context, Shared<CrateCleanResult> result) {
    if (!result || result->removedCrateAmount <= 0) return;
    const auto open = [&context, result](const Action& whenClosed) {
        auto* popup = context.rootUI->Open<CratesRemovedPopup>(*result);
        if (popup) popup->AddCloseAction(whenClosed);
    };
    context.dialogQueue->AddPopupToQueueForPage({&context, open}, MainDialogPageType::Merge);
}

void CratesRemovedPopup::Init(const CrateCleanResult& result) {
    const auto& events = result.affectedInactiveMetaGameIds;
    const auto shown = events | std::views::take(maxMetaGameIcons);
    ShowEach(metaGameIcons, shown, [this](CratesRemovedPopupIcon& icon, std::string_view eventId) {
        const MetaGameTemplate* event = globalContext->Config().GetMetaGameById(eventId);
        icon.image->object->SetActive(event && globalContext->uiService->SetMetaGameIcon(*event, *icon.image));
    });
    const LocalisationRepository& texts = *globalContext->localisation;
    const auto ended = static_cast<int64_t>(events.size());
    const int64_t removed = result.removedCrateAmount;
    metaGamesEndedText->SetText(texts.GetQuantityDependentTranslation("CrateCleanPopup_MetaGamesEnded", ended));
    const std::string number =
        TextFormatSettings::ApplyMaterialToText(CurrencyHelper::FormatCurrencyAmount(removed), crateNumberTextMaterial);
    cratesRemovedText->SetText(
        FormatText(texts.GetQuantityDependentTranslation("CrateCleanPopup_CratesRemoved", removed), {Markup{number}}));
}
