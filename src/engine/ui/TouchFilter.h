// Takes every touch on its element but those on certain others, which go to what lies below. So a lesson leaves the
// player one thing to do, wherever on the screen it is:
//
//     blocker: TouchFilter
//
//     blocker->SetOpen({buildButton->object});  // and nothing else
#pragma once

#include "engine/core/Callback.h"
#include "engine/ui/Pointer.h"

class TouchFilter final : public TouchBlocker {
    UI_COMPONENT(TouchFilter, TouchBlocker)
public:
    Event<> onRefused;  // a tap that it has taken

    void SetOpen(std::vector<Ref<Object>> elements) { open = std::move(elements); }
    bool Takes(Vec2 world) const;
    void OnPointerClick(PointerEvent&) override { onRefused(); }

private:
    std::vector<Ref<Object>> open;
};
