#include "devtools/gallery/Lessons.h"

#include "engine/core/After.h"
#include "engine/ui/Button.h"
#include "tutorial/TutorialSteps.h"
#include "ui/RootUI.h"

UI_TEMPLATE(LessonsGallery, startButton, flagButton, bellButton, crab, outcome)
UI_CALLS(LessonsGallery, OnCloseClicked)

namespace {

class GalleryLesson final : public TutorialSteps {
public:
    explicit GalleryLesson(GlobalContext& context) : TutorialSteps(context) {}
    ~GalleryLesson() { LetPlay(); }

    Routine Run(Ref<CustomButton> flag, Ref<CustomButton> bell, Ref<Object> crab) {
        co_await Say("Whoever speaks waits until you have read it.", "Tap anywhere.");
        co_await SayAbout(crab, "What it is about lies in the light. This is a crab.");
        co_await Press(flag, "Now only this button can be tapped.");
        const bool isRung = co_await Press(bell, "This one, too. But it goes away by itself!");
        if (!isRung) co_await GiveUp();
    }
};

}  // namespace

void LessonsGallery::OnCreated() {
    startButton->SetAction<&LessonsGallery::OnStartClicked>(this);
}
void LessonsGallery::OnStartClicked() {
    startButton->SetInteractable(false);
    bellButton->object->SetActive(true);
    flagButton->onClick.Set(Action::To<&LessonsGallery::OnFlagClicked>(this));
    StartRoutine(Teach());
}
void LessonsGallery::OnFlagClicked() {
    StartRoutine(After(Wait{4}, Action(this, [this] { bellButton->object->SetActive(false); })));
}

Routine LessonsGallery::Teach() {
    GalleryLesson lesson(*object->GetInParents<RootUI>()->Context());
    const bool isRung = co_await lesson.Run(flagButton, bellButton, crab);
    outcome->SetText(isRung ? "You were quicker than the bell."
                            : "A step ends with its target: nobody waits for ever.");
    startButton->SetInteractable(true);
}
