// What a player of the offline game finds when he begins: others who have attacked him, news, tribes, cards.
#pragma once

#include "offline/Answers.h"

void FillNewPlayer(OfflineGame& game);
// For a player that was saved: what a server would have seen to meanwhile.
void RefillGenerators(PlayerGameDataTO& gameData, const GameConfig& config);
