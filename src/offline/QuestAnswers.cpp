// New quests come from the set of the player's land: others may want what no generator brings yet. Some generators of
// this land may still be covered while the player has not built. So two guests can always be served: otherwise the game
// would stand still.
#include <set>

#include "config/ByLand.h"
#include "config/MergeItems.h"
#include "engine/core/Contains.h"
#include "offline/Answers.h"
#include "offline/Audits.h"
#include "offline/Draws.h"
#include "offline/NextResults.h"
#include "offline/SpinAnswers.h"
#include "schema/board.h"
#include "schema/board_requests.h"
#include "schema/items.h"
#include "schema/land_progress.h"
#include "schema/lands.h"
#include "schema/model_types.h"
#include "schema/progress_audits.h"
#include "schema/quests.h"

// The groups of items that the player's open generators bring.
static std::set<std::string_view> GroupsOnBoard(const OfflineGame& game) {
    std::set<std::string_view> groups;
    for (const MergeItemTO& item : std::as_const(game.player).gameData->mergeItems) {
        if (item.mergeItemStatus != MergeItemStatus::Open || !item.generatorInfo) continue;
        const GeneratorTemplate* generator = game.config.GetMergeGeneratorTemplate(item.generatorInfo->generatorId);
        if (!generator) continue;
        for (const ItemWeight& output : generator->itemWeights) {
            groups.insert(MergeItemHelper::GetID(output.groupIdAndLevel));
        }
    }
    return groups;
}

struct LastDelivery {  // nobody wants the same again at once, if there is a choice
    std::string questId;
};
static void RememberDelivery(const CompleteQuestAudit& delivery, OfflineGame& game) {
    game.memory.Of<LastDelivery>().questId = delivery.questId;
    NoteFightWithoutBet(game, delivery.gameStateAfter);
}
OFFLINE_AUDIT(CompleteQuest, RememberDelivery)

static Shared<RespGetQuests> AnswerQuests(const ReqGetQuests&, OfflineGame& game) {
    Shared<RespGetQuests> response = protobuf::Make<RespGetQuests>();
    const PlayerTO& player = game.player;
    auto& active = response->activeQuests = player.gameData->activeQuests;
    const LandTemplate* land =
        ByLand(game.LandNumber(), [&](int32_t number) { return game.config.GetLandById(number); });
    const QuestSetTemplate* set = land ? game.config.questSets.Find(land->questSetId) : nullptr;
    if (!set) return response;
    protobuf::MessageList<QuestWeight> candidates;
    for (size_t i = 0; i < set->questWeights.size(); ++i) {
        if (!Contains(active, set->questWeights[i].questId)) {
            candidates.Add(set->questWeights.At(i));
        }
    }
    const auto canBeServed = [&, groups = GroupsOnBoard(game)](const protobuf::Str& questId) {
        const QuestTemplate* quest = game.config.GetQuestById(questId);
        return quest && std::ranges::all_of(quest->itemLevelsRequired, [&](const protobuf::Str& itemId) {
                   return groups.contains(MergeItemHelper::GetID(itemId));
               });
    };
    constexpr int kAlwaysServed = 2;
    const size_t known = active.size(), wanted = game.config.root->newPlayerConfig->initialQuestIds.size();
    auto& next = game.memory.Of<NextResults>().questIds;
    while (active.size() < wanted && !next.empty() && !Contains(active, next.front())) {
        active.push_back(next.front());
        next.pop_front();
    }
    while (active.size() < wanted && !candidates.empty()) {
        const bool mustBeServed = std::ranges::count_if(active, canBeServed) < kAlwaysServed;
        protobuf::MessageList<QuestWeight> offered, others;
        for (size_t i = 0; i < candidates.size(); ++i) {
            if (mustBeServed && !canBeServed(candidates[i].questId)) continue;
            offered.Add(candidates.At(i));
            if (candidates[i].questId != game.memory.Of<LastDelivery>().questId) others.Add(candidates.At(i));
        }
        const auto& choice = !others.empty() ? others : !offered.empty() ? offered : candidates;
        const protobuf::Str chosen = DrawByWeight(choice)->questId;
        active.push_back(chosen);
        std::erase_if(candidates.elements,
                      [&](const auto& one) { return Shared<QuestWeight>(one)->questId == chosen; });
    }
    // Only these are added: the player may deliver others before the answer is there.
    const protobuf::List<protobuf::Str> drawn(active.begin() + static_cast<ptrdiff_t>(known), active.end());
    game.Owe([drawn](PlayerTO& record) {
        auto& quests = record.gameData->activeQuests;
        quests.insert(quests.end(), drawn.begin(), drawn.end());
    });
    return response;
}
OFFLINE_ANSWER(GetQuests, AnswerQuests)
