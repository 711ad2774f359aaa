// Other players of the offline game.
#pragma once

#include "offline/Answers.h"
#include "schema/profiles.h"

Shared<PlayerInfoTO> CreateRandomPlayerInfo(int minimumStars = 0, bool isFacebookPlayer = true);
// Profile and face go with the first name.
bool IsManCalled(std::string_view name);
std::string FaceOf(std::string_view name, uint32_t who);  // any number
// An id belongs to the same person in a fight, in the news, among friends and at home.
Shared<PlayerInfoTO> FindPlayer(OfflineGame& game, const protobuf::Str& playerId);
// Members of the player's own tribe bear its name.
void NameTribe(PlayerInfoTO& player, const OfflineGame& game);
// Some are protected for some hours.
void AddPeaceShieldToPlayerWithProbability(PlayerInfoTO& player, const GameConfig& config, int64_t nowMs);

// How far somebody has built a land: 1 in 10 has not begun, half of what stands is damaged.
struct HowBuilt {
    bool guaranteeUpgraded = false;  // everything stands
    bool noneDestroyed = false;
};
// Whom the player may attack or raid next. For the first fights the configuration says on which land.
Shared<PlayerLandInfoTO> CreateRandomTarget(const GameConfig& config, const PlayerTO& player, int64_t nowMs,
                                            HowBuilt look = {});
