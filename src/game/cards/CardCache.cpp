#include "game/cards/CardCache.h"

#include <algorithm>

#include "app/GlobalContext.h"
#include "app/LocalPlayerDataStore.h"
#include "config/CardSetTemplate.h"
#include "config/GameConfig.h"
#include "config/GameConfigHandler.h"
#include "engine/core/Contains.h"
#include "model/PlayerCurrencyService.h"

void CardCache::Init(GlobalContext& context) {
    configHandler = context.gameConfigHandler.get();
    routineRunner = context.coroutineRepository.get();
    localPlayerDataStore = context.localPlayerDataStore.get();
    context.onRecordReplaced.Add({&context, [this, &context](bool) { LoadCardCache(*context.player->coreInfo); }});
}

int CardCache::GetStars(const CurrencyTemplate& card) {
    return static_cast<int>(card.rarity) + 1;
}

// The counts are the record's as of now; what changes while the sets are gone through comes on top.
void CardCache::LoadCardCache(const PlayerCoreTO& core) {
    loading.Stop();
    cardSetProgress.clear();
    card_CardSetPairs.clear();
    m_playerCardCurrencies.clear();
    m_initialized = false;
    isLoaded = true;
    for (const CurrencyAmount& card : core.lessUsedCurrencies) {
        m_playerCardCurrencies[card.currencyTemplateId.str()] = card.amount;
    }
    loading = routineRunner->StartRoutine(LoadCardCacheRoutine(m_playerCardCurrencies));
}

Routine CardCache::LoadCardCacheRoutine(Counts owned) {
    const GameConfig& config = configHandler->Config();  // configurations are kept as long as the game runs
    for (const CardSetTemplate& set : config.cardSets) {
        int different = 0;
        for (const auto& id : set.currencyTemplateIds) {
            const auto card = owned.find(id.view());
            const int64_t copies = card == owned.end() ? 0 : card->second;
            if (copies > 0) ++different;
            card_CardSetPairs[id.str()] = set.cardSetId.str();
        }
        cardSetProgress[set.cardSetId.str()] += different;
        co_await NextFrame{};
    }
    m_initialized = true;
}

void CardCache::UpdateCardCache(const CurrencyList& currencies, bool topup) {
    for (const CurrencyAmount& currency : currencies) UpdateCardCache(currency, topup, true);
}

void CardCache::UpdateCardCache(const CurrencyAmount& currency, bool topup, bool recordAsNewIfPossible) {
    const GameConfig& config = configHandler->Config();
    if (!isLoaded || !PlayerCurrencyServiceV2::IsCardCurrency(currency, config)) return;
    const std::string id = currency.currencyTemplateId.str();
    int64_t& copies = m_playerCardCurrencies[id];
    const bool wasOwned = copies > 0;
    copies = std::max<int64_t>(copies + (topup ? currency.amount : -currency.amount), 0);
    const bool isOwned = copies > 0;
    if (isOwned == wasOwned) return;
    const CardSetTemplate* set = GetCardSetForCard(id);
    if (!set) return;
    cardSetProgress[set->cardSetId.str()] += isOwned ? 1 : -1;
    if (isOwned && recordAsNewIfPossible) localPlayerDataStore->RecordNewCard(set->cardSetId, id);
}

int64_t CardCache::GetCopies(std::string_view cardId) const {
    const auto card = m_playerCardCurrencies.find(cardId);
    return card == m_playerCardCurrencies.end() ? 0 : card->second;
}

int64_t CardCache::duplicateCardStars() const {
    int64_t stars = 0;
    for (const auto& [id, copies] : m_playerCardCurrencies) {
        const CurrencyTemplate* card = copies > 1 ? configHandler->Config().GetCurrencyById(id) : nullptr;
        if (card) stars += (copies - 1) * GetStars(*card);
    }
    return stars;
}

int CardCache::GetCardSetProgress(std::string_view cardSetId) const {
    const auto progress = cardSetProgress.find(std::string(cardSetId));
    return progress == cardSetProgress.end() ? 0 : progress->second;
}
bool CardCache::IsComplete(const CardSetTemplate& set) const {
    return GetCardSetProgress(set.cardSetId) == static_cast<int>(set.currencyTemplateIds.size());
}

std::string CardCache::GetCardSetIdForCard(std::string_view currencyTemplateId) const {
    const CardSetTemplate* set = GetCardSetForCard(currencyTemplateId);
    return set ? set->cardSetId.str() : std::string();
}

const CardSetTemplate* CardCache::GetCardSetForCard(std::string_view currencyTemplateId) const {
    const GameConfig& config = configHandler->Config();
    const auto known = card_CardSetPairs.find(std::string(currencyTemplateId));
    if (m_initialized && known != card_CardSetPairs.end()) {
        if (const CardSetTemplate* set = config.GetCardSetById(known->second)) return set;
    }
    for (const CardSetTemplate& set : config.cardSets) {
        if (Contains(set.currencyTemplateIds, currencyTemplateId)) return &set;
    }
    return nullptr;
}
