// The party on a complete land: a cat jumps, rockets rise, music plays, and a banner leads on. Lands of events have it,
// too. Whoever owns it says when; the button is wired by the owner.
#pragma once

#include "app/GlobalContext.h"
#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "ui/ContextUser.h"

class LandCelebration final : public Component, public ContextUser {
    UI_COMPONENT(LandCelebration, Component)
public:
    void Begin(bool isSeen);  // without noise if nobody sees it; a further call only changes that
    void End();               // the land was damaged, or left
    void CalmDown();          // on the last land: only the banner and the cat stay
    void SetOut();            // the music goes along on the journey: what follows the fanfare, at once
    bool IsShown() const { return shown; }
    bool IsCalm() const { return isCalm; }
    void SetSeen(bool isSeen);      // whether its page is shown: only then it makes noise
    void FadeLandCompleteBanner();  // the cat calls it when it lands

    CustomButton& NextButton() const { return *nextButton; }

protected:
    void OnCreated() override;

private:
    Routine PlayMusic();

    Ref<Object> landCompletePanel;  // its clip fades it in
    Ref<CustomButton> nextButton;
    Ref<Object> jumpingCatParentObj;
    Ref<Animator> landCompleteCatAnimator;
    Ref<Object> fireworks;  // rockets with their sound
    Sound landCompletedMusic, landCompletedLoop;

    RoutineHandle music;
    bool shown = false, seen = false, isCalm = false;
    bool isAnnounced = false;  // the fanfare is for the first visit; later ones find the party going on
};
