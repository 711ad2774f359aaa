#include <algorithm>
#include <charconv>

#include "config/ByLand.h"
#include "engine/core/Milliseconds.h"
#include "schema/ads.h"
#include "schema/board.h"
#include "schema/chests.h"
#include "schema/config.h"
#include "schema/control.h"
#include "schema/currency.h"
#include "schema/currency_types.h"
#include "schema/events.h"
#include "schema/items.h"
#include "schema/lands.h"
#include "schema/mini_games.h"
#include "schema/pets.h"
#include "schema/quests.h"
#include "schema/rewards.h"
#include "schema/shop.h"
#include "schema/slot.h"
#include "schema/tribes.h"
#include "schema/wheel.h"

namespace {

template <class T>
const T* ById(const protobuf::Table<protobuf::Str, T>& table, std::string_view id) {
    return id.empty() ? nullptr : table.Find(id);
}

// An id, a hyphen and a number: the keys of the matrices. Numbers are tried one after the other.
class MatrixKey {
public:
    explicit MatrixKey(std::string_view id) : text(id), idSize(id.size() + 1) { text += '-'; }
    std::string_view With(int32_t number) {
        char digits[16];
        text.resize(idSize);
        text.append(digits, std::to_chars(digits, std::end(digits), number).ptr);
        return text;
    }

private:
    std::string text;
    size_t idSize;
};

// The row of the highest land that is not above this one. A key that is the bare id counts as land 0.
template <class T>
const T* ForLand(const protobuf::Table<protobuf::Str, T>& matrix, std::string_view id, int32_t landNumber) {
    if (const T* row = matrix.Find(MatrixKey(id).With(landNumber))) return row;
    const T* best = nullptr;
    int32_t bestLand = -1;
    for (const auto& [key, row, hash] : matrix.Entries()) {
        std::string_view land = key;
        if (!land.starts_with(id)) continue;
        land.remove_prefix(id.size());
        int32_t number = 0;
        if (!land.empty()) {
            const char* end = land.data() + land.size();
            if (land[0] != '-' || std::from_chars(land.data() + 1, end, number).ptr != end) continue;
        }
        if (number <= bestLand || number > landNumber) continue;
        best = static_cast<const T*>(row.Get());
        bestLand = number;
    }
    return best;
}

template <class K, class T, class Order>
const std::vector<const T*>& SortOnce(std::vector<const T*>& sorted, const protobuf::Table<K, T>& table, Order order) {
    if (sorted.size() == table.size()) return sorted;
    for (const T& element : table) sorted.push_back(&element);
    std::stable_sort(sorted.begin(), sorted.end(), [&](const T* a, const T* b) { return order(*a) < order(*b); });
    return sorted;
}

}  // namespace

namespace tallowbay::gameconfig {

const CurrencyTemplate* GameConfig::GetCurrencyById(std::string_view templateId) const {
    return ById(currencies, templateId);
}
const AdsWatchingProduct* GameConfig::GetAdsWAtchingProductById(std::string_view templateId) const {
    return ById(adsWatchingProducts, templateId);
}
const CurrencyAdReward* GameConfig::GetCurrencyAdRewardById(std::string_view templateId) const {
    return ById(currencyAdRewards, templateId);
}
const ChestTemplate* GameConfig::GetChestById(std::string_view chestId) const {
    return ById(chests, chestId);
}
const CardSetTemplate* GameConfig::GetCardSetById(std::string_view templateId) const {
    return ById(cardSets, templateId);
}
const BundleProduct* GameConfig::GetBundleById(std::string_view productId) const {
    return ById(bundles, productId);
}
const InGameCurrencyBundleProduct* GameConfig::GetInGameCurrencyBundleById(std::string_view productId) const {
    return ById(inGameBundles, productId);
}
const IAPProduct* GameConfig::GetIAPProductById(std::string_view productId) const {
    return ById(products, productId);
}
const InGameProduct* GameConfig::GetInGameProductById(std::string_view productId) const {
    return ById(inGameProducts, productId);
}
const BuildingCostDistribution* GameConfig::GetBuildingCostDistributionById(std::string_view id) const {
    return ById(buildingCostDistributions, id);
}
const WheelRewardInfo* GameConfig::GetWheelRewardInfoById(std::string_view id) const {
    return ById(wheelRewardMatrix, id);
}
const MetaGameTemplate* GameConfig::GetMetaGameById(std::string_view templateId) const {
    return ById(metaGames, templateId);
}
const QuestTemplate* GameConfig::GetQuestById(std::string_view questTemplateId) const {
    return ById(quests, questTemplateId);
}
const IconTemplate* GameConfig::GetTribeIconById(std::string_view id) const {
    return ById(tribeIcons, id);
}
const SlotSymbolTemplate* GameConfig::GetSlotSymbolById(std::string_view id) const {
    return ById(slotSymbols, id);
}

const LandTemplate* GameConfig::GetLandById(int32_t landNumber) const {
    return lands.Find(std::max(landNumber, 1));
}
const LandTemplate* GameConfig::GetNextLandTemplate(int32_t landNumber) const {
    return lands.Find(landNumber + 1);
}
const LandTemplate* GameConfig::GetPreviousLandTemplate(int32_t landNumber) const {
    return lands.Find(landNumber - 1);
}
const LandTemplate* GameConfig::GetSpecialLandById(std::string_view id) const {
    for (const LandTemplate& land : specialLands) {
        if (land.id == id) return &land;
    }
    return nullptr;
}
const MapTemplate* GameConfig::GetMapByLandNumber(int32_t landNumber) const {
    for (const MapTemplate* map : GetSortedMapTemplates()) {
        if (map->startLandOrder <= landNumber && landNumber <= map->lastLandOrder) return map;
    }
    return nullptr;
}

const ItemLevelTemplate* GameConfig::GetMergeItemLevelById(std::string_view groupIdAndLevel) const {
    return ById(itemLevels, groupIdAndLevel);
}
const ItemLevelTemplate* GameConfig::GetMergeItemLevel(std::string_view groupId, int32_t level) const {
    return itemLevels.Find(MatrixKey(groupId).With(level));
}
const ItemLevelTemplate* GameConfig::GetMergeItemTemplateById(int32_t itemId) const {
    for (const ItemLevelTemplate& item : itemLevels) {
        if (item.id == itemId) return &item;
    }
    return nullptr;
}
const GeneratorTemplate* GameConfig::GetMergeGeneratorTemplate(std::string_view generatorID) const {
    return ById(generators, generatorID);
}
const BubbleTemplate* GameConfig::GetBubbleById(std::string_view bubbleId) const {
    return ById(bubbles, bubbleId);
}

const PetTemplate* GameConfig::GetPetById(std::string_view templateId) const {
    return ById(pets, templateId);
}
const PetLevelMatrix* GameConfig::GetPetLevelMatrix(std::string_view petId, int32_t level) const {
    return petLevelMatrix.Find(MatrixKey(petId).With(level));
}
GameConfig::Sorted<PetTemplate> GameConfig::PetsOfClass(const protobuf::ClassInfo& type) const {
    Sorted<PetTemplate> found;
    for (const PetTemplate& pet : pets) {
        if (&pet.GetClass() == &type) found.push_back(&pet);
    }
    return found;
}

static const RewardMatrix* RewardRow(const GameConfig& config, std::string_view rewardKey, int32_t landNumber) {
    if (const RewardMatrix* everywhere = config.rewardMatrix.Find(rewardKey)) return everywhere;
    MatrixKey key(rewardKey);
    const auto rowOf = [&](int32_t land) { return config.rewardMatrix.Find(key.With(land)); };
    const RewardMatrix* row = rowOf(landNumber);
    return row ? row : ByLand(landNumber, rowOf);
}
const Shared<CurrencyAmount>& RewardMatrix::GetCurrencyAmount() const {
    if (!currencyAmount) currencyAmount = protobuf::Make<CurrencyAmount>(currencyTemplateId, amount);
    return currencyAmount;
}
const CurrencyAmount* GameConfig::GetRewardKeyCurrencyAmount(std::string_view rewardMatrixKey,
                                                             int32_t landNumber) const {
    const RewardMatrix* row = RewardRow(*this, rewardMatrixKey, landNumber);
    return row ? row->GetCurrencyAmount().get() : nullptr;
}
CurrencyList GameConfig::GetRewardKeyCurrencyAmounts(const protobuf::List<protobuf::Str>& rewardKeys,
                                                     int32_t landNumber) const {
    CurrencyList amounts;
    for (const protobuf::Str& key : rewardKeys) {
        if (const RewardMatrix* row = RewardRow(*this, key, landNumber)) amounts.Add(row->GetCurrencyAmount());
    }
    return amounts;
}
const BundleProductMatrix* GameConfig::GetBundleProductMatrix(std::string_view iapId, int32_t landNumber) const {
    return ForLand(bundleProductsMatrix, iapId, landNumber);
}
const ChestLevelMatrix* GameConfig::GetChestRewardMatrix(std::string_view chestId, int32_t landNumber) const {
    return ForLand(chestLevelMatrix, chestId, landNumber);
}

int64_t GameConfig::MetaGameScheduleTotalTime() const {
    if (metaGameScheduleTotalTime >= 0) return metaGameScheduleTotalTime;
    int64_t hours = 0;
    for (const MetaGameDuration& event : root->newPlayerConfig->initialMetaGameEventSchedule->durations) {
        hours += event.lengthInHours;
    }
    return metaGameScheduleTotalTime = hours * HourMS;
}

const AbTestItem* GameConfig::GetAbTestItem(std::string_view id) const {
    return ById(abTests, id);
}
const AbTestItem* GameConfig::GetAbTestItem(AbTestType type) const {
    for (const AbTestItem& test : abTests) {
        if (test.abTestType == type) return &test;
    }
    return nullptr;
}
static bool IsActive(const GameConfig& config, const AbTestItem* test, int32_t abTestGroupNumber) {
    return test && test->enable && abTestGroupNumber == config.root->abTestConfig->testGroupNo;
}
bool GameConfig::IsABTestActive(std::string_view id, int32_t abTestGroupNumber) const {
    return IsActive(*this, GetAbTestItem(id), abTestGroupNumber);
}
bool GameConfig::IsABTestActive(AbTestType type, int32_t abTestGroupNumber) const {
    return IsActive(*this, GetAbTestItem(type), abTestGroupNumber);
}

const GameConfig::Sorted<LandTemplate>& GameConfig::GetSortedLandTemplates() const {
    return SortOnce(sortedLandTemplates, lands, [](const LandTemplate& land) { return land.order; });
}
const GameConfig::Sorted<MapTemplate>& GameConfig::GetSortedMapTemplates() const {
    return SortOnce(sortedMaps, maps, [](const MapTemplate& map) { return map.startLandOrder; });
}
const GameConfig::Sorted<LandGridColorsSetTemplate>& GameConfig::GetSortedGridColorSetTemplates() const {
    return SortOnce(sortedGridColorSetTemplates, landGridColorsSetTemplates,
                    [](const LandGridColorsSetTemplate& colours) { return colours.unlockLevel; });
}
const GameConfig::Sorted<PetTemplate>& GameConfig::GetSortedPets() const {
    return SortOnce(sortedPetTemplates, pets, [](const PetTemplate& pet) { return pet.landNumberUnlock; });
}
const GameConfig::Sorted<CardSetTemplate>& GameConfig::GetSortedCardSets() const {
    return SortOnce(sortedCardSetTemplates, cardSets, [](const CardSetTemplate& cards) {
        const int64_t reward = cards.rewardCurrencies.empty() ? 0 : cards.rewardCurrencies[0].amount;
        return std::pair(cards.unlockLevel, reward);
    });
}
const GameConfig::Sorted<CurrencyTemplate>& GameConfig::GetSortedWildCards() const {
    if (!sortedWildCardCurrencyTemplates.empty()) return sortedWildCardCurrencyTemplates;
    for (const CurrencyTemplate& currency : currencies) {
        if (currency.currencyType == CurrencyType::WildCard) sortedWildCardCurrencyTemplates.push_back(&currency);
    }
    return sortedWildCardCurrencyTemplates;
}
GameConfig::Sorted<ChestTemplate> GameConfig::GetSortedChestTemplates() const {
    Sorted<ChestTemplate> sorted;
    return SortOnce(sorted, chests, [](const ChestTemplate& chest) { return chest.shopOrder; });
}

}  // namespace tallowbay::gameconfig
