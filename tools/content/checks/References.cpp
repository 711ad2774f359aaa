// A field of one name means the same wherever it stands: what one table names must be a row of another, a chance is a
// part of 100, and so on.
#include <map>
#include <set>

#include "../Checks.h"
#include "engine/core/Nearest.h"
#include "schema/board.h"
#include "schema/config_types.h"
#include "schema/items.h"
#include "schema/rewards.h"

namespace {

const std::map<std::string_view, std::string_view> kTableOfField = {
    {"currencyTemplateId", "currencies"},
    {"currencyTemplateIds", "currencies"},
    {"itemCurrencyTemplateId", "currencies"},
    {"currencyTemplateIdInsteadOfStatType", "currencies"},
    {"freeSpinCurrencyTemplateId", "currencies"},
    {"goldSpinCurrencyTemplateId", "currencies"},
    {"requiredEmptyCurrenciesToClaim", "currencies"},
    {"currencyId", "currencies"},
    {"associatedCurrency", "currencies"},
    {"associatedCurrencies", "currencies"},
    {"associatedTournamentCurrency", "currencies"},
    {"associatedSpecialTokenCurrency", "currencies"},
    {"associatedProgressRewardsCurrency", "currencies"},

    {"rewardKey", "rewardMatrix"},
    {"rewardKeys", "rewardMatrix"},
    {"rewardkeys", "rewardMatrix"},
    {"rewardKeyForSale", "rewardMatrix"},
    {"rewardKeyForGainCurrency", "rewardMatrix"},
    {"additionalRewardKeyForGainCurrency", "rewardMatrix"},
    {"landCompleteRewardKeys", "rewardMatrix"},
    {"linkInviteeRewardkeys", "rewardMatrix"},
    {"additionalRewardsKey", "iapAdditionalRewards"},
    {"defaultIAPAdditionalRewardKey", "iapAdditionalRewards"},

    {"groupIdAndLevel", "itemLevels"},
    {"groupIdAndLevelList", "itemLevels"},
    {"itemLevelsRequired", "itemLevels"},
    {"itemLevelId", "itemLevels"},
    {"itemLevelIdForCrate", "itemLevels"},
    {"itemRewardsCrateGroupIdAndLevel", "itemLevels"},
    {"cooldownTransformToGroupIdAndLevel", "itemLevels"},
    {"freeSpinItemGroupIdAndLevel", "itemLevels"},
    {"freeSpinCrateGroupIdAndLevel", "itemLevels"},
    {"lottoItemCrateGroupIdAndLevel", "itemLevels"},
    {"christmasItemCrateGroupIdAndLevel", "itemLevels"},
    {"jigsawItemCrateGroupIdAndLevel", "itemLevels"},
    {"metaItemCrateGroupIdAndLevel", "itemLevels"},
    {"fromPositionItemId", "itemLevels"},
    {"endPositionItemId", "itemLevels"},
    {"generatorId", "generators"},
    {"noneMetaGameItemGeneratorIds", "generators"},
    {"bubbleId", "bubbles"},

    {"questId", "quests"},
    {"initialQuestIds", "quests"},
    {"landInitialQuestIds", "quests"},
    {"questSetId", "questSets"},
    {"buildingCostDistributionId", "buildingCostDistributions"},
    {"wheelRewardSetId", "wheelRewardMatrix"},
    {"slotWeightingId", "slotWeightings"},
    {"reelSymbols", "slotSymbols"},

    {"chestId", "chests"},
    {"chestIds", "chests"},
    {"rewardChests", "chests"},
    {"gachaIds", "chests"},
    {"petId", "pets"},
    {"prizeId", "miniGamePrizes"},
    {"metaGameId", "metaGames"},
    {"assignedMetaGameId", "metaGames"},
    {"specialLandMetaGameId", "metaGames"},
    {"metaGameIdsDeactivateCurrentMetaWhenActive", "metaGames"},
    {"miniGameListConfig", "metaGames"},

    {"requiredPurchases", "bundles"},
    {"availableAfterPurchaseWithoutAnyLimit", "bundles"},
    {"noCoinsPopupProductId", "inGameProducts"},
    {"goldSpinInGameProductId", "inGameProducts"},
    {"tokenProductId", "inGameProducts"},
    {"specialTokenInGameProductId", "inGameProducts"},
    {"inGameProductId", "inGameProducts"},
    {"noPremiumPopupProductId", "products"},
    {"productId", "products"},
    {"currencyAdRewardId", "currencyAdRewards"},
    {"fixDiscountAdRewardId", "currencyAdRewards"},
    {"standardAdRewardId", "currencyAdRewards"},
    {"adPoolIds", "currencyAdRewards"},
    {"adWatchProductId", "adsWatchingProducts"},
};
// An id and a number, or a number and an id: the rows of the matrices.
const std::map<std::string_view, std::string_view> kTableOfKeyPart = {
    {"chestIdAndLandOrder", "chests"},
    {"petIdAndLevel", "pets"},
    {"iapIdAndLandOrder", "bundles or inGameBundles"},
    {"landOrderAndCurrencyAdId", "currencyAdRewards"},
};
// Fields that say from which land on there is something.
const std::set<std::string_view> kLandFields = {
    "requiredLand",     "requiredLandNumber", "landRequired", "firstAvailableLandNumber",
    "landNumberUnlock", "unlockLevel",        "landNumber",   "landOrder"};
// Fields that rise from each element of a list to the next: the game goes by the first or the last that fits.
const std::set<std::string_view> kRisingFields = {"betAmount",         "dayIndex",         "maxNumber",
                                                  "minEnergy",         "minPosition",      "progressivePointsRequired",
                                                  "requiredStatCount", "requiredAmount",   "pointsRequired",
                                                  "timeLimitMins",     "totalXpsToLevelUp"};
// Part of a whole: from 0 to 100. An increase may be larger.
const std::set<std::string_view> kPercentWords = {"hance", "percentageDecrease", "discountRate", "fixPercentage"};
// Fields that name a sheet of art/ or a text of texts/.
const std::set<std::string_view> kSheetFields = {
    "spritesheet",         "spriteSheetName",        "iconSpritesheetName",  "spritesheetName",
    "mapImageSpriteSheet", "additionalSpritesheets", "bundleSpritesheetName"};
const std::set<std::string_view> kTextFields = {"messageId", "helpTitleTextId", "helpObjectNameId", "helpMessageId"};

bool IsNumber(std::string_view text) {
    return !text.empty() && text.find_first_not_of("0123456789") == text.npos;
}
std::string_view WithoutNumber(std::string_view key) {
    if (const size_t dash = key.rfind('-'); dash != key.npos && IsNumber(key.substr(dash + 1)))
        return key.substr(0, dash);
    if (const size_t dash = key.find('-'); dash != key.npos && IsNumber(key.substr(0, dash)))
        return key.substr(dash + 1);
    return key;
}

}  // namespace

CONFIG_CHECK(References) {
    std::map<std::string_view, std::set<std::string, std::less<>>> rows;
    ForEachTable(config, [&](const protobuf::FieldInfo& table, const auto& elements) {
        for (const auto& entry : elements.Entries()) rows[table.name].insert(KeyText(entry.key));
    });
    rows["bundles or inGameBundles"] = rows["bundles"];
    rows["bundles or inGameBundles"].insert(rows["inGameBundles"].begin(), rows["inGameBundles"].end());
    for (const RewardMatrix& reward : config.rewardMatrix) {
        rows["rewardMatrix"].emplace(WithoutNumber(reward.rewardIdAndLandOrder));
    }

    std::set<std::string, std::less<>> brought;  // groups of merge items
    for (const MergeItemTO& item : root.newPlayerConfig->initialMergeItems) brought.insert(item.groupId.str());

    std::string_view place;    // the table that names something
    std::string_view setting;  // of the root: named already, and not again
    const auto name = [&](std::string_view field, const std::string& value) {
        if (value.empty()) return;
        const std::string quoted = (field == setting ? "" : std::string(field) + " ") + "names \"" + value + "\", ";
        const auto need = [&](std::string_view table, std::string_view id) {
            if (rows[table].contains(id)) return;
            const std::vector<std::string> known(rows[table].begin(), rows[table].end());
            Need(false, quoted + "which is not in " + std::string(table) + Nearest(id, known));
        };
        if (const auto found = kTableOfField.find(field); found != kTableOfField.end()) {
            need(found->second, value);
            const bool isGiven = place != "itemLevels" && field != "itemLevelsRequired";
            if (isGiven && found->second == "itemLevels") brought.emplace(WithoutNumber(value));
        }
        if (const auto found = kTableOfKeyPart.find(field); found != kTableOfKeyPart.end()) {
            need(found->second, WithoutNumber(value));
        }
        if (field.ends_with("AndLandOrder")) {
            const std::string_view id = WithoutNumber(value);
            const size_t land = id.size() == value.size() ? 0 : std::stoul("0" + value.substr(id.size() + 1));
            Need(land <= config.lands.size(), "is for a land that is not there");
        }
        if (kSheetFields.contains(field)) {
            Need(folder.HasSheet(value), quoted + "but art/ has no such folder with a sheet.txt");
        }
        if (!kTextFields.contains(field)) return;
        for (const auto& [language, texts] : folder.texts) {
            Need(texts.contains(value), quoted + "which is no text: add it to texts/" + language);
        }
    };
    std::map<std::string_view, int64_t> before;  // of the element before
    const auto needFit = [&](std::string_view field, auto value) {
        const auto complain = [&](const std::string& why) {
            Need(false, "has \"" + std::string(field) + "\": " + Json(value).dump() + why);
        };
        const auto isIn = [&](std::string_view word) { return field.find(word) != field.npos; };
        if (value < 0 && field != "requiredFeatureMinLevel") complain(": it cannot be below 0");
        if (value > 100 && std::ranges::any_of(kPercentWords, isIn)) complain(": it goes from 0 to 100");
        if (!kRisingFields.contains(field)) return;
        const auto [last, isFirst] = before.try_emplace(field, value);
        if (!isFirst && value <= last->second) complain(" after " + std::to_string(last->second) + ": they must rise");
        last->second = static_cast<int64_t>(value);
    };
    const auto walkAll = [&](const auto& walk, const auto& elements, auto&& of) {
        const auto outer = std::exchange(before, {});
        for (const auto& element : elements) walk(walk, *of(element).Get());
        before = outer;
    };
    const auto walk = [&](const auto& self, const protobuf::Message& message) -> void {
        if (const auto* amount = dynamic_cast<const CurrencyAmount*>(&message))
            Need(amount->amount != 0, "has 0 " + amount->currencyTemplateId.str() + ": an amount is above 0");
        protobuf::ForEachField(message.GetClass(), [&](const protobuf::FieldInfo& field) {
            if (&message == &root) AtRoot(setting = field.name);
            if (field.kind == protobuf::Kind::Bytes) return;
            protobuf::VisitMember(message, field, [&](const auto& member) {
                using Member = std::decay_t<decltype(member)>;
                if constexpr (std::is_arithmetic_v<Member> && !std::is_same_v<Member, bool>)
                    needFit(field.name, member);
                if constexpr (std::is_same_v<Member, int32_t>) {
                    // Draws of the offline server never reach the last unit of the last entry
                    Need(std::string_view(field.name) != "weight" || member == 0 || member >= 10,
                         "has \"weight\": " + std::to_string(member) + ": write weights in hundreds");
                    const std::string_view called = field.name;
                    const auto lands = static_cast<int32_t>(config.lands.size());
                    Need(!kLandFields.contains(called) || member <= lands,
                         "has the " + std::string(called) + " " + std::to_string(member) + ", but the last land is " +
                             std::to_string(lands));
                } else if constexpr (std::is_same_v<Member, protobuf::List<int32_t>>) {
                    for (const int32_t value : member) needFit(field.name, value);
                } else if constexpr (std::is_same_v<Member, protobuf::Str>) {
                    name(field.name, member.str());
                } else if constexpr (std::is_same_v<Member, protobuf::List<protobuf::Str>>) {
                    for (const auto& value : member) name(field.name, value.str());
                } else if constexpr (std::is_same_v<Member, protobuf::AnyShared>) {
                    if (member) self(self, *member.Get());
                } else if constexpr (std::is_same_v<Member, protobuf::AnyMessageList::Elements>) {
                    walkAll(
                        self, member, [](const auto& element) -> const auto& { return element; });
                } else if constexpr (requires { member.Entries(); }) {
                    walkAll(
                        self, member.Entries(), [](const auto& entry) -> const auto& { return entry.value; });
                }
            });
        });
    };
    ForEachTable(config, [&](const protobuf::FieldInfo& table, const auto& elements) {
        for (const auto& entry : elements.Entries()) {
            place = table.name;
            At(place, KeyText(entry.key));
            before.clear();
            walk(walk, *entry.value.Get());
        }
    });
    place = {};
    walk(walk, root);

    for (const ItemLevelTemplate& item : config.itemLevels) {
        const GeneratorTemplate* generator = config.GetMergeGeneratorTemplate(item.generatorId);
        const bool isCrate = generator && generator->generatorTemplateType == GeneratorTemplateType::Crate;
        At("itemLevels", item.groupIdAndLevel);
        Need(isCrate || brought.contains(WithoutNumber(item.groupIdAndLevel)),
             "is brought by nothing: name it at a generator, at an event or in the bonus of economy/board.json");
    }
}
