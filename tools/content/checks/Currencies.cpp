#include "../Checks.h"
#include "config/GameConfigConstants.h"
#include "schema/chests.h"
#include "schema/currency_types.h"

CONFIG_CHECK(Currencies) {
    // The cards of a set are drawn from its own sheet.
    std::map<std::string, std::string> sheets;
    for (const CardSetTemplate& set : config.cardSets) {
        for (const auto& card : set.currencyTemplateIds) sheets[card.str()] = set.spriteSheetName.str();
    }
    for (const CurrencyTemplate& currency : config.currencies) {
        At("currencies", currency.id);
        Need(!currency.iconName.empty(), "has no iconName");
        std::string sheet = GameConfigConstants::CurrencyIconSheetName;
        if (currency.currencyType == CurrencyType::LottoFruit ||
            currency.currencyType == CurrencyType::LottoVegetable) {
            sheet = GameConfigConstants::LottoCurrencyIconSheetName;
        }
        if (currency.currencyType == CurrencyType::Cards) {
            Need(sheets.contains(currency.id.str()), "is a card of no set: name it in cardSets");
            sheet = sheets[currency.id.str()];
        }
        if (!sheet.empty()) NeedSprite(sheet, currency.iconName);
        // Screens show those of the common sheet in four looks; AdChestReward stands for a chest.
        if (sheet == GameConfigConstants::CurrencyIconSheetName &&
            currency.currencyType != CurrencyType::AdChestReward) {
            for (const char* look : {"inventory_", "reward_", "bonus_"})
                NeedSprite(sheet, look + currency.iconName.str());
        }
        // A type's only currency, unless it has kinds, is looked up by the name of the type.
        const std::string type = protobuf::NameOf(currency.currencyType);
        Need(currency.id.str().starts_with(type) || currency.currencyType == CurrencyType::Cards,
             "has the currencyType " + type + ", so its id must begin with that");
    }
}
