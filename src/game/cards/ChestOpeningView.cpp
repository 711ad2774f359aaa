#include "game/cards/ChestOpeningView.h"

#include "app/GlobalContext.h"
#include "engine/motion/Particles.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Widgets.h"
#include "ui/UIService.h"

UI_TEMPLATE(ChestOpeningView, animator, chestImage, dustFX)
UI_CALLS(ChestOpeningView, SetReady, SetHalfOpenSprite, SetFullyOpenSprite)
UI_TRIGGERS(ChestOpeningView, animator, {"Appear", {"SetReady"}}, {"AppearFast", {"SetReady"}},
            {"ReadyToOpen", {"SetHalfOpenSprite", "SetFullyOpenSprite"}}, {"Disappear", {}})

void ChestOpeningView::Init(const GlobalContext& context, const std::string& id) {
    globalContext = &context;
    chestId = id;
    isOpen = false;
    ShowSprite("_chest_closed");
}

void ChestOpeningView::ShowSprite(const char* state) {
    globalContext->uiService->SetSpriteImage("ChestsAndCardCommon", chestId + state, *chestImage);
}
void ChestOpeningView::SetTrigger(const char* trigger) {
    animator->SetTrigger(trigger);
}
void ChestOpeningView::Appear(bool fast) {
    SetTrigger(fast ? "AppearFast" : "Appear");
}
void ChestOpeningView::SetHalfOpenSprite() {
    ShowSprite("_chest_half_open");
    dustFX->Play();
}
void ChestOpeningView::SetFullyOpenSprite() {
    isOpen = true;
    ShowSprite("_chest_open");
}
