#include "config/WildCards.h"

#include "config/GameConfig.h"

// Silver turns into uncommon and rare cards, bronze also into legendary ones.
static CurrencyRarity WildCardRarity(CurrencyRarity card) {
    switch (card) {
        case CurrencyRarity::Uncommon:
            return CurrencyRarity::Rare;
        case CurrencyRarity::Legendary:
            return CurrencyRarity::Common;
        default:
            return card;
    }
}

const CurrencyTemplate* WildCardFor(const CurrencyTemplate& card, const GameConfig& config) {
    for (const CurrencyTemplate* wildCard : config.GetSortedWildCards()) {
        if (wildCard->rarity == WildCardRarity(card.rarity)) return wildCard;
    }
    return nullptr;
}
