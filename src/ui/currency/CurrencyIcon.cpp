#include "ui/currency/CurrencyIcon.h"

#include "app/GlobalContext.h"
#include "config/GameConfigConstants.h"
#include "schema/currency.h"
#include "ui/UIService.h"

Sprite CurrencyIcon(const GlobalContext& context, const CurrencyTemplate& currency) {
    using namespace GameConfigConstants;
    const std::string name = currency.iconName.str();
    const Sprite common = context.uiService->LoadSpriteFromSheet(CurrencyIconSheetName, name);
    return common ? common : context.uiService->LoadSpriteFromSheet(LottoCurrencyIconSheetName, name);
}
