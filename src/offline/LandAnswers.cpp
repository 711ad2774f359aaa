// Moving to the next land: what it brings.
#include "model/LandHelper.h"
#include "model/MetaGameService.h"
#include "model/PlayerService.h"
#include "offline/Audits.h"
#include "offline/BoardItems.h"
#include "offline/Draws.h"
#include "schema/board_audits.h"
#include "schema/bots.h"
#include "schema/chests.h"
#include "schema/currency_types.h"
#include "schema/device_files.h"
#include "schema/events.h"
#include "schema/land_progress.h"
#include "schema/land_requests.h"
#include "schema/lands.h"
#include "schema/model_types.h"
#include "schema/pets.h"
#include "schema/progress.h"
#include "schema/rewards.h"

using protobuf::Make;

namespace {

struct LeftLands {
    int32_t last = 0;  // the record follows only once the answer has arrived: a second tap must not be paid, too
};

// The items that merges bring along are drawn ahead. On the land where the first event begins, its own come with the
// next merges.
protobuf::List<int32_t> BonusesOfFirstEvent(const OfflineGame& game, const LandTemplate& next) {
    const RootConfig& root = *game.config.root;
    const bool begins = game.player.coreInfo->timeStartMetaGames < 1 &&
                        next.order == root.newPlayerConfig->initialMetaGameEventSchedule->requiredLevelToStart;
    if (!begins) return {};
    Shared<PlayerTO> arrived = game.player.Clone();
    arrived->coreInfo->landProgress->landNumber = next.order;
    arrived->coreInfo->timeStartMetaGames = game.nowMs;
    return DrawMergeBonuses(*arrived, game.config, game.nowMs,
                            root.mergeBoardConfig->numberOfMergeGenerationResultsToStore);
}

bool OwnsPet(const PlayerTO& player, std::string_view petId) {
    return player.coreInfo->activePets.Contains(petId) || player.gameData->inactivePets.Contains(petId);
}

}  // namespace

static void OnStep(const UpgradeLandFeatureAudit&, OfflineGame& game) {
    if (!LandHelper::IsAllBuilt(game.Core(), game.config)) return;
    game.memory.Of<LastingServerMemory>().paidLand = game.LandNumber();
}
OFFLINE_AUDIT(UpgradeLandFeature, OnStep)

// An answer without rewards refuses the move.
static Shared<RespMoveLand> AnswerMoveLand(const ReqMoveLand& request, OfflineGame& game) {
    const PlayerTO& player = game.player;
    const PlayerCoreTO& core = *player.coreInfo;
    const RootConfig& root = *game.config.root;
    const int32_t landNumber = core.landProgress->landNumber;
    const LandTemplate* land = game.config.GetLandById(landNumber);
    const LandTemplate* next = game.config.GetNextLandTemplate(landNumber);
    int32_t& lastLeft = game.memory.Of<LeftLands>().last;
    Shared<RespMoveLand> response = Make<RespMoveLand>();
    if (!next || land->id != request.landBefore || next->id != request.landAfter) return response;
    game.Owe([next](const RecordNow& record) {
        LandHelper::BeginWhatIsDue(record.player, *next, record.config, record.nowMs);
    });
    if (lastLeft >= landNumber || !PlayerService::IsLandCompleted(landNumber, core, game.config)) {
        return response;
    }
    lastLeft = landNumber;

    const bool isPaid = game.memory.Of<LastingServerMemory>().paidLand == landNumber;
    const LandTemplate nothing;  // brings only the stars for moving
    response->rewards = LandHelper::RewardsForLeaving(
        isPaid ? nothing : *land, game.config, LandHelper::EventsThatPayForLeaving(player, game.config, game.nowMs));
    if (next->order >= root.newPlayerConfig->levelThatChestsAndCardsUnlock && !game.config.chests.empty()) {
        const ChestWeight* chest = DrawByWeight(land->weightsForChestAwardedOnReachingLand);
        response->rewardChest = chest ? chest->chestId : AnyOf(game.config.chests).chestId;
    }
    for (const PetTemplate& pet : game.config.pets) {
        if (pet.landNumberUnlock <= next->order && !OwnsPet(player, pet.petId))
            response->gainedPets.push_back(pet.petId);
    }
    response->mergeGeneratesItemIds = BonusesOfFirstEvent(game, *next);
    game.Count(StatType::CompleteDestination);
    game.Owe([next, response](const RecordNow& record) {
        LandHelper::Arrive(record.player, *next, *response, record.config, record.nowMs);
        const auto& bonuses = std::as_const(response)->mergeGeneratesItemIds;
        if (!bonuses.empty()) record.player.gameData->mergeGeneratesItemIds = bonuses;
    });
    return response;
}
OFFLINE_ANSWER(MoveLand, AnswerMoveLand)
