// The chest that drops in, trembles and springs open.
#pragma once

#include "engine/template/Fields.h"
#include "schema/chests.h"

class GlobalContext;

class ChestOpeningView final : public Component {
    UI_COMPONENT(ChestOpeningView, Component)
public:
    void Init(const GlobalContext& context, const std::string& chestId);
    void Appear(bool fast);
    void Open() {
        if (!isOpen) SetTrigger("ReadyToOpen");
    }
    void Disappear() { SetTrigger("Disappear"); }
    bool IsReadyToOpen() const { return isReadyToOpen; }

    // Called by the animation clips
    void SetReady() { isReadyToOpen = true; }
    void SetHalfOpenSprite();
    void SetFullyOpenSprite();

private:
    void SetTrigger(const char* trigger);
    void ShowSprite(const char* state);

    Ref<Animator> animator;
    Ref<Image> chestImage;
    Ref<Particles> dustFX;

    Ref<const GlobalContext> globalContext;
    std::string chestId;
    bool isReadyToOpen = false, isOpen = false;
};
