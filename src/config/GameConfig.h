// The configuration: lands, items, prices, rewards, events. Its tables (src/schema/config.proto) are fields; look-ups
// find an entry by id or land:
//
//     const PetTemplate* pet = globalContext->Config().GetPetById("puffin");  // null: there is none
//
// An entry lives as long as the configuration, which may be another one tomorrow.
//
// A matrix has a row for a land and those after it, up to its next row: what a chest costs on land 7 stands under land
// 5 when 6 and 7 have no row of their own.
#pragma once

#include <string_view>
#include <vector>

#include "codec/Containers.h"
#include "codec/Descriptor.h"
#include "config/CurrencyList.h"
#include "schema/forward/config.h"
#include "schema/forward/config_types.h"

namespace tallowbay::gameconfig {

class GameConfig : public protobuf::Message {
public:
    const CurrencyTemplate* GetCurrencyById(std::string_view templateId) const;
    const AdsWatchingProduct* GetAdsWAtchingProductById(std::string_view templateId) const;
    const CurrencyAdReward* GetCurrencyAdRewardById(std::string_view templateId) const;
    const ChestTemplate* GetChestById(std::string_view chestId) const;
    const CardSetTemplate* GetCardSetById(std::string_view templateId) const;
    const BundleProduct* GetBundleById(std::string_view productId) const;
    const InGameCurrencyBundleProduct* GetInGameCurrencyBundleById(std::string_view productId) const;
    const IAPProduct* GetIAPProductById(std::string_view productId) const;
    const InGameProduct* GetInGameProductById(std::string_view productId) const;
    const BuildingCostDistribution* GetBuildingCostDistributionById(std::string_view id) const;
    const WheelRewardInfo* GetWheelRewardInfoById(std::string_view id) const;
    const MetaGameTemplate* GetMetaGameById(std::string_view templateId) const;
    const QuestTemplate* GetQuestById(std::string_view questTemplateId) const;
    const IconTemplate* GetTribeIconById(std::string_view id) const;
    const SlotSymbolTemplate* GetSlotSymbolById(std::string_view id) const;

    const LandTemplate* GetLandById(int32_t landNumber) const;  // below 2: the first one
    const LandTemplate* GetNextLandTemplate(int32_t landNumber) const;
    const LandTemplate* GetPreviousLandTemplate(int32_t landNumber) const;
    const LandTemplate* GetSpecialLandById(std::string_view id) const;
    const MapTemplate* GetMapByLandNumber(int32_t landNumber) const;

    const ItemLevelTemplate* GetMergeItemLevelById(std::string_view groupIdAndLevel) const;
    const ItemLevelTemplate* GetMergeItemLevel(std::string_view groupId, int32_t level) const;
    const ItemLevelTemplate* GetMergeItemTemplateById(int32_t itemId) const;
    const GeneratorTemplate* GetMergeGeneratorTemplate(std::string_view generatorID) const;
    const BubbleTemplate* GetBubbleById(std::string_view bubbleId) const;

    const PetTemplate* GetPetById(std::string_view templateId) const;
    const PetLevelMatrix* GetPetLevelMatrix(std::string_view petId, int32_t level) const;
    template <class Pet>
    std::vector<const Pet*> GetPetTemplatesOfType() const {
        std::vector<const Pet*> pets;
        for (const PetTemplate* pet : PetsOfClass(Pet::Info)) pets.push_back(static_cast<const Pet*>(pet));
        return pets;
    }

    // What a reward key is worth on a land. A key with a row of its own name is worth that everywhere.
    const CurrencyAmount* GetRewardKeyCurrencyAmount(std::string_view rewardMatrixKey, int32_t landNumber) const;
    // In the order of the keys, without those that are worth nothing. The amounts are the document's own: copy one
    // before you change it.
    CurrencyList GetRewardKeyCurrencyAmounts(const protobuf::List<protobuf::Str>& rewardKeys, int32_t landNumber) const;
    const BundleProductMatrix* GetBundleProductMatrix(std::string_view iapId, int32_t landNumber) const;
    const ChestLevelMatrix* GetChestRewardMatrix(std::string_view chestId, int32_t landNumber) const;

    int64_t MetaGameScheduleTotalTime() const;  // of a new player's first events, in milliseconds

    const AbTestItem* GetAbTestItem(std::string_view id) const;
    const AbTestItem* GetAbTestItem(AbTestType type) const;
    bool IsABTestActive(std::string_view id, int32_t abTestGroupNumber) const;  // the player's group
    bool IsABTestActive(AbTestType type, int32_t abTestGroupNumber) const;

    // Sorted once, at the first call, but for the chests.
    template <class T>
    using Sorted = std::vector<const T*>;
    const Sorted<LandTemplate>& GetSortedLandTemplates() const;                       // by land number
    const Sorted<MapTemplate>& GetSortedMapTemplates() const;                         // by their first land
    const Sorted<LandGridColorsSetTemplate>& GetSortedGridColorSetTemplates() const;  // by the land that unlocks them
    const Sorted<PetTemplate>& GetSortedPets() const;                                 // the same
    const Sorted<CardSetTemplate>& GetSortedCardSets() const;                         // the same, then by their reward
    const Sorted<CurrencyTemplate>& GetSortedWildCards() const;
    Sorted<ChestTemplate> GetSortedChestTemplates() const;  // as the shop shows them

#include "schema/GameConfig.fields.inc"

private:
    Sorted<PetTemplate> PetsOfClass(const protobuf::ClassInfo& type) const;

    mutable Sorted<LandTemplate> sortedLandTemplates;
    mutable Sorted<MapTemplate> sortedMaps;
    mutable Sorted<LandGridColorsSetTemplate> sortedGridColorSetTemplates;
    mutable Sorted<PetTemplate> sortedPetTemplates;
    mutable Sorted<CardSetTemplate> sortedCardSetTemplates;
    mutable Sorted<CurrencyTemplate> sortedWildCardCurrencyTemplates;
    mutable int64_t metaGameScheduleTotalTime = -1;
};

}  // namespace tallowbay::gameconfig
