#include "app/Names.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "engine/ui/Characters.h"
#include "model/PlayerService.h"
#include "schema/lands.h"

std::string GetDefaultPlayerName(const LocalisationRepository& texts, std::string_view playerId) {
    constexpr uint32_t kNumbers = 100'000'000;
    return texts.GetTranslation("Standard_PlayerNamePrefix") +
           std::to_string(PlayerService::NumberOf(playerId) % kNumbers);
}
// A player whose name shows nothing gets the default one, too.
static std::string NameOrDefault(const protobuf::Str& name, const LocalisationRepository& texts,
                                 std::string_view playerId) {
    const bool isSeen = !Characters::WithoutBlanksAround(Characters::Of(name)).empty();
    return isSeen ? name.str() : GetDefaultPlayerName(texts, playerId);
}
std::string GetPlayerName(const LocalisationRepository& texts, const PlayerTO& player) {
    return NameOrDefault(player.coreInfo->playerName, texts, player.playerId);
}
std::string GetPlayerName(const LocalisationRepository& texts, const PlayerInfoTO& player) {
    return NameOrDefault(player.playerName, texts, player.playerId);
}

std::string NameOfLand(int32_t landNumber, const GlobalContext& context) {
    const LandTemplate* land = context.Config().GetLandById(landNumber);
    return context.localisation->GetLandName(land ? land->id.str() : std::to_string(landNumber));
}
