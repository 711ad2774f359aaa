// The season pass on the main screen, with the number of rewards that can be claimed.
#pragma once

#include "events/base/MetaGameButtonUpdater.h"

class TravelPassMetaGameButtonUpdater final : public NotificationMetaGameButtonUpdater {
    UI_COMPONENT(TravelPassMetaGameButtonUpdater, NotificationMetaGameButtonUpdater)
protected:
    int64_t NotificationNumber() const override;
};
