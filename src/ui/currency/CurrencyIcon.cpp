#include "ui/currency/CurrencyIcon.h"

#include "app/GlobalContext.h"
#include "config/GameConfigConstants.h"
#include "engine/scene/Object.h"
#include "engine/ui/Widgets.h"
#include "schema/config.h"
#include "schema/currency.h"
#include "ui/UIService.h"

Sprite CurrencyIcon(const GlobalContext& context, const CurrencyTemplate& currency) {
    using namespace GameConfigConstants;
    const std::string name = currency.iconName.str();
    const Sprite common = context.uiService->LoadSpriteFromSheet(CurrencyIconSheetName, name);
    return common ? common : context.uiService->LoadSpriteFromSheet(LottoCurrencyIconSheetName, name);
}

bool ShowsCurrency(const GlobalContext& context, const Object& element, std::string_view currencyId) {
    const CurrencyTemplate* known = context.player ? context.Config().GetCurrencyById(currencyId) : nullptr;
    if (!known) return false;
    const std::string icon = known->iconName.str(), smallIcon = "inventory_" + icon;
    std::vector<const Image*> images;
    std::vector<const Text*> texts;
    element.CollectInChildren(images);
    element.CollectInChildren(texts);
    return std::ranges::any_of(images,
                               [&](const Image* image) {
                                   const Sprite& sprite = image->GetSprite();
                                   return sprite && (sprite->name == icon || sprite->name == smallIcon);
                               }) ||
           std::ranges::any_of(texts,
                               [&](const Text* text) { return text->GetText().find(icon + ">") != std::string::npos; });
}
