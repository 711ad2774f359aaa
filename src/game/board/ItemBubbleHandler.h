// Which merges leave a bubble: those on the way to what the best paid quests ask for. Its owner tells it when quests
// come and go.
#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "codec/Message.h"
#include "engine/core/Ref.h"
#include "schema/forward/items.h"

class GlobalContext;

class ItemBubbleHandler final : public Tracked {
public:
    using ItemIds = std::set<std::string>;
    // `getTrackedItems` names the items that quests have on the board already: these need no bubble.
    ItemBubbleHandler(GlobalContext& context, std::function<ItemIds()> getTrackedItems);

    void RefreshQuests();
    void OnRemoveQuest(std::string_view questId);

private:
    struct Quest {
        std::string id;
        std::vector<std::string> itemsRequired;
        int64_t coins = -1;  // -1: the quest leads to a fight instead
    };
    std::vector<Quest> BestPaidQuests() const;
    void RefreshPossibleItemList();
    void OnItemMerged(const Shared<MergeItemTO>& merged);
    int32_t GetChanceToSpawnBubble() const;  // in percent

    GlobalContext& globalContext;
    const std::function<ItemIds()> getTrackedItems;
    std::vector<Quest> quests;
    ItemIds possibleItemIds;
    std::vector<Shared<MergeItemTO>> generatedBubbles;  // each item leaves only one
};
