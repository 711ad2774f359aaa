// Notes in the player's record how far the lessons have come, and tells the server.
#pragma once

#include <string_view>

#include "schema/forward/player.h"

class GameRpcService;

namespace TutorialProgress {

void CompleteTutorialFlag(PlayerGameDataTO& gameData, std::string_view flag, GameRpcService& server);
void SetPlayerTutorialStage(PlayerGameDataTO& gameData, int32_t tutorialId, int32_t stageNumber,
                            GameRpcService& server);
void IncreasePlayerTutorialStageNumber(PlayerGameDataTO& gameData, int32_t tutorialId, GameRpcService& server);

}  // namespace TutorialProgress
