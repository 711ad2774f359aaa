// One of the dots that tell which of several pages is shown. The shown one is wider, and may have another picture.
#pragma once

#include "engine/scene/Object.h"

class SpriteOverrider;

class SelectionDot : public Component {
    UI_COMPONENT(SelectionDot, Component)
public:
    void SetSelected(bool selected, bool instant);
    bool visible() const { return object->IsActive(); }
    void SetVisible(bool on) { object->SetActive(on); }

    static constexpr float SelectedScale = 1, ChangeTime = 0.25f;  // seconds

protected:
    void OnCreated() override;

private:
    Optional<SpriteOverrider> spriteOverrider;
    float selectedWidth = 60, nonSelectedScale = 0.8f;

    float nonSelectedWidth = 0;  // as the template has it
};
