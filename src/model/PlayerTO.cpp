#include "model/PlayerService.h"

namespace tallowbay::gamemodel {

void PlayerTO::SetNonNullPlayerElements(PlayerTO& copy) {
    if (copy.coreInfo) coreInfo = copy.coreInfo;
    if (copy.gameData) gameData = copy.gameData;
    if (copy.social) social = copy.social;
}

Shared<PlayerInfoTO> PlayerTO::ToPlayerInfoTO() const {
    return PlayerService::CreatePlayerInfo(*this);
}

}  // namespace tallowbay::gamemodel
