// What many screens ask about the player's cards: how many copies there are of each, which set a card belongs to, how
// far a set is, and what the spare copies are worth in trades. Built after each login, a set a frame; whoever changes
// cards in the player's record tells it here, too.
//
//     cardCache->UpdateCardCache(response->currencies, true);  // after they were credited
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

#include "config/CurrencyList.h"
#include "engine/core/Ref.h"
#include "engine/core/Routine.h"
#include "schema/currency.h"
#include "schema/forward/chests.h"
#include "schema/player.h"

class BackEndServiceCommand;
class CardSlot;
class GameConfigHandler;
class GlobalContext;
class LocalPlayerDataStore;

class CardCache {
public:
    void Init(GlobalContext& context);
    void LoadCardCache(const PlayerCoreTO& core);

    // Other currencies than cards are passed over. A card that is new to the player can be marked so in the album.
    void UpdateCardCache(const CurrencyAmount& currency, bool topup, bool recordAsNewIfPossible);
    void UpdateCardCache(const CurrencyList& currencies, bool topup);

    int GetCardSetProgress(std::string_view cardSetId) const;  // how many different cards of it the player owns
    bool IsComplete(const CardSetTemplate& set) const;
    std::string GetCardSetIdForCard(std::string_view currencyTemplateId) const;  // empty: in none
    const CardSetTemplate* GetCardSetForCard(std::string_view currencyTemplateId) const;

    using Counts = std::map<std::string, int64_t, std::less<>>;
    const Counts& playerCardCurrencies() const { return m_playerCardCurrencies; }
    int64_t GetCopies(std::string_view cardId) const;
    bool initialized() const { return m_initialized; }

    // What the server has been asked for in return for a wild card, and who is told of its answer.
    struct WildCardTrade {
        std::weak_ptr<BackEndServiceCommand> command;
        Ref<CardSlot> slot;
    };
    std::map<std::string, WildCardTrade, std::less<>> wildCardTrades;  // by the card

    int64_t duplicateCardStars() const;                 // of all spare copies
    static int GetStars(const CurrencyTemplate& card);  // by its rarity

private:
    Routine LoadCardCacheRoutine(Counts owned);

    GameConfigHandler* configHandler = nullptr;
    RoutineOwner* routineRunner = nullptr;
    LocalPlayerDataStore* localPlayerDataStore = nullptr;

    std::unordered_map<std::string, int> cardSetProgress;
    std::unordered_map<std::string, std::string> card_CardSetPairs;
    Counts m_playerCardCurrencies;
    bool isLoaded = false, m_initialized = false;
    RoutineHandle loading;
};
