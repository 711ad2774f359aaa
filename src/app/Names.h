// Names as players read them, in their language.
#pragma once

#include <string>
#include <string_view>

#include "schema/forward/player.h"
#include "schema/profiles.h"

class GlobalContext;
class LocalisationRepository;

// Players who have chosen no name get a default that follows from their id.
std::string GetDefaultPlayerName(const LocalisationRepository& texts, std::string_view playerId);
std::string GetPlayerName(const LocalisationRepository& texts, const PlayerTO& player);
std::string GetPlayerName(const LocalisationRepository& texts, const PlayerInfoTO& player);
inline std::string GetPlayerName(const LocalisationRepository& texts, const PlayerLandInfoTO& player) {
    return player.playerInfo ? GetPlayerName(texts, *player.playerInfo) : "";  // nothing is known of them
}

std::string NameOfLand(int32_t landNumber, const GlobalContext& context);
