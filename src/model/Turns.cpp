#include "model/Turns.h"

#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/friends.h"
#include "schema/model_types.h"
#include "schema/player.h"
#include "schema/profiles.h"
#include "schema/slot.h"

SlotTurn NoteSlotTurn(PlayerTO& player, const GameConfig& config, const RespSpin& result) {
    const auto& written = config.root->newPlayerConfig->tutorialSlotResults;
    int32_t& used = player.gameData->usedTutorialSlotResults;
    used = std::max(used, 0);
    SlotTurn turn{.isWritten = used < static_cast<int32_t>(written.size())};
    const bool brings =
        !result.currencies.empty() || !result.gainedChests.empty() || result.newGameState != GameState::Base;
    if (turn.isWritten && brings) turn.lessonId = written[used++].tutorialStageId.str();
    PlayerService::AddChests(*player.gameData, result.gainedChests);
    BeginFight(player, result.newGameState);
    return turn;
}

void NoteWheelTurn(PlayerTO& player, bool isGold, int64_t timeMs) {
    if (isGold) {
        player.gameData->hasGoldSpinner =
            PlayerCurrencyService().HasEnoughCurrency(*player.coreInfo, CurrencyType::LuckySpinGoldTicket, 1);
    } else if (timeMs > 0) {
        player.gameData->lastFreeDailySpinnerUseTime = timeMs;
    }
}

void BeginFight(PlayerTO& player, GameState fight) {
    if (fight != GameState::Base) player.gameData->gameState = fight;
}
void NoteAttack(PlayerTO& player) {
    PlayerGameDataTO& gameData = *player.gameData;
    const bool isFirstOfTwo = gameData.gameState == GameState::DoubleAttackOne;
    gameData.gameState = isFirstOfTwo ? GameState::DoubleAttackTwo : GameState::Base;
    if (!isFirstOfTwo) gameData.revengePlayerId = {};
}
bool SettleScore(PlayerTO& player, std::string_view attackedPlayerId) {
    auto& avengeable = player.social->revengePlayers;
    for (size_t i = 0; i < avengeable.size(); ++i) {
        if (std::as_const(avengeable)[i].playerId != attackedPlayerId) continue;
        avengeable.Erase(i);
        return true;
    }
    return false;
}
void NoteRaid(PlayerTO& player) {
    player.gameData->gameState = GameState::Base;
}
