// Crates that wait beside the board. A tap lets the next one out.
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"

class CountBadge;
class GlobalContext;
class MergeGrid;

class CrateHolderDisplay final : public Component {
    UI_COMPONENT(CrateHolderDisplay, Component)
public:
    Event<> onLastCrateUsed;

    void Init(GlobalContext& context, MergeGrid& board);
    void Refresh();  // how many there are, and the next one's picture
    void ReleaseCrate();
    void SetCrateImageVisibility(bool visible);  // hidden while another crate flies there

private:
    Ref<Image> crateImage;
    Ref<CountBadge> notificationObj;

    Ref<GlobalContext> globalContext;
    Ref<MergeGrid> grid;
};
