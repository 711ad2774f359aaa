// Keeps its element within bounds of the scene while it is locked: what lies beyond is not to be seen yet.
#pragma once

#include "engine/template/Fields.h"

class MapPosLimiter final : public Component {
    UI_COMPONENT(MapPosLimiter, Component)
public:
    bool locked = true;

protected:
    void OnLateFrame(float seconds) override;

private:
    float xLowerBound = 0, xUpperBound = 0, yLowerBound = 0, yUpperBound = 0;  // 0: none on that side
};
