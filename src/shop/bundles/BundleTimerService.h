// Since when a bundle with a time limit is on offer. Its time begins with the game or with the last return to it, and
// begins anew only after another return.
#pragma once

#include <map>
#include <string>

#include "engine/template/Fields.h"
#include "schema/forward/shop.h"

class BundleTimerService : public Component {
    UI_COMPONENT(BundleTimerService, Component)
public:
    int64_t GetTimeSinceBundleStartMS(const BundleProduct& bundle);

protected:
    void OnCreated() override;
    void OnApplicationPause(bool paused) override;

private:
    std::map<std::string, double> startSeconds;  // by iapId
    double lastRefreshSeconds = 0;
};
