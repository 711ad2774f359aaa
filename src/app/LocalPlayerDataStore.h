// What only this device needs to know of the player: which cards and pets are still new to them, when the popup of an
// event last came by itself, which asset bundles are here. The server never sees it. The lists of new cards and
// pets are saved by themselves with the next frame; after any other change call SaveFile.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "codec/Containers.h"
#include "config/CurrencyList.h"
#include "schema/device_files.h"
#include "schema/forward/chests.h"
#include "schema/forward/player.h"

class LocalPlayerDataStore {
public:
    using CardSets = protobuf::Table<protobuf::Str, CardSetTemplate>;  // of the configuration

    LocalPlayerDataStore();
    LocalPlayerDataStore(const LocalPlayerDataStore&) = delete;
    ~LocalPlayerDataStore();

    void LoadFile();
    void SaveFile() const;
    void SaveIfChanged();
    void SetPlayer(const protobuf::Str& playerId);  // for another player everything is new
    // Finds what a login brings beyond what the player had when the game last waited for an answer: it is still unseen.
    void FindUnseen(const PlayerCoreTO& core);
    void ForgetUnseen();  // the player has played on another device since, and has seen it there
    CurrencyList unseen;

    void RecordNewCard(std::string_view cardSetId, std::string_view cardId);
    void ClearNewCardsForCardSet(std::string_view cardSetId) { isChanged |= localData->albumData.Erase(cardSetId); }
    // Those that the set still has; none when no card of it was ever recorded.
    std::optional<std::vector<std::string>> GetNewCardsForCardSet(std::string_view cardSetId,
                                                                  const CardSets& cardSets) const;
    int GetNewCardCount(const CardSets& cardSets) const;

    int GetNewPetCount() const { return static_cast<int>(localData->newPetData.size()); }
    bool HasPetData(std::string_view petId) const;
    void AddNewPets(const std::vector<std::string>& petIds);
    void RemoveNewPet(std::string_view petId);

    void UpdateBundleVersion(const std::string& id, int version);

    Shared<LocalPlayerData> localData;  // never empty

    static LocalPlayerDataStore* instance;  // the latest, for those without the service context

private:
    bool isChanged = false;
};
