// What the player does with pets, and asks about them. What pets themselves are and do: model/PetRules.h. With enough
// of what they have learnt they rise a level, one at a time.
//
// Operations that change something tell the server; a refusal has changed nothing.
#pragma once

#include <string_view>
#include <vector>

#include "config/CurrencyList.h"
#include "engine/core/Callback.h"
#include "model/PetRules.h"

class GlobalContext;

enum class UseManaPotionStatus { NoError, FreePotionNotAvailable, ManaAtMax, NotEnoughCurrency };
enum class UseXPPotionStatus { NoError, NotEnoughCurrency, PetAtMaxLevel };

class PetService : public PetRules {
public:
    using Pets = std::vector<Shared<PetTO>>;

    explicit PetService(GlobalContext& context) : globalContext(context) {}

    // ---- Which there are
    using PetRules::CreatePetTO, PetRules::GetPetId, PetRules::IsPetActive;
    Shared<PetTO> CreatePetTO(std::string_view petTemplateId) const;  // as it joins the player
    bool IsPetUnlocked(std::string_view petId, const PlayerTO& player) const;
    std::vector<const PetTemplate*> GetUnlockedPets(const PlayerCoreTO& core) const;  // by the land that unlocks them
    // By the land that unlocks them. One that the configuration no longer has takes no place.
    Pets GetSortedActivePets(const PlayerCoreTO& core) const;

    // ---- By what they do. Of several pets of a kind, the one that is unlocked first stands for all.
    template <class Kind>
    std::string_view GetPetId() const {  // empty: there is none
        return GetPetId(Kind::Info);
    }
    template <class Kind>
    bool IsPetActive(const PlayerTO& player) const {
        return IsPetActive(player, GetPetId<Kind>());
    }
    template <class Kind>
    bool IsPetActiveAndUsable(PlayerTO& player) const {
        return IsPetActive<Kind>(player) && DoesPetHaveEnoughManaAfterRefresh(GetPetId<Kind>(), player);
    }

    // ---- The active ones
    bool AvailableActivePetSlots(const PlayerCoreTO& core) const;
    bool AddActivePet(PlayerTO& player, std::string_view petId) const;
    bool ReplaceActivePet(PlayerTO& player, std::string_view petToAdd, std::string_view petToRemove) const;

    // ---- Mana. Asking for it gives an active pet what it has regained.
    void UpdatePetManaAmount(std::string_view petId, PlayerTO& player) const;
    using PetRules::DoesPetHaveEnoughManaAfterRefresh;
    bool DoesPetHaveEnoughManaAfterRefresh(std::string_view petId, PlayerTO& player) const;  // for one use
    bool AnyPetOutOfMana(PlayerTO& player) const;
    int64_t GetNextFreeManaTime(const PlayerTO& player) const;
    bool IsFreeManaAvailable(const PlayerTO& player) const;  // never for those who pay

    [[nodiscard]] UseManaPotionStatus UseManaPotion(PetTO& pet, PlayerTO& player, bool isFree) const;
    [[nodiscard]] UseXPPotionStatus UseXPPotion(PetTO& pet, PlayerTO& player, bool isSmall) const;

    // ---- Skills
    Event<const std::string&> onHasLearnt;  // a pet has risen a level by its work, where nobody was looking at it
    void TryLevelUpPet(std::string_view petId) const;  // afterwards, when the server has heard of the action
    void UpdatePets(PlayerTO& player, const protobuf::MessageList<PetTO>& fromServer) const;
    int64_t GetQuestBonusCoins(const CurrencyList& rewards, std::string_view petId) const;

private:
    std::string_view GetPetId(const protobuf::ClassInfo& kind) const;
    const PetLevelMatrix* NextLevel(const PetTO& pet) const;  // null: it is at the highest
    bool LevelUpIfDue(PetTO& pet) const;
    void LearnFromWork(PetTO& pet) const;
    void SetActivePets(const PlayerTO& player, std::string_view added, std::string_view removed) const;

    GlobalContext& globalContext;
};
