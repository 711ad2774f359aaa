#include "game/lands/LandCelebration.h"

#include "app/MusicPlayer.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"

UI_TEMPLATE(LandCelebration, landCompletePanel, nextButton, jumpingCatParentObj, landCompleteCatAnimator, fireworks,
            landCompletedMusic, landCompletedLoop)
UI_CALLS(LandCelebration, FadeLandCompleteBanner)
UI_TRIGGERS(LandCelebration, landCompleteCatAnimator, {"landCompleted", {"FadeLandCompleteBanner"}})

void LandCelebration::OnCreated() {
    fireworks->SetActive(false);
    jumpingCatParentObj->SetActive(false);
}

void LandCelebration::Begin(bool isSeen) {
    if (!std::exchange(shown, true)) {
        jumpingCatParentObj->SetActive(true);
        landCompleteCatAnimator->SetTrigger("landCompleted");
    }
    SetSeen(isSeen);
}
void LandCelebration::End() {
    if (!shown) return;
    SetSeen(false);
    shown = isAnnounced = isCalm = false;
    jumpingCatParentObj->SetActive(false);
    landCompletePanel->SetActive(false);
}

void LandCelebration::CalmDown() {
    SetSeen(false);
    isCalm = true;
}

void LandCelebration::SetOut() {
    fireworks->SetActive(false);
    if (!music.Running()) return;
    music.Stop();
    music = StartRoutine(PlayMusic());
}

void LandCelebration::SetSeen(bool isSeen) {
    if (!shown || isCalm || isSeen == std::exchange(seen, isSeen)) return;
    fireworks->SetActive(isSeen);
    music.Stop();
    if (isSeen) {
        music = StartRoutine(PlayMusic());
    } else {
        globalContext->musicPlayer->PlayGameMusic();
    }
}
Routine LandCelebration::PlayMusic() {
    if (!std::exchange(isAnnounced, true)) {
        globalContext->musicPlayer->PlayAudio(landCompletedMusic, false);
        co_await Wait{landCompletedMusic.Length()};
    }
    globalContext->musicPlayer->PlayAudio(landCompletedLoop, true);
}
void LandCelebration::FadeLandCompleteBanner() {
    if (shown) landCompletePanel->SetActive(true);
}
