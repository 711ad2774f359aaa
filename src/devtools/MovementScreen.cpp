#include "devtools/MovementScreen.h"

#include "engine/core/After.h"
#include "engine/motion/Character.h"
#include "engine/motion/Particles.h"
#include "engine/template/Fields.h"

UI_TEMPLATE(MovementScreen, crab, stars, dust)
UI_CALLS(MovementScreen, OnCrabClicked, OnCloseClicked)

namespace {
constexpr double kLandsAfterSeconds = 0.68;  // in the crab's clip Jump
}

void MovementScreen::OnCreated() {
    crab->SetAnimation("Wave", false);
    crab->AddAnimation("Idle", true);
}

void MovementScreen::OnCrabClicked() {
    crab->SetAnimation("Jump", false);
    crab->AddAnimation("Idle", true);
    stars->Play();
    landing.Stop();
    landing = StartRoutine(After(Wait{kLandsAfterSeconds}, Action(this, [this] { dust->Play(); })));
}

void MovementScreen::OnCloseClicked() {
    object->Destroy();
}
