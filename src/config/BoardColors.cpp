#include "engine/template/Fields.h"
#include "schema/config.h"
#include "schema/lands.h"
#include "schema/player.h"

namespace tallowbay::gameconfig {

const protobuf::List<protobuf::Str>& LandGridColorsSetTemplate::GetColors(const PlayerCoreTO& playerCore,
                                                                          const GameConfig& config) const {
    const bool isTested = !abTestColors.empty() && config.IsABTestActive("gridColors", playerCore.abTestGroupNo);
    return isTested ? abTestColors : colors;
}
std::string LandGridColorsSetTemplate::GetDisplayColorHex(const PlayerCoreTO& playerCore,
                                                          const GameConfig& config) const {
    const auto& shown = GetColors(playerCore, config);
    return shown.empty() ? "FFFFFF" : shown[0].str();
}
Color LandGridColorsSetTemplate::GetDisplayColor(const PlayerCoreTO& playerCore, const GameConfig& config) const {
    Color color;
    const auto& shown = GetColors(playerCore, config);
    if (!shown.empty()) ParseValue(color, shown[0]);  // what is no colour leaves it white
    return color;
}

}  // namespace tallowbay::gameconfig
