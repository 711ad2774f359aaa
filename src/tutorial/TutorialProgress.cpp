#include "tutorial/TutorialProgress.h"

#include "app/GameRpcService.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "net/AuditChange.h"
#include "schema/player_audits.h"
#include "schema/progress.h"

namespace TutorialProgress {

void CompleteTutorialFlag(PlayerGameDataTO& gameData, std::string_view flag, GameRpcService& server) {
    if (PlayerService::HasCompletedTutorialFlag(gameData, flag)) return;
    gameData.completedTutorialFlags.emplace_back(flag);
    const auto change = std::make_shared<CompleteTutorialFlagAuditChange>();
    change->audit.tutorialStageName = flag;
    server.QueueAuditChange(change);
}
void SetPlayerTutorialStage(PlayerGameDataTO& gameData, int32_t tutorialId, int32_t stageNumber,
                            GameRpcService& server) {
    PlayerHelper::GetOrCreatePlayerTutorialStage(gameData, tutorialId).stageNumber = stageNumber;
    const auto change = std::make_shared<UpdateTutorialStageAuditChange>();
    change->audit.tutorialStageId = tutorialId;
    change->audit.stageNumber = stageNumber;
    server.QueueAuditChange(change);
}
void IncreasePlayerTutorialStageNumber(PlayerGameDataTO& gameData, int32_t tutorialId, GameRpcService& server) {
    const int32_t current = PlayerHelper::GetOrCreatePlayerTutorialStage(gameData, tutorialId).stageNumber;
    SetPlayerTutorialStage(gameData, tutorialId, current + 1, server);
}

}  // namespace TutorialProgress
