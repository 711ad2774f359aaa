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

// "$4.99", "4,99 zł", "¥600"
static bool IsMoney(std::string_view text) {
    constexpr std::string_view kSigns[] = {"$", "£", "¥", "€", "₩", "₹", "₽", "₺", "₫", "₱", "₪", "₴", "฿"};
    const auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
    const size_t mark = text.find_last_of(".,");
    const bool hasCents = mark != text.npos && std::ranges::count_if(text.substr(mark), isDigit) == 2;
    const auto isThere = [&](std::string_view sign) { return text.find(sign) != text.npos; };
    return hasCents || (std::ranges::any_of(text, isDigit) && std::ranges::any_of(kSigns, isThere));
}

bool ShowsPrice(const GlobalContext& context, const Object& element) {
    const CurrencyTemplate* gems = context.player ? context.Config().GetCurrencyById("Premium") : nullptr;
    const std::string icon = gems ? gems->iconName.str() : "?", smallIcon = "inventory_" + icon;
    std::vector<const Image*> images;
    std::vector<const Text*> texts;
    element.CollectInChildren(images);
    element.CollectInChildren(texts);
    return std::ranges::any_of(images,
                               [&](const Image* image) {
                                   const Sprite& sprite = image->GetSprite();
                                   return sprite && (sprite->name == icon || sprite->name == smallIcon);
                               }) ||
           std::ranges::any_of(texts, [&](const Text* text) {
               return text->GetText().find(icon + ">") != std::string::npos || IsMoney(text->GetText());
           });
}
