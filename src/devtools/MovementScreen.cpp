#include "devtools/MovementScreen.h"

#include "engine/motion/Character.h"
#include "engine/motion/Particles.h"
#include "engine/template/Fields.h"
#include "engine/ui/Button.h"

UI_TEMPLATE(MovementScreen, crabButton, closeButton, crab, stars, dust)

namespace {
constexpr double kLandsAfterSeconds = 0.68;  // in the crab's clip Jump
}

void MovementScreen::OnCreated() {
    crabButton->SetAction<&MovementScreen::OnCrabClicked>(this);
    closeButton->SetAction<&MovementScreen::OnCloseClicked>(this);
    crab->SetAnimation("Wave", false);
    crab->AddAnimation("Idle", true);
}

void MovementScreen::OnCrabClicked() {
    crab->SetAnimation("Jump", false);
    crab->AddAnimation("Idle", true);
    stars->Play();
    landing.Stop();
    landing = StartRoutine(Land());
}

Routine MovementScreen::Land() {
    co_await Wait{kLandsAfterSeconds};
    dust->Play();
}

void MovementScreen::OnCloseClicked() {
    object->Destroy();
}
