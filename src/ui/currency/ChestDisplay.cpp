#include "ui/currency/ChestDisplay.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "schema/chests.h"
#include "ui/UIService.h"

UI_TEMPLATE(ChestDisplay, chestImage, amountText, chestNameText)

void ChestDisplay::Init(std::string_view chestId, int64_t amount, bool showSingleAmount) {
    const ChestTemplate* chest = globalContext->Config().GetChestById(chestId);
    object->SetActive(chest != nullptr);
    if (chest) Init(*chest, amount, showSingleAmount);
}

void ChestDisplay::Init(const ChestTemplate& chest, int64_t amount, bool showSingleAmount) {
    if (chestImage) {
        globalContext->uiService->SetSpriteImage("ChestsAndCardCommon", chest.shopSpriteName, *chestImage.get());
    }
    if (amountText) {
        const bool isWritten = amount > 1 || showSingleAmount;
        amountText.get()->SetText(isWritten ? CurrencyHelper::FormatCurrencyAmount(amount) : std::string());
    }
    if (chestNameText) {
        chestNameText.get()->SetText(Translate(LocalisationRepository::GetEnum(chest.chestType)));
    }
}
