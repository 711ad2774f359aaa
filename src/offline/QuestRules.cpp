// New quests, from the set of the player's land: others may want what its generators do not bring yet.
#include "offline/Answers.h"
#include "offline/Draws.h"
#include "schema/board_requests.h"
#include "schema/land_progress.h"
#include "schema/lands.h"
#include "schema/quests.h"

static Shared<RespGetQuests> AnswerQuests(const ReqGetQuests&, OfflineGame& game) {
    Shared<RespGetQuests> response = protobuf::Make<RespGetQuests>();
    const PlayerTO& player = game.player;
    auto& active = response->activeQuests = player.gameData->activeQuests;
    const LandTemplate* land = game.config.GetLandById(player.coreInfo->landProgress->landNumber);
    const QuestSetTemplate* set = land ? game.config.questSets.Find(land->questSetId) : nullptr;
    if (!set) return response;
    protobuf::MessageList<QuestWeight> candidates;
    for (size_t i = 0; i < set->questWeights.size(); ++i) {
        if (std::ranges::find(active, set->questWeights[i].questId) == active.end()) {
            candidates.Add(set->questWeights.At(i));
        }
    }
    const size_t known = active.size(), wanted = game.config.root->newPlayerConfig->initialQuestIds.size();
    while (active.size() < wanted && !candidates.empty()) {
        const protobuf::Str chosen = DrawByWeight(candidates)->questId;
        active.push_back(chosen);
        std::erase_if(candidates.elements,
                      [&](const auto& one) { return Shared<QuestWeight>(one)->questId == chosen; });
    }
    // Meanwhile the player may have delivered others.
    const protobuf::List<protobuf::Str> drawn(active.begin() + static_cast<ptrdiff_t>(known), active.end());
    game.Owe([drawn](PlayerTO& record) {
        auto& quests = record.gameData->activeQuests;
        quests.insert(quests.end(), drawn.begin(), drawn.end());
    });
    return response;
}
OFFLINE_ANSWER(GetQuests, AnswerQuests)
