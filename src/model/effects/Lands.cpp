// What the player builds, repairs and chooses on lands.
#include "model/BoardRecord.h"
#include "model/Effects.h"
#include "model/LandHelper.h"
#include "model/MetaGameService.h"
#include "model/PlayerService.h"
#include "schema/board_audits.h"
#include "schema/event_audits.h"
#include "schema/events.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "schema/progress.h"

// The stars for an upgrade lift covers of the merge board, and some events give items for it.
void TakeEffect(const UpgradeLandFeatureAudit& audit, const RecordNow& record) {
    PlayerTO& player = record.player;
    LandProgressTO& land = *player.coreInfo->landProgress;
    land.GetOrCreateLandFeatureProgress(audit.landFeatureNumber).levelNumber = audit.levelAfter;
    for (const MergeItemTO& covered : audit.affectedMergeItemsBefore) {
        const bool wasBlank = covered.mergeItemStatus == MergeItemStatus::CoveredBlankByLevel;
        if (wasBlank) BoardRecord::RemoveItemAt(*player.gameData, *covered.position);
    }
    for (const MergeItemTO& uncovered : audit.affectedMergeItemsAfter) {
        Shared<MergeItemTO> item = BoardRecord::ItemAt(*player.gameData, *uncovered.position);
        if (item) item->mergeItemStatus = uncovered.mergeItemStatus;
    }
    const bool isComplete = PlayerService::IsLandCompleted(land.landNumber, land, record.config);
    for (const auto* event : MetaGameService::GetInProgressMetaGamesOfType<MoveLandIdleMetaGameTemplate>(
             player, record.config, record.nowMs)) {
        if (MetaGame::Of(*event)->IsComplete(player)) continue;  // there is nothing left to win by items
        MetaGameService::UpdateMergeItemRewardsForUpgradingLand(*event, player, false);
        if (isComplete) MetaGameService::UpdateMergeItemRewardsForUpgradingLand(*event, player, true);
    }
    LandHelper::NoteIfCompleted(player, record.config, record.nowMs);
}

void TakeEffect(const FixLandFeatureAudit& audit, const RecordNow& record) {
    PlayerCoreTO& core = *record.player.coreInfo;
    core.landProgress->GetOrCreateLandFeatureProgress(audit.landFeatureNumber).destroyed = false;
    for (const protobuf::Str& petId : audit.petsUsed) LetPetHelp(petId, record);
    LandHelper::NoteIfCompleted(record.player, record.config, record.nowMs);
}

void TakeEffect(const SaveLandGridColorsSetAudit& audit, const RecordNow& record) {
    record.player.coreInfo->landGridColorsSetId = audit.landGridColorsSetId;
}

void TakeEffect(const StartInitialMetaGamesAudit& audit, const RecordNow& record) {
    record.player.coreInfo->timeStartMetaGames = audit.time;
}
