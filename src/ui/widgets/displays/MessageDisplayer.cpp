#include "ui/widgets/displays/MessageDisplayer.h"

#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Widgets.h"

UI_TEMPLATE(MessageDisplayer, messageText, animator, refusedAudio, doneAudio)

void MessageDisplayer::OnCreated() {
    animator->onAnimationEnd.Add<&MessageDisplayer::Hide>(this);
    Hide();
}

void MessageDisplayer::Show(const std::string& message, const Sound& audio) {
    Sounds::Play(audio);
    messageText->SetText(message);
    animator->Play();  // ends the last message, which hides it
    animator->object->SetActive(true);
}

void MessageDisplayer::Hide() {
    if (!animator->IsPlaying()) animator->object->SetActive(false);
}
